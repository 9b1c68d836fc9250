import { posix } from 'node:path'
import { z } from 'zod'
import { ENTITY_FOLDERS, LESSON } from '#renderer-process/constants/ENTITY_FILES.ts'
import type { EntityKind } from '#renderer-process/constants/RESOURCE_TYPES.ts'
import { METADATA_TYPES } from '#renderer-process/utils/getEntityMetadata.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { readZip, type Zip } from '../../zip/readZip.ts'
import type { ReceivedFile } from '../files/FileStore.ts'
import { FILE_ADDRESS } from './fileAddresses.ts'

const LARGEST_DOCUMENT = 32 * 1024 * 1024
const METADATA = z.array(z.object({ id: z.string(), type: z.string() }))
const RESOURCES = z.array(z.object({ id: z.string(), path: z.string().nullish(), url: z.string().nullish() }))

export interface EntityArchive {
  /** Not checked yet. Its addresses name the files by the ids that they get at this school. */
  document: unknown
  /** Makes the files the school's. Call it in the transaction that names them. */
  keepFiles: (ownerId: string) => void
}

export const damaged = () => refusal(400, 'error.file.damaged')

/**
 * Opens the file of a lesson, an activity or an assessment for the time of `use`, with the pictures that it shows.
 * `addressFiles` is for a document that also names its files in other ways than by their addresses at a school.
 */
export function readEntityArchive<Result>(
  { files, newId }: Pick<Means, 'files' | 'newId'>,
  path: string,
  kind: EntityKind,
  use: (archive: EntityArchive) => Result | Promise<Result>,
  addressFiles?: (document: unknown, fileIds: string[]) => unknown,
): Promise<Result> {
  return readZip(path, async (zip) => {
    const list = zip.names.find((name) => name.split('/').slice(1).join('/') === LESSON.LESSON_METADATA_JSON_FILE)
    const own = parse(await readText(zip, list), METADATA).find(({ type }) => type === METADATA_TYPES[kind])
    if (!list || !own) throw damaged()
    const folder = `${posix.dirname(list)}/${own.id}`
    const stored = await readText(zip, `${folder}/${LESSON.LESSON_JSON_FOLDER}/${ENTITY_FOLDERS[kind].document}`)
    const resourceList = `${folder}/${LESSON.LESSON_JSON_FOLDER}/${LESSON.RESOURCES_JSON_FILE}`
    const resources = zip.names.includes(resourceList) ? parse(await readText(zip, resourceList), RESOURCES) : []

    const fileIds = resources.map(({ id }) => id)
    const text = addressFiles ? JSON.stringify(addressFiles(parse(stored, z.unknown()), fileIds)) : stored
    const shown = new Set(text.match(FILE_ADDRESS))
    const received = new Map<string, { id: string; file: ReceivedFile }>()
    try {
      for (const { id, path: filePath, url } of resources) {
        // A converted flipchart may list a file by its address alone.
        const place = filePath || url
        if (!place || !shown.delete(id)) continue
        const name = `${folder}/${LESSON.LESSON_RESOURCES_FOLDER}/${place.replaceAll('\\', '/')}`
        received.set(id, { id: newId(), file: await files.receive(zip.pieces(name), posix.basename(name)) })
      }
      return await use({
        document: parse(
          text.replace(FILE_ADDRESS, (id) => received.get(id)?.id ?? id),
          z.unknown(),
        ),
        keepFiles(ownerId) {
          for (const { id, file } of received.values()) files.keep(file, { id, ownerId })
        },
      })
    } finally {
      await Promise.all([...received.values()].map(({ file }) => files.discard(file)))
    }
  })
}

async function readText(zip: Zip, name = ''): Promise<string> {
  const bytes = await zip.bytes(name)
  if (bytes.length > LARGEST_DOCUMENT) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
  return new TextDecoder().decode(bytes)
}

function parse<Shape extends z.ZodType>(text: string, shape: Shape): z.output<Shape> {
  try {
    return shape.parse(JSON.parse(text))
  } catch {
    throw damaged()
  }
}
