import { randomUUID } from 'node:crypto'
import { basename, extname, join } from 'node:path'
import { LESSON } from '#renderer-process/constants/ENTITY_FILES.ts'
import { SOURCE_SYSTEM } from '#renderer-process/constants/SOURCE_SYSTEM.ts'
import { refCodeService } from '#renderer-process/services/refCodeService.ts'
import { ArchiveService } from '../files/ArchiveService.ts'
import { FileSystemUtils } from '../files/FileSystemUtils.ts'
import { folderNameOf, getNewEntityName } from './entityPaths.ts'

/** Writes a lesson file with a card for each picture, in their order. */
export async function generateLessonFromImages(outputPath: string, imagePaths: string[]): Promise<void> {
  const name = basename(outputPath, extname(outputPath))
  const lessonId = randomUUID()
  await packConvertedLesson(outputPath, name, lessonId, async ({ jsonFolder, resourceFolder }) => {
    const images = imagePaths.map((path) => ({ path, resourceId: randomUUID() }))
    const lesson = describeLesson(
      lessonId,
      name,
      images.map(({ resourceId }) => resourceId),
    )
    const entries = await Promise.all(
      images.map(({ path, resourceId }) => writeResource(resourceFolder, path, resourceId)),
    )
    await FileSystemUtils.writeJSONFile(join(jsonFolder, LESSON.LESSON_JSON_FILE), lesson)
    await FileSystemUtils.writeJSONFile(join(jsonFolder, LESSON.RESOURCES_JSON_FILE), entries)
  })
}

/** Fills a temporary folder with a lesson and packs it. Nothing of it stays, whatever happens. */
export async function packConvertedLesson(
  outputPath: string,
  name: string,
  id: string,
  fill: (folders: { jsonFolder: string; resourceFolder: string }) => Promise<void>,
): Promise<void> {
  const folder = await FileSystemUtils.createTempDirectory()
  try {
    const metadata = [{ version: '3', id, type: 'LESSON', isParent: true, children: [] }]
    await FileSystemUtils.writeJSONFile(join(folder, LESSON.LESSON_METADATA_JSON_FILE), metadata)
    const jsonFolder = await FileSystemUtils.ensureFolder(join(folder, id, LESSON.LESSON_JSON_FOLDER))
    const resourceFolder = await FileSystemUtils.ensureFolder(join(folder, id, LESSON.LESSON_RESOURCES_FOLDER))
    await fill({ jsonFolder, resourceFolder })
    await ArchiveService.archiveFolder(outputPath, folder, folderNameOf(name, getNewEntityName('lesson')))
  } finally {
    await FileSystemUtils.removeDirectory(folder)
  }
}

function describeLesson(id: string, name: string, resourceIds: string[]) {
  const transientId = randomUUID()
  const segment = { id: randomUUID(), transientId, ordinal: 0, name, type: 'SEGMENT' }
  const type = refCodeService.getComponentTypeId('image')
  const cards = resourceIds.map((resourceId, place) => ({
    id: randomUUID(),
    type: 'TEACHER',
    ordinal: place + 1,
    segment: { id: transientId },
    components: [
      { id: randomUUID(), resource: { id: resourceId }, blob: { thumbnail: '', url: '', resourceId }, type },
    ],
  }))
  return { id, name, version: '3.5', type: 'BLUEPRINT', cards: [segment, ...cards] }
}

/** Keeps the picture and its thumbnail, which is as large, and gives their entry for the list of resources. */
async function writeResource(resourceFolder: string, imagePath: string, id: string) {
  const folder = id.slice(0, 5)
  const extension = extname(imagePath)
  const path = join(folder, `${id}${extension}`)
  const thumbnailPath = join(folder, `${id}.thumbnail${extension}`)
  await FileSystemUtils.copyFile(imagePath, join(resourceFolder, path))
  await FileSystemUtils.copyFile(imagePath, join(resourceFolder, thumbnailPath))
  return {
    id,
    path,
    name: '',
    thumbnailPath,
    sourceSystem: SOURCE_SYSTEM,
    resourceType: refCodeService.getComponentTypeId('image'),
    version: '3.5',
  }
}
