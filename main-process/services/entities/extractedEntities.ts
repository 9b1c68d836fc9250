import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { inTurn } from '#common/files/inTurn.ts'
import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { logService } from '#common/LogService.ts'
import type { Desk, Owned } from '../../windows/Desk.ts'
import { getContainerFolder, getExtractedEntityListFile } from './entityPaths.ts'

/** One working copy in the list from which crashed sessions are recovered. */
export interface ExtractedEntity extends Owned {
  /** The file it belongs to, "" as long as it was never saved. */
  filePath: string
  /** Changed since the file was written. */
  dirty: boolean
  containerFolder: string
  accessDate: string
  saved?: boolean
  activityId?: string
  /** Of the file as this copy knows it, a hash of its end. */
  fileEnd?: string
  /** A whiteboard belongs to no file until it is left. */
  isWhiteboard?: boolean
  /** What was written in an open form of its page, and by whom: after a crash it counts as a change. */
  draft?: { values: object; owner?: string }
  /** After a crash the teacher was told of it, and has not changed it since. */
  isOffered?: boolean
  /** The clipboard holds something of this lesson. */
  isCopied?: boolean
  /** It was left, but what was copied from it may still be pasted into the next one, or Windows still holds one of its files. */
  isLeft?: boolean
}

/** Bytes, in which an archive lists some ten thousand files. */
const LISTED = 1024 * 1024

/** With the changes that are just being written. */
export async function getExtractedEntities(kind: EntityKind): Promise<ExtractedEntity[]> {
  const file = getExtractedEntityListFile(kind)
  return inTurn(file, () => readList<ExtractedEntity>(file))
}

/** The list, from which the entries whose folder is gone are dropped first. */
export async function listWorkingCopies(kind: EntityKind): Promise<ExtractedEntity[]> {
  for (const { containerFolder } of await getExtractedEntities(kind)) {
    if (!existsSync(getContainerFolder(kind, containerFolder))) await removeExtractedEntity(kind, containerFolder)
  }
  return getExtractedEntities(kind)
}

/** Nothing given empties the list. */
export async function setExtractedEntities(kind: EntityKind, entries: ExtractedEntity[] = []): Promise<void> {
  await changeExtractedEntities(kind, () => entries)
}

export async function addExtractedEntity(kind: EntityKind, containerFolder: string, filePath: string): Promise<void> {
  const file = { filePath, fileEnd: await readEnd(filePath) }
  const entry = { ...file, dirty: false, containerFolder, accessDate: new Date().toISOString() }
  const added = kind === 'activity' ? { ...entry, activityId: containerFolder } : entry
  await changeExtractedEntities(kind, (entries) => {
    const others = entries.filter((other) => other.containerFolder !== containerFolder)
    return [...others, added]
  })
}

/** Copies the members of the change onto the entry of its container folder. */
export function updateExtractedEntity(
  kind: EntityKind,
  change: Partial<ExtractedEntity> & Pick<ExtractedEntity, 'containerFolder'>,
): Promise<void> {
  return changeEntry(kind, change.containerFolder, (entry) => ({ ...entry, ...change }))
}

/** The copy is newer than its file. What a teacher has changed stays hers until it is saved, whoever goes on with it. */
export function noteChange(kind: EntityKind, containerFolder: string, owner: string | undefined): Promise<void> {
  return changeEntry(kind, containerFolder, (entry) => ({
    ...entry,
    dirty: true,
    isOffered: false,
    isRefused: false,
    owner: (entry.dirty ? entry.owner : undefined) ?? owner,
  }))
}

function changeEntry(
  kind: EntityKind,
  containerFolder: string,
  change: (entry: ExtractedEntity) => ExtractedEntity,
): Promise<void> {
  return changeExtractedEntities(kind, (entries) => {
    const place = entries.findIndex((entry) => entry.containerFolder === containerFolder)
    if (place < 0) throw new Error(`${containerFolder} is no ${kind} that is open`)
    return entries.with(place, change(entries[place]!))
  })
}

/** The clipboard holds something of this lesson, and nothing of the others any more. */
export function noteCopy(containerFolder: string): Promise<void> {
  return changeExtractedEntities('lesson', (entries) =>
    entries.map((entry) => ({ ...entry, isCopied: entry.containerFolder === containerFolder })),
  )
}

export async function removeExtractedEntity(kind: EntityKind, containerFolder: string): Promise<void> {
  await changeExtractedEntities(kind, (entries) => {
    const place = entries.findIndex((entry) => entry.containerFolder === containerFolder)
    return place < 0 ? entries : entries.toSpliced(place, 1)
  })
}

/** `isReplaced` tells that the file has become another since the copy was made. */
export async function isCrashedEntity(
  kind: EntityKind,
  filePath: string,
  { isOthers }: Pick<Desk, 'isOthers'>,
): Promise<{ crashed: boolean; entity?: ExtractedEntity; isReplaced?: true }> {
  const copies = (await listWorkingCopies(kind)).filter((entry) => entry.filePath === filePath && !isOthers(entry))
  const entity = copies.find(({ dirty }) => dirty) ?? copies[0]
  const isReplaced = entity && (await hasNewerFile(entity))
  return { crashed: entity !== undefined, entity, ...(isReplaced && { isReplaced }) }
}

/** Somebody else has written the copy's file since. Its date would not do: a network drive may change that by its own clock. */
export async function hasNewerFile({ filePath, fileEnd }: ExtractedEntity): Promise<boolean> {
  const end = fileEnd && (await readEnd(filePath))
  return Boolean(end) && end !== fileEnd
}

/** A hash. An archive ends with a list of its files and their checksums. Nothing for a file that can't be read. */
export async function readEnd(path: string): Promise<string | undefined> {
  try {
    const { size } = await stat(path)
    const end = await lookIntoFile(path, (read) => read(Math.max(0, size - LISTED), LISTED))
    return createHash('sha256').update(end).digest('base64')
  } catch (error) {
    if (path) logService.warn('entities -> readEnd', error)
    return undefined
  }
}

/** A list that is missing or can't be read counts as empty. */
export async function readList<Entry>(path: string): Promise<Entry[]> {
  try {
    const list = await FileSystemUtils.readJSONFile(path)
    return Array.isArray(list) ? list : []
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') logService.warn(`entities -> ${path} can't be read`, error)
    return []
  }
}

/** Every window's changes of the list go through here, one after the other. */
async function changeExtractedEntities(
  kind: EntityKind,
  change: (entries: ExtractedEntity[]) => ExtractedEntity[],
): Promise<void> {
  await FileSystemUtils.changeJSONFile<ExtractedEntity[]>(getExtractedEntityListFile(kind), (entries) =>
    change(Array.isArray(entries) ? entries : []),
  )
}
