/*
 * Builds the layout of a lesson archive and packs it. The three JSON documents are made in memory
 * as buffers, while resources are passed as paths on disk.
 */
import { pack } from '../files/ArchiveService.ts'
import type { ArchiveEntries } from '../files/zipStream.ts'
import { LESSON } from './ENTITY_FILES.ts'
import { folderNameOf, getNewEntityName } from './entityNames.ts'

/** Writes the file of a lesson that was made from something else. `files` are the paths of its resources' files. */
export async function packLesson(
  outputPath: string,
  lesson: { id: string; name?: string },
  resources: object[],
  files: Iterable<[name: string, path: string]>,
): Promise<void> {
  const { id, name } = lesson
  // The title names the outer folder, and a lesson without a usable one gets `new-lesson`.
  const root = folderNameOf(name, getNewEntityName('lesson'))
  const metadata = [{ version: '3', id, type: 'LESSON', isParent: true, children: [] }]
  const json = (value: unknown) => Buffer.from(JSON.stringify(value))
  // The id is the second folder level, shared by the documents and the resources, and equals the
  // id in the metadata.
  const jsonFolder = `${root}/${id}/${LESSON.LESSON_JSON_FOLDER}`
  const entries: ArchiveEntries = new Map([
    [`${root}/${LESSON.LESSON_METADATA_JSON_FILE}`, json(metadata)],
    [`${jsonFolder}/${LESSON.LESSON_JSON_FILE}`, json(lesson)],
    [`${jsonFolder}/${LESSON.RESOURCES_JSON_FILE}`, json(resources)],
  ])
  for (const [file, path] of files) entries.set(`${root}/${id}/${LESSON.LESSON_RESOURCES_FOLDER}/${file}`, path)
  await pack(outputPath, entries)
}
