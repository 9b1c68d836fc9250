import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { LESSON } from '#common/entities/ENTITY_FILES.ts'
import {
  folderNameOf,
  getEntityJSONFile,
  getNewEntityName,
  pathInside,
  plainName,
} from '#common/entities/entityNames.ts'
import { type EntityMetadata, getEntityMetadata, METADATA_TYPES } from '#common/entities/getEntityMetadata.ts'
import type { LessonDocument } from '#common/entities/LessonDocument.ts'
import { type EntityKind, RESOURCE_TYPES } from '#common/entities/RESOURCE_TYPES.ts'
import { type LocalResource, restoreLesson } from '#common/entities/restoreLesson.ts'
import { ArchiveService, isOriginal } from '#common/files/ArchiveService.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { inTurn } from '#common/files/inTurn.ts'
import { isDiskFull } from '#common/files/isDiskFull.ts'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { constructDefaultEntity } from './constructDefaultEntity.ts'
import { getContainerFolder } from './entityPaths.ts'
import {
  addExtractedEntity,
  getExtractedEntities,
  listWorkingCopies,
  noteChange,
  removeExtractedEntity,
  updateExtractedEntity,
} from './extractedEntities.ts'
import { setEndlessPicturesAside } from './setEndlessPicturesAside.ts'

export type EntityDocument = Record<string, unknown>

export interface ContainerAnswer {
  entityContainerFolder: string
}

/** One record of `resources.json`. Its paths count from the entity's resource folder. */
export interface LocalResourceEntry {
  id: string
  sourceSystem?: string
  name?: string
  version?: string
  resourceType?: string
  /** These two for documents only. */
  converted?: boolean
  convertedPages?: number
  path?: string
  thumbnailPath?: string
  url?: string
}

/** Where the parts of a working copy are. */
export interface WorkingCopy {
  rootName: string
  rootFolder: string
  metadata: EntityMetadata[]
  /** Of the entity itself; a lesson's file may hold activities too. */
  id: string
  entityFolder: string
  documentFile: string
}

/** Work on one copy follows each other, so that nobody packs or removes what another still writes. */
export function inTurnOn<Result>(
  kind: EntityKind,
  containerFolder: string,
  work: () => Promise<Result>,
): Promise<Result> {
  return inTurn(getContainerFolder(kind, containerFolder), work)
}

/** On Windows the browser finds no file whose path has more than 259 letters, and ids take most of them. */
const newContainerFolder = () => randomUUID().slice(0, 8)

/** The folder that is called like the lesson gets a short name, too. */
export async function unzipEntity(kind: EntityKind, filePath: string): Promise<ContainerAnswer> {
  const containerFolder = newContainerFolder()
  const placeOf = (name: string) => name.replace(/^[^/.][^/]*(?=\/)/, getNewEntityName(kind))
  const folder = getContainerFolder(kind, containerFolder)
  try {
    await ArchiveService.extractZip(filePath, folder, true, placeOf)
    await setEndlessPicturesAside(folder)
    await writeDocument(kind, containerFolder, (await readDocument(kind, containerFolder)).document)
    await addExtractedEntity(kind, containerFolder, filePath)
  } catch (error) {
    await FileSystemUtils.removeDirectory(folder)
    if (error instanceof ServiceFailure) throw error
    const { noRoom, damaged } = i18n.components.panels.Apps.fileErrors
    if (isDiskFull(error)) throw new ServiceFailure('NO_ROOM', noRoom, error)
    throw new ServiceFailure('DAMAGED_ARCHIVE', damaged, error)
  }
  return { entityContainerFolder: containerFolder }
}

/** The page that gives a document finds its copy by the document's id. */
export async function createNewEntityExtracted(kind: EntityKind, given?: EntityDocument): Promise<ContainerAnswer> {
  const document = given ?? constructDefaultEntity(kind)
  const id = plainName(document.id)
  const containerFolder = given ? id : newContainerFolder()
  const container = getContainerFolder(kind, containerFolder)
  const root = join(container, folderNameOf(document.title, getNewEntityName(kind)))
  const jsonFolder = join(root, id, LESSON.LESSON_JSON_FOLDER)
  await inTurnOn(kind, containerFolder, async () => {
    await FileSystemUtils.emptyDirectory(container)
    await FileSystemUtils.ensureFolder(jsonFolder)
    await FileSystemUtils.writeJSONFile(join(root, LESSON.LESSON_METADATA_JSON_FILE), getEntityMetadata(kind, id))
    await FileSystemUtils.writeJSONFile(join(jsonFolder, getEntityJSONFile(kind)), document)
    await FileSystemUtils.writeJSONFile(join(jsonFolder, LESSON.RESOURCES_JSON_FILE), [])
    await addExtractedEntity(kind, containerFolder, '')
  })
  return { entityContainerFolder: containerFolder }
}

