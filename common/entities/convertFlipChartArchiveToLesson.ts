/*
 * Turns the converter's output folder into a packed lesson. It reads the lesson and its resource
 * list, optionally sets the card size, ties components to their resources, and hands both with the
 * picture files to `packLesson`. The documents are changed in memory, and the converter's JSON
 * files stay as they were.
 */
import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { filesIn } from '../files/ArchiveService.ts'
import { FileSystemUtils } from '../files/FileSystemUtils.ts'
import { LESSON } from './ENTITY_FILES.ts'
import type { CardRatio } from './getLessonDimensions.ts'
import type { LessonDocument } from './LessonDocument.ts'
import { packLesson } from './packLesson.ts'
import { refCodeService } from './refCodeService.ts'
import { resourceIdIn } from './resourceAddress.ts'
import { SOURCE_SYSTEM } from './SOURCE_SYSTEM.ts'

type ConvertedResource = { id: string; url?: string } & Record<string, unknown>

/** Makes a lesson file from what the flipchart converter has written into the folder. */
export async function convertFlipChartArchiveToLesson(
  folder: string,
  outputPath: string,
  dimensions?: CardRatio,
): Promise<void> {
  // The converter's root folder is found by listing, and the first one counts.
  const [root] = await FileSystemUtils.listSubDirectories(folder)
  if (!root) throw new Error('The flipchart converter has written no lesson')
  const source = join(folder, root, 'lesson')
  const json = join(source, LESSON.LESSON_JSON_FOLDER)
  const lesson = await FileSystemUtils.readJSONFile<LessonDocument>(join(json, LESSON.LESSON_JSON_FILE))
  if (!lesson) throw new Error('The flipchart converter has written an empty lesson')
  const resources =
    (await FileSystemUtils.readJSONFile<ConvertedResource[]>(join(json, LESSON.RESOURCES_JSON_FILE))) ?? []
  if (dimensions) setDimensions(lesson, dimensions)
  // This must come before packing, since it changes the records that `packLesson` writes out.
  linkResources(lesson, resources)
  // An archive needs no empty folder, so a flipchart without pictures may come without this one.
  const files = await filesIn(await FileSystemUtils.ensureFolder(join(source, LESSON.LESSON_RESOURCES_FOLDER)))
  // Each conversion gets a new id, so converting one flipchart twice gives two distinct lessons.
  await packLesson(outputPath, Object.assign(lesson, { id: randomUUID() }), resources, files)
}

function setDimensions(lesson: LessonDocument, { ovRatio, width, height }: CardRatio): void {
  // The metadata is replaced as a whole and stored as JSON text, while other styles of the lesson
  // and its cards survive.
  lesson.metadata = JSON.stringify({ cardAspectRatio: ovRatio })
  lesson.styles = { ...(lesson.styles as object), cardAspectRatio: ovRatio }
  for (const card of lesson.cards ?? []) card.styles = { ...card.styles, height, width }
}

/** The converter's components name their files only in addresses. */
function linkResources(lesson: LessonDocument, resources: ConvertedResource[]): void {
  // A name without an id gives null here, which matches no component, because a missing type is
  // compared as ''.
  const types = ['image', 'video', 'document'].map(refCodeService.getComponentTypeId)
  for (const component of (lesson.cards ?? []).flatMap(({ components }) => components ?? [])) {
    const id = types.includes(component.type ?? '') && resourceIdIn(component.blob?.url)
    if (!id) continue
    component.resource = { id }
    const resource = resources.find((entry) => entry.id === id)
    if (!resource) continue
    // `/ab/x.png` becomes `ab/x.png`. When a second component shares the resource, the slash is
    // already gone and the path stays as it is.
    if (resource.url?.startsWith('/')) {
      resource.url = resource.url.slice(1)
      resource.thumbnailPath = resource.url
    }
    Object.assign(resource, { sourceSystem: SOURCE_SYSTEM, version: '3.5' })
  }
}
