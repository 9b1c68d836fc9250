/*
 * Turns picture paths into the parts that packLesson writes. Each path first gets a random id,
 * from which describeResource derives the resource entry and the pairs of stored name and source
 * path. The lesson is built from the ids alone, so cards and resources must keep sharing them.
 */
import { randomUUID } from 'node:crypto'
import { basename, extname, join } from 'node:path'
import { packLesson } from '#common/entities/packLesson.ts'
import { refCodeService } from '#common/entities/refCodeService.ts'
import { SOURCE_SYSTEM } from '#common/entities/SOURCE_SYSTEM.ts'

/** Writes a lesson file with a card for each picture, in their order. */
export async function generateLessonFromImages(outputPath: string, imagePaths: string[]): Promise<void> {
  const images = imagePaths.map((path) => describeResource(path, randomUUID()))
  // "Birds.ovl" names the lesson "Birds". Without pictures it holds the segment alone.
  const lesson = describeLesson(
    basename(outputPath, extname(outputPath)),
    images.map(({ resource }) => resource.id),
  )
  await packLesson(
    outputPath,
    lesson,
    images.map(({ resource }) => resource),
    images.flatMap(({ files }) => files),
  )
}

function describeLesson(name: string, resourceIds: string[]) {
  // Cards name their segment by this id, not by the segment's own.
  const transientId = randomUUID()
  const segment = { id: randomUUID(), transientId, ordinal: 0, name, type: 'SEGMENT' }
  const type = refCodeService.getComponentTypeId('image')
  // The segment has ordinal 0, so three pictures get 1, 2 and 3.
  const cards = resourceIds.map((resourceId, place) => ({
    id: randomUUID(),
    type: 'TEACHER',
    ordinal: place + 1,
    segment: { id: transientId },
    components: [
      { id: randomUUID(), resource: { id: resourceId }, blob: { thumbnail: '', url: '', resourceId }, type },
    ],
  }))
  return { id: randomUUID(), name, version: '3.5', type: 'BLUEPRINT', cards: [segment, ...cards] }
}

/** The picture's entry for the list of resources, and its files: the thumbnail is as large as the picture. */
function describeResource(imagePath: string, id: string) {
  // An id that begins with "3f2a91c4" lies in "3f2a9". Pictures may share a folder, as their file
  // names hold the whole id.
  const folder = id.slice(0, 5)
  const extension = extname(imagePath)
  const names = [`${id}${extension}`, `${id}.thumbnail${extension}`] as const
  // On Windows these paths get a backslash, while the names in `files` keep the slash.
  const [path, thumbnailPath] = names.map((name) => join(folder, name))
  const files = names.map((name): [string, string] => [`${folder}/${name}`, imagePath])
  const resourceType = refCodeService.getComponentTypeId('image')
  const resource = { id, path, name: '', thumbnailPath, sourceSystem: SOURCE_SYSTEM, resourceType, version: '3.5' }
  return { resource, files }
}
