import { access } from 'node:fs/promises'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { getRecentEntitiesFile } from './entityPaths.ts'
import { readList } from './extractedEntities.ts'

export interface RecentFile {
  filePath: string
  /** When the file was opened or saved last. */
  accessDate: string
}

const mostFiles = 5

export async function addToRecentEntitiesList(kind: EntityKind, filePath: string): Promise<void> {
  const newest = { filePath, accessDate: new Date().toISOString() }
  await FileSystemUtils.changeJSONFile<RecentFile[]>(getRecentEntitiesFile(kind), (files) => {
    const others = (Array.isArray(files) ? files : []).filter((file) => file.filePath !== filePath)
    return [newest, ...others].slice(0, mostFiles)
  })
}

/** Newest first. Files that are gone stay in the list, as a disk may only be unplugged. */
export async function listRecentFiles(kind: EntityKind): Promise<RecentFile[]> {
  const files = await readList<RecentFile>(getRecentEntitiesFile(kind))
  const areThere = await Promise.all(files.map(({ filePath }) => isThere(filePath)))
  return files.filter((_, place) => areThere[place])
}

export function isThere(path: string): Promise<boolean> {
  if (!path) return Promise.resolve(false)
  return access(path).then(
    () => true,
    () => false,
  )
}
