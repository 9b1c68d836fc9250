import { posix } from 'node:path'
import { getHeapStatistics } from 'node:v8'
import { z } from 'zod'
import { ENTITY_FOLDERS, LESSON } from '#common/entities/ENTITY_FILES.ts'
import { METADATA_TYPES } from '#common/entities/getEntityMetadata.ts'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { DEEPEST_JSON, weighJson } from '#foundation/records/nestsDeeperThan.ts'
import { LARGEST_ARCHIVE, LARGEST_UPLOAD } from '../../../contract/paths.ts'
import type { User } from '../../auth/users.ts'
import { spendOnFiles, spendOnWork } from '../../http/DailyAllowance.ts'
import { UNTIL_FAULT } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { freeHeap } from '../../work/heapInUse.ts'
import { inWorker } from '../../work/inWorker.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { Turns } from '../../work/Turns.ts'
import { readZip, type Zip } from '../../zip/readZip.ts'
import type { ReceivedFile } from '../files/FileStore.ts'
import { FULL_OF_STUDENTS } from '../lessons/checkRoom.ts'
import { forgetKept } from '../lessons/keepLatest.ts'
import { FILE_ADDRESS } from './fileAddresses.ts'

/** Bytes that a file may unpack to. */
export const LARGEST_CONTENT = { STAFF: LARGEST_ARCHIVE, STUDENT: LARGEST_UPLOAD }
/** Of the lesson alone. A teacher who goes on with one in each class writes ten megabytes in an hour. */
const LARGEST_DOCUMENT = { STAFF: 128 * 1024 * 1024, STUDENT: FULL_OF_STUDENTS }
/** A page gets an assessment whole. */
const LARGEST_ASSESSMENT = 48 * 1024 * 1024
/** Characters. To look through more would keep others waiting. */
const LONGEST_CHECKED_HERE = 4_000_000
const ALL_MEMORY = getHeapStatistics().heap_size_limit
/** Bytes that the documents of a file take once they are read. While they are stored, they are there twice. */
const MOST_MEMORY = { STAFF: 0.45 * ALL_MEMORY, STUDENT: 0.05 * ALL_MEMORY }
/** Bytes of documents. A few longer files at once would take all memory. */
const LONG = 1024 * 1024
/** A student's takes little memory, but minutes while scripts keep the learners' turn busy: no teacher waits for it. */
const longOnes = { STAFF: new Turns(1), STUDENT: new Turns(1) }
const METADATA = z.array(z.object({ id: z.string(), type: z.string() }))
const RESOURCES = z.array(z.object({ id: z.string(), path: z.string().nullish(), url: z.string().nullish() }))

export interface EntityArchive {
  /** Not checked yet. Its addresses name the files by the ids that they get at this school. */
  document: unknown
  /** Makes the files the school's. Call it in the transaction that names them. */
  keepFiles: (ownerId: string) => void
  /** A document that lies in the same file without being listed; nothing when there is none. */
  readAside: (kind: EntityKind, id: string) => Promise<unknown>
  /** The documents of those of the ids that lie in the same file, such as a lesson's activities. */
  readEmbedded: (kind: EntityKind, ids: string[], addressFiles?: AddressFiles) => Promise<Map<string, unknown>>
}

type AddressFiles = (document: unknown, fileIds: string[]) => unknown

export const damaged = () => refusal(400, 'error.file.damaged')

/**
 * Opens the file of a lesson, an activity or an assessment for the time of `use`, with the pictures that it shows.
 * `addressFiles` is for a document that also names its files in other ways than by their addresses at a school.
 */
