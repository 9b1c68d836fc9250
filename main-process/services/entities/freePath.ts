import { join } from 'node:path'
import dayjs from 'dayjs'
import { i18n } from '#common/shell/i18n.ts'
import { isThere } from '#host/main/isThere.ts'

/** The path of a file that doesn't exist yet: "Angles.ovl", else "Angles (2).ovl". */
export async function freePath(folder: string, name: string, extension: string): Promise<string> {
  for (let number = 1; ; number++) {
    const path = join(folder, `${name}${number > 1 ? ` (${number})` : ''}.${extension}`)
    if (!(await isThere(path))) return path
  }
}

export function nameOfWhiteboard(time: Date): string {
  return `${i18n.components.wheel.items.whiteboard} ${dayjs(time).format('YYYY-MM-DD HH.mm.ss')}`
}
