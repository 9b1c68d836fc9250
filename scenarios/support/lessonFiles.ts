/*
 * Writes lesson files, which are zip archives of JSON entries and a film, for stories to open.
 * `makeLessonFiles` has each one written whole at first and then alters two of them on disk. Both
 * changes count on the layout of the archive staying as it was.
 */
import { randomBytes } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'

const megabyte = 1 << 20
/**
 * Made once and repeated for each megabyte, so a long film takes no more memory than a short one.
 */
const film = randomBytes(megabyte)

/** A lesson's file with a film of so many megabytes. Its root folder and others get an empty list each. */
export async function writeLessonFile(path: string, megabytes = 1, otherFolders: string[] = []): Promise<void> {
  const zip = new ZipFile()
  const addJson = (name: string, value: unknown) => zip.addBuffer(Buffer.from(JSON.stringify(value)), name)
  addJson('Root/metadata.json', [{ version: 3, id: 'l1', type: 'LESSON', isParent: true, children: [] }])
  const cards = [{ type: 'SEGMENT' }, { type: 'TEACHER', segment: {} }]
  addJson('Root/l1/json/lesson.json', { id: null, name: basename(path, '.ovl'), cards })
  addJson('Root/l1/json/resources.json', [])
  const films = Readable.from(Array(megabytes).fill(film))
  // Stored uncompressed, so the film's bytes stand in the archive as they are.
  zip.addReadStream(films, 'Root/l1/resource/abcde/abcdefgh.mp4', { compress: false })
  for (const folder of otherFolders) addJson(`${folder}/metadata.json`, [])
  // Without this the output stream would never finish, and the pipeline would wait for ever.
  zip.end()
  await pipeline(zip.outputStream, createWriteStream(path))
}

/** One lesson that is whole, and others that nobody should open. */
export async function makeLessonFiles(folder: string) {
  const at = (name: string) => join(folder, `${name}.ovl`)
  const files = { good: at('Good'), damaged: at('Damaged'), twoRoots: at('Two roots'), leaving: at('Leaving') }
  await writeLessonFile(files.good)
  const bytes = await readFile(files.good)
  // Bytes 524288 to 524799 lie within the film, so the zip's directory stays readable while the
  // film's checksum no longer matches.
  bytes.fill(0, megabyte / 2, megabyte / 2 + 512)
  await writeFile(files.damaged, bytes)
  await writeLessonFile(files.twoRoots, 1, ['Other'])
  await writeLessonFile(files.leaving, 1, ['Root/x'])
  const text = await readFile(files.leaving, 'latin1')
  // Both names have 20 characters, so no offset or length in the archive shifts. Latin-1 keeps
  // every byte as it was.
  await writeFile(files.leaving, text.replaceAll('Root/x/metadata.json', '../../../escaped.txt'), 'latin1')
  return files
}
