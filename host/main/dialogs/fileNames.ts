import { access, constants, mkdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import type { DialogTexts, NewFile } from '../../dialogQuestions.ts'
import type { FileFilter } from '../../types.ts'
import { reservedNames } from '../safeName.ts'
import { withExtension } from './folders.ts'

/** What the systems refuse in a name. */
const forbidden: Partial<Record<NodeJS.Platform, string>> = { win32: '<>:"/\\|?*', darwin: '/:' }
/** File systems count bytes, and letters of some scripts take three. */
const LONGEST = 255

/** Why no file or folder can have the name, in words for the user; nothing when it is good. */
export function refuseName(name: string, texts: DialogTexts, platform = process.platform): string | undefined {
  const signs = [...new Set(name)].filter((sign) => (forbidden[platform] ?? '/').includes(sign))
  if (signs.length > 0) return texts.forbiddenSigns.replace('{0}', () => signs.join(' '))
  const isReserved = /^\.*$/.test(name) || (platform === 'win32' && reservedNames.test(name))
  // biome-ignore lint/suspicious/noControlCharactersInRegex: pasted text may bring them, and nobody sees them
  if (isReserved || /[\u0000-\u001f]/.test(name)) return texts.impossibleName
  return Buffer.byteLength(name) > LONGEST ? texts.longName : undefined
}

/** The file that a typed name stands for: with its ending, and as the system finds it, whatever the letter case. */
export async function describeNewFile(
  folder: string,
  typed: string,
  filters: FileFilter[],
  texts: DialogTexts,
): Promise<NewFile> {
  const name = withExtension(typed.trim(), filters)
  const path = join(folder, name)
  const refusal = refuseName(name, texts)
  if (refusal) return { path, refusal, isThere: false }
  const [found, isOpen] = await Promise.all([
    stat(path).catch(() => undefined),
    access(folder, constants.W_OK).then(
      () => true,
      () => false,
    ),
  ])
  if (found?.isDirectory()) return { path, refusal: texts.impossibleName, isThere: true }
  return { path, isThere: found !== undefined, ...(!isOpen && { refusal: texts.locked }) }
}

/** Gives the path of the new folder, or says why there is none. */
export async function makeFolder(parent: string, typed: string, texts: DialogTexts): Promise<NewFile> {
  const name = typed.trim()
  const path = join(parent, name)
  const refusal = refuseName(name, texts)
  if (refusal) return { path, refusal, isThere: false }
  try {
    await mkdir(path)
    return { path, isThere: false }
  } catch (error) {
    // One that is there already is what the user wants.
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return { path, isThere: true }
    return { path, refusal: texts.locked, isThere: false }
  }
}
