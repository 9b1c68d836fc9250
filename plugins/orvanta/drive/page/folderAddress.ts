import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { Folder } from '../list/toListRequest.ts'

/** The key of the open folder in the drive's address, which names the whole way to it, so that a reload can open it again. */
export const FOLDER = 'drivetree-s'

export const nameOf = (path: readonly Folder[]) => path.map(({ id = '' }) => encodeURIComponent(id)).join(',')

/** Empty where the address names none. */
export function folderIn(route: string | undefined = AppRouter.route): string {
  const mark = `${FOLDER}=`
  const segment = route.split('/').find((one) => one.startsWith(mark))
  return segment?.slice(mark.length) ?? ''
}

export function idsOf(name: string): string[] {
  try {
    return name.split(',').map(decodeURIComponent)
  } catch {
    return []
  }
}
