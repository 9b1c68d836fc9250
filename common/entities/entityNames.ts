import { resolve, sep } from 'node:path'
import { ENTITY_FOLDERS } from './ENTITY_FILES.ts'
import type { EntityKind } from './RESOURCE_TYPES.ts'

export const getEntityJSONFile = (kind: EntityKind): string => ENTITY_FOLDERS[kind].document

export const getNewEntityName = (kind: EntityKind): string => `new-${kind}`

/** Ids come from files and pages and become parts of paths, so only the name of one folder will do. */
export function plainName(name: unknown): string {
  if (typeof name !== 'string' || !/^[^\\/:\0]+$/.test(name) || /^\.+$/.test(name))
    throw new Error(`"${name}" can't name a folder`)
  return name
}

/** The place of a file that a document names; documents from Windows have backslashes. Nothing when it lies elsewhere. */
export function pathInside(folder: string, name: unknown): string | undefined {
  if (typeof name !== 'string' || !name) return undefined
  const path = resolve(folder, process.platform === 'win32' ? name : name.replaceAll('\\', '/'))
  return path.startsWith(folder + sep) ? path : undefined
}

const reservedNames = /^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i
/** File systems count bytes, and letters of some scripts take three. */
const longestName = 80

/** A folder's name that any system takes, close to the title. */
export function folderNameOf(title: unknown, fallback: string): string {
  const name = String(title ?? '')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what file systems refuse
    .replace(/[<>:"/\\|?*\u0000-\u001f]/g, '-')
    .trim()
    .slice(0, longestName)
    .replace(/[. ]+$/, '')
  if (!name) return fallback
  return reservedNames.test(name) ? `-${name}` : name
}