export function readEntityArchive<Result>(
  call: Pick<Means, 'db' | 'files' | 'newId'> & { user: Pick<User, 'id' | 'type'>; now: number },
  path: string,
  kind: EntityKind,
  use: (archive: EntityArchive) => Result | Promise<Result>,
  addressFiles?: AddressFiles,
): Promise<Result> {
  const { files, newId, user } = call
  const read = async (zip: Zip): Promise<Result> => {
    let memory = 0
    const readText = async (name?: string, limit = LARGEST_DOCUMENT[user.type]) => {
      const text = new TextDecoder().decode(await zip.bytes(name ?? '', limit))
      // Whoever opens the file may have got it from somebody else: a few kilobytes can hold millions of empty records.
      memory += await weigh(text)
      if (memory > MOST_MEMORY[user.type]) throw damaged()
      if (2 * memory > freeHeap()) forgetKept(call.db)
      return text
    }
    const list = zip.names.find((name) => name.split('/').slice(1).join('/') === LESSON.LESSON_METADATA_JSON_FILE)
    const records = parse(await readText(list), METADATA)
    const idsOf = (kind: EntityKind) => records.filter(({ type }) => type === METADATA_TYPES[kind]).map(({ id }) => id)
    const [ownId] = idsOf(kind)
    if (!list || ownId === undefined) throw damaged()
    const received: { id: string; file: ReceivedFile }[] = []

    const readDocument = async (kind: EntityKind, entityId: string, addressFiles?: AddressFiles) => {
      const folder = `${posix.dirname(list)}/${entityId}`
      const limit = kind === 'assessment' ? Math.min(LARGEST_ASSESSMENT, LARGEST_DOCUMENT[user.type]) : undefined
      const stored = await readText(`${folder}/${LESSON.LESSON_JSON_FOLDER}/${ENTITY_FOLDERS[kind].document}`, limit)
      spendOnWork(call, stored.length)
      const resourceList = `${folder}/${LESSON.LESSON_JSON_FOLDER}/${LESSON.RESOURCES_JSON_FILE}`
      const resources = zip.names.includes(resourceList) ? parse(await readText(resourceList), RESOURCES) : []

      const fileIds = resources.map(({ id }) => id)
      const text = addressFiles ? await address(stored, (document) => addressFiles(document, fileIds)) : stored
      const shown = new Set(text.match(FILE_ADDRESS))
      const newIds = new Map<string, string>()
      for (const { id, path: filePath, url } of resources) {
        // A converted flipchart may list a file by its address alone.
        const place = filePath || url
        if (!place || !shown.delete(id)) continue
        const name = `${folder}/${LESSON.LESSON_RESOURCES_FOLDER}/${place.replaceAll('\\', '/')}`
        const kept = { id: newId(), file: await files.receive(zip.pieces(name), posix.basename(name)) }
        received.push(kept)
        // A small file may unpack to large ones.
        spendOnFiles(call, kept.file.size)
        newIds.set(id, kept.id)
      }
      await letOthersPass()
      const renamed = text.replace(FILE_ADDRESS, (id) => newIds.get(id) ?? id)
      await letOthersPass()
      return parse(renamed, z.unknown())
    }

    try {
      return await use({
        document: await readDocument(kind, ownId, addressFiles),
        keepFiles: (ownerId) => files.keepAll(received, ownerId),
        async readAside(kind, id) {
          const place = `${posix.dirname(list)}/${id}/${LESSON.LESSON_JSON_FOLDER}/${ENTITY_FOLDERS[kind].document}`
          return zip.names.includes(place) ? readDocument(kind, id) : undefined
        },
        async readEmbedded(kind, ids, addressFiles) {
          const documents = new Map<string, unknown>()
          const listed = new Set(idsOf(kind))
          for (const id of ids) if (listed.has(id)) documents.set(id, await readDocument(kind, id, addressFiles))
          return documents
        },
      })
    } catch (cause) {
      // It is nested deeper than the stack.
      throw cause instanceof RangeError ? Object.assign(damaged(), { cause }) : cause
    } finally {
      await Promise.all(received.map(({ file }) => files.discard(file)))
    }
  }
  const readInTurn = (zip: Zip) => (isLong(zip) ? longOnes[user.type].take(() => read(zip)) : read(zip))
  return readZip(path, readInTurn, LARGEST_CONTENT[user.type])
}

function isLong({ names, sizeOf }: Zip): boolean {
  return names.reduce((sum, name) => sum + (name.endsWith('.json') ? sizeOf(name) : 0), 0) > LONG
}

/** In two steps: each takes a while with a long lesson. */
async function address(text: string, addressFiles: (document: unknown) => unknown): Promise<string> {
  const document = parse(text, z.unknown())
  await letOthersPass()
  const addressed = JSON.stringify(addressFiles(document))
  await letOthersPass()
  return addressed
}

function weigh(text: string): number | Promise<number> {
  return text.length > LONGEST_CHECKED_HERE ? inWorker('weighJson', DEEPEST_JSON, text) : weighJson(DEEPEST_JSON, text)
}

function parse<Shape extends z.ZodType>(text: string, shape: Shape): z.output<Shape> {
  try {
    return shape.parse(JSON.parse(text), UNTIL_FAULT)
  } catch {
    throw damaged()
  }
}