/** Writes a lesson into the working copy that it came from, whatever its title is by now. */
export async function overwriteLessonJson(lesson: EntityDocument): Promise<ContainerAnswer> {
  const containerFolder = plainName(lesson.lessonContainerFolder ?? lesson.id)
  await writeDocument('lesson', containerFolder, lesson)
  return { entityContainerFolder: containerFolder }
}

/**
 * Lets go of a working copy. One from which the teacher has copied something last stays until the next is left, or the
 * application starts again: pictures, films and games are pasted from there.
 */
export async function clearExtractedEntity(kind: EntityKind, containerFolder: string): Promise<void> {
  const entries = await getExtractedEntities(kind)
  const isCopied = entries.some((entry) => entry.containerFolder === containerFolder && entry.isCopied)
  // A full disk has no room for the new list.
  const hasLeft = isCopied && (await inTurnOn(kind, containerFolder, () => leave(kind, containerFolder)))
  if (!hasLeft) await removeWorkingCopy(kind, containerFolder)
  for (const entry of entries) if (entry.isLeft && !entry.isCopied) await removeWorkingCopy(kind, entry.containerFolder)
}

/** Whoever leaves the next one, or starts the application, removes it. */
function leave(kind: EntityKind, containerFolder: string): Promise<boolean> {
  const change = { filePath: '', dirty: false, isWhiteboard: false, draft: undefined, isLeft: true }
  return updateExtractedEntity(kind, { containerFolder, ...change }).then(
    () => true,
    () => false,
  )
}

/**
 * With its entry in the list. Windows removes no film that a page still holds, and nothing that a virus scanner reads. The
 * copy counts as left all the same.
 */
function removeWorkingCopy(kind: EntityKind, containerFolder: string): Promise<void> {
  return inTurnOn(kind, containerFolder, async () => {
    // An entry that outlived its folder would offer to go on with nothing. A full disk has room for the new list only afterwards.
    const hasLeft = await leave(kind, containerFolder)
    try {
      await FileSystemUtils.removeDirectory(getContainerFolder(kind, containerFolder))
    } catch (error) {
      if (!hasLeft) throw error
      logService.warn('workingCopies -> removeWorkingCopy', error)
      return
    }
    await removeExtractedEntity(kind, containerFolder)
  })
}

/** At the start no window shows one, so those that hold nothing but what is in their files are of no use. */
export async function clearUnchangedCopies(): Promise<void> {
  const kinds = Object.values(RESOURCE_TYPES)
  for (const kind of kinds) {
    for (const { containerFolder } of await listWorkingCopies(kind)) await recoverDraft(kind, containerFolder)
  }
  const lists = await Promise.all(kinds.map(listWorkingCopies))
  for (const [place, kind] of kinds.entries()) {
    for (const { containerFolder, dirty, draft } of lists[place]!) {
      // What couldn't be recovered now, as the disk is full, waits for the next start.
      if (!dirty && !draft) await removeWorkingCopy(kind, containerFolder)
    }
  }
}

/** What was written in a form that a crash of its page has closed goes into its working copy. */
export async function recoverDraft(kind: EntityKind, containerFolder: string): Promise<void> {
  try {
    const entry = (await listWorkingCopies(kind)).find((entry) => entry.containerFolder === containerFolder)
    if (!entry?.draft) return
    const { values, owner } = entry.draft
    const { documentFile } = await findWorkingCopy(kind, containerFolder)
    const document = await FileSystemUtils.readJSONFile<EntityDocument>(documentFile)
    await writeDocument(kind, containerFolder, { ...document, ...values })
    await noteChange(kind, containerFolder, owner)
    await updateExtractedEntity(kind, { containerFolder, draft: undefined })
  } catch (error) {
    logService.error('workingCopies -> recoverDraft', error)
  }
}

