/*
 * Copies one activity out of an archive into a lesson's working copy. The archive is unpacked into
 * a temporary folder, and its first record is matched with a folder before the lesson is touched.
 * The change to the lesson then runs as one piece of work inside inTurnOn. The temporary folder
 * goes again, whether the copy succeeds or fails.
 */
import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { LESSON } from '#common/entities/ENTITY_FILES.ts'
import { plainName } from '#common/entities/entityNames.ts'
import { type EntityMetadata, METADATA_TYPES } from '#common/entities/getEntityMetadata.ts'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { isDiskFull } from '#common/files/isDiskFull.ts'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { i18n } from '#common/shell/i18n.ts'
import { checkEntityArchive } from '../entities/checkEntityArchive.ts'
import { getExtractedEntityContainer } from '../entities/entityPaths.ts'
import { setEndlessPicturesAside } from '../entities/setEndlessPicturesAside.ts'
import { findWorkingCopy, inTurnOn } from '../entities/workingCopies.ts'

/**
 * Puts the activity of a file into a lesson's working copy, and gives the id that it has there. Files that were saved from
 * one another share their id, and each is an activity of its own.
 */
export async function copyActivityIntoLesson(containerFolder: string, filePath: string): Promise<string> {
  await checkEntityArchive(filePath, getExtractedEntityContainer('lesson'))
  const unpacked = await FileSystemUtils.createTempDirectory()
  try {
    const { record, folder } = await unpackActivity(filePath, unpacked)
    return await inTurnOn('lesson', containerFolder, async () => {
      const { id: lessonId, rootFolder, metadata } = await findWorkingCopy('lesson', containerFolder)
      // The id becomes a folder name beside the metadata file, so a record called like that file
      // is refused, as is one with the lesson's own id.
      if ([lessonId, LESSON.LESSON_METADATA_JSON_FILE].includes(record.id)) throw noActivity()
      // In a lesson that lists "a1", another "a1" enters under a new UUID, while "b2" keeps its
      // id.
      const id = metadata.some((other) => other.id === record.id) ? randomUUID() : record.id
      await FileSystemUtils.copyDirectory(folder, join(rootFolder, id))
      // Written after the folder is copied, so a failed copy leaves no record without its files.
      // The new activity comes first.
      const list = join(rootFolder, LESSON.LESSON_METADATA_JSON_FILE)
      await FileSystemUtils.writeJSONFile(list, [{ ...record, id }, ...metadata])
      return id
    })
  } finally {
    await FileSystemUtils.removeDirectory(unpacked)
  }
}

async function unpackActivity(filePath: string, into: string): Promise<{ record: EntityMetadata; folder: string }> {
  try {
    await ArchiveService.extractZip(filePath, into)
    await setEndlessPicturesAside(into)
    // Without a subfolder the root is empty, and the list is looked for directly in the unpacked
    // folder.
    const [root = ''] = await FileSystemUtils.listSubDirectories(into)
    const list = join(into, root, LESSON.LESSON_METADATA_JSON_FILE)
    const [record] = (await FileSystemUtils.readJSONFile<EntityMetadata[]>(list)) ?? []
    const folders = await FileSystemUtils.listSubDirectories(join(into, root))
    if (record?.type === METADATA_TYPES.activity && folders.includes(record.id))
      return { record, folder: join(into, root, plainName(record.id)) }
  } catch (error) {
    // A full disk says nothing about the archive, so that error passes unchanged; others are
    // reported as a damaged file.
    if (isDiskFull(error)) throw error
    throw new ServiceFailure('DAMAGED_ARCHIVE', i18n.components.panels.Apps.fileErrors.damaged, error)
  }
  // Stands outside the try, or the catch would turn it into DAMAGED_ARCHIVE.
  throw noActivity()
}

const noActivity = () =>
  new ServiceFailure('NO_ENTITY', i18n.components.panels.Apps.fileErrors.noEntity, 'invalid activity folder')
