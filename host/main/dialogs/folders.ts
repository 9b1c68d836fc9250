import { existsSync } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import { homedir, userInfo } from 'node:os'
import { basename, dirname, extname, join } from 'node:path'
import type { DialogTexts, FolderContents, FolderEntry, Place } from '../../dialogQuestions.ts'
import type { FileFilter } from '../../types.ts'
import { userFolder } from '../appInfo.ts'
import { isAtHand } from '../isThere.ts'

export async function readFolder(path: string, filters: FileFilter[], foldersOnly: boolean): Promise<FolderContents> {
  const entries = await readdir(path, { withFileTypes: true })
  const visible = entries.filter((entry) => !entry.name.startsWith('.'))
  const shown = await Promise.all(
    visible.map(async (entry): Promise<FolderEntry[]> => {
      const { name } = entry
      const place = join(path, name)
      // A link is what it leads to, and nothing when that is gone.
      const kind = entry.isSymbolicLink() ? await stat(place).catch(() => undefined) : entry
      if (kind?.isDirectory()) return [{ name, path: place, isFolder: true }]
      return kind?.isFile() && !foldersOnly && passes(name, filters) ? [{ name, path: place, isFolder: false }] : []
    }),
  )
  const parent = dirname(path)
  return { path, parent: parent === path ? undefined : parent, entries: shown.flat().toSorted(byKindAndName) }
}

/**
 * The folder itself, or the next one above it: a home may have no "Documents", and a stick may be gone. On Windows nothing
 * is above that, so the user's own folder takes its place.
 */
export async function nearestFolder(path: string): Promise<string> {
  const folders = withParents(path)
  const areThere = await Promise.all(folders.map(isAtHand))
  return folders.find((_, place) => areThere[place]) ?? homedir()
}

function withParents(path: string): string[] {
  const parent = dirname(path)
  return parent === path ? [path] : [path, ...withParents(parent)]
}

/** Whether a file is of a kind that the filters name; without filters every file is. */
export function passes(fileName: string, filters: FileFilter[]): boolean {
  const extensions = filters.flatMap((filter) => filter.extensions)
  return (
    extensions.length === 0 || extensions.includes('*') || extensions.includes(extname(fileName).slice(1).toLowerCase())
  )
}

/** The name with the first extension of the filters, unless it has one of theirs. */
export function withExtension(path: string, filters: FileFilter[]): string {
  const extension = filters[0]?.extensions[0]
  return passes(path, filters) || !extension ? path : `${path}.${extension}`
}

/** Where teachers keep their files: their own folders, then disks and sticks. */
export async function usualPlaces(texts: DialogTexts): Promise<Place[]> {
  const home = homedir()
  const own = [
    { name: texts.home, path: home },
    { name: texts.desktop, path: userFolder('DESKTOP') ?? join(home, 'Desktop') },
    { name: texts.documents, path: userFolder('DOCUMENTS') ?? join(home, 'Documents') },
    { name: texts.downloads, path: userFolder('DOWNLOAD') ?? join(home, 'Downloads') },
  ]
  const places = [...own, ...(await disks(texts))]
  const areThere = await Promise.all(places.map(({ path }) => isAtHand(path)))
  return places.filter((_, place) => areThere[place])
}

async function disks(texts: DialogTexts): Promise<Place[]> {
  if (process.platform === 'win32') {
    return Array.from('CDEFGHIJKLMNOPQRSTUVWXYZ', (letter) => ({ name: `${letter}:`, path: `${letter}:\\` }))
  }
  const mounts =
    process.platform === 'darwin' ? ['/Volumes'] : ['/media', '/run/media'].map((at) => join(at, userName()))
  const sticks = await Promise.all(
    mounts.filter(existsSync).map(async (mount) => (await readdir(mount)).map((name) => join(mount, name))),
  )
  return [{ name: texts.computer, path: '/' }, ...sticks.flat().map((path) => ({ name: basename(path), path }))]
}

/** The system may know none: an account of the school's directory is unknown to it while that can't be reached. */
function userName(): string {
  try {
    return userInfo().username
  } catch {
    return process.env.USER || basename(homedir())
  }
}

function byKindAndName(a: FolderEntry, b: FolderEntry): number {
  return Number(b.isFolder) - Number(a.isFolder) || a.name.localeCompare(b.name, undefined, { numeric: true })
}