export async function findWorkingCopy(kind: EntityKind, containerFolder: string): Promise<WorkingCopy> {
  const container = getContainerFolder(kind, containerFolder)
  const [rootName, ...others] = await FileSystemUtils.listSubDirectories(container)
  const texts = i18n.components.panels.Apps.fileErrors
  if (!rootName || others.length > 0) throw new ServiceFailure('NO_ENTITY', texts.noEntity)
  const rootFolder = join(container, rootName)
  const metadata = await FileSystemUtils.readJSONFile<EntityMetadata[]>(
    join(rootFolder, LESSON.LESSON_METADATA_JSON_FILE),
  )
  const own = metadata?.find(({ type }) => type === METADATA_TYPES[kind])
  if (!metadata || !own) throw new ServiceFailure('NO_ENTITY', texts.noEntity)
  const entityFolder = join(rootFolder, plainName(own.id))
  const documentFile = join(entityFolder, LESSON.LESSON_JSON_FOLDER, getEntityJSONFile(kind))
  return { rootName, rootFolder, metadata, id: own.id, entityFolder, documentFile }
}

export interface ReadEntity {
  id: string
  document: EntityDocument
  resources: Array<[id: string, files: LocalResource]>
}

/** The document as it can be edited, and the addresses of the files that it shows. */
export async function readDocument(kind: EntityKind, containerFolder: string): Promise<ReadEntity> {
  const { id, entityFolder, documentFile } = await findWorkingCopy(kind, containerFolder)
  const { document, resources } = await readEntityFolder(entityFolder, documentFile)
  if (kind === 'lesson') {
    const lesson = { ...(document as LessonDocument), lessonContainerFolder: containerFolder }
    return { id, document: restoreLesson(lesson, id, new Map(resources)), resources }
  }
  return { id, document, resources }
}

/** An activity that was inserted into a lesson. */
export async function readActivityOfLesson(lessonContainerFolder: string, id: string): Promise<ReadEntity> {
  const { rootFolder } = await findWorkingCopy('lesson', lessonContainerFolder)
  const folder = join(rootFolder, plainName(id))
  return {
    id,
    ...(await readEntityFolder(folder, join(folder, LESSON.LESSON_JSON_FOLDER, getEntityJSONFile('activity')))),
  }
}

async function readEntityFolder(entityFolder: string, documentFile: string): Promise<Omit<ReadEntity, 'id'>> {
  const resourcesFile = join(entityFolder, LESSON.LESSON_JSON_FOLDER, LESSON.RESOURCES_JSON_FILE)
  const [document, entries = []] = await Promise.all([
    FileSystemUtils.readJSONFile<EntityDocument>(documentFile),
    FileSystemUtils.readJSONFile<LocalResourceEntry[]>(resourcesFile),
  ])
  if (!document) throw new ServiceFailure('NO_ENTITY', i18n.components.panels.Apps.fileErrors.noEntity)
  const resources = localResources(join(entityFolder, LESSON.LESSON_RESOURCES_FOLDER), entries)
  return { document, resources }
}

/** One with more bytes than `longest` is refused. */
export function writeDocument(
  kind: EntityKind,
  containerFolder: string,
  document: EntityDocument,
  longest?: number,
): Promise<void> {
  return inTurnOn(kind, containerFolder, async () => {
    const { documentFile } = await findWorkingCopy(kind, containerFolder)
    await FileSystemUtils.writeJSONFile(documentFile, document, { longest })
  })
}

/** A path that leaves the folder belongs to no resource, nor does one to what was set aside. */
function localResources(folder: string, entries: LocalResourceEntry[]): ReadEntity['resources'] {
  const find = (path?: string) => (isOriginal(path) ? undefined : pathInside(folder, path))
  return entries.flatMap(({ id, path, thumbnailPath, url }) => {
    const file = find(path) ?? find(url)
    if (!file) return []
    const address = pathToFileURL(file).href
    const thumbnail = find(thumbnailPath)
    return [[id, { url: address, thumbnail: thumbnail ? pathToFileURL(thumbnail).href : address }]]
  })
}
