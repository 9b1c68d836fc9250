import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { isAtHand } from '#host/main/isThere.ts'
import type { Desk, Owned } from '../../windows/Desk.ts'
import { getRecentEntitiesFile } from './entityPaths.ts'
import { readList } from './extractedEntities.ts'

export interface RecentFile extends Owned {
  filePath: string
  /** When the file was opened or saved last. */
  accessDate: string
}

/** Of each teacher's. */
const mostFiles = 5

/** A file that was everybody's becomes the owner's. */
export async function addToRecentEntitiesList(kind: EntityKind, filePath: string, owner?: string): Promise<void> {
  const newest = { filePath, accessDate: new Date().toISOString(), owner }
  await FileSystemUtils.changeJSONFile<RecentFile[]>(getRecentEntitiesFile(kind), (files) => {
    const others = (Array.isArray(files) ? files : []).filter(
      (file) => file.filePath !== filePath || (file.owner !== undefined && file.owner !== owner),
    )
    const counts = new Map<string | undefined, number>()
    return [newest, ...others].filter((file) => {
      const count = (counts.get(file.owner) ?? 0) + 1
      counts.set(file.owner, count)
      return count <= mostFiles
    })
  })
}

/** Newest first. Files that are gone stay in the list, as a disk may only be unplugged. */
export async function listRecentFiles(kind: EntityKind, { isOwn }: Pick<Desk, 'isOwn'>): Promise<RecentFile[]> {
  const own = (await readList<RecentFile>(getRecentEntitiesFile(kind))).filter(isOwn)
  // One that its owner has also used without a sign-in stands there twice.
  const files = own.filter(({ filePath }, place) => own.findIndex((file) => file.filePath === filePath) === place)
  const areThere = await Promise.all(files.map(({ filePath }) => isAtHand(filePath)))
  return files.filter((_, place) => areThere[place]).slice(0, mostFiles)
}
