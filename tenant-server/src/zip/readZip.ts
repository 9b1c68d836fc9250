import { PassThrough } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import type { Entry, ZipFile } from 'yauzl'
import { openArchive, safeEntries } from '#common/files/openArchive.ts'
import { unpackEntry } from '#common/files/unpackEntry.ts'
import { LARGEST_UPLOAD, MESSAGE_KEYS } from '../../contract/paths.ts'
import { Refusal, refusal } from '../http/refusal.ts'

const MOST_ENTRIES = 10_000
const DAMAGED = 'error.file.damaged'

/** An archive that was found sound. Asking for a file that it lacks is refused as damage. */
export interface Zip {
  /** Of its files, with "/" between folders. */
  names: string[]
  /** The bytes that a file unpacks to. */
  sizeOf: (name: string) => number
  /** Refuses a file of more than `limit` bytes before it is read. */
  bytes: (name: string, limit?: number) => Promise<Buffer>
  /** For large ones, such as to `files.receive` them. */
  pieces: (name: string) => AsyncIterable<Buffer>
}

/**
 * Opens an archive for the time of `use`. It is refused before that when it is damaged anywhere, has a path that leaves
 * it, or unpacks to more than `limit` bytes.
 */
export async function readZip<Result>(
  path: string,
  use: (zip: Zip) => Result | Promise<Result>,
  limit = LARGEST_UPLOAD,
): Promise<Result> {
  const archive = await openArchive(path).catch(refuse)
  const begun: PassThrough[] = []
  try {
    const entries = await checkEntries(archive, path, limit).catch(refuse)
    const pieces = (name: string) => {
      const entry = entries.get(name)
      if (!entry) throw refusal(400, DAMAGED)
      const content = new PassThrough()
      begun.push(content)
      unpackEntry(archive, path, entry, content).catch((error) => content.destroy(error))
      return content
    }
    const sizeOf = (name: string) => entries.get(name)?.uncompressedSize ?? 0
    const bytes = async (name: string, most = Infinity) => {
      if (sizeOf(name) > most) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
      return buffer(pieces(name))
    }
    return await use({ names: [...entries.keys()], sizeOf, pieces, bytes })
  } finally {
    // What nobody has read to its end would keep the file open.
    for (const content of begun) content.destroy()
    archive.close()
  }
}

async function checkEntries(archive: ZipFile, path: string, limit: number): Promise<Map<string, Entry>> {
  if (archive.entryCount > MOST_ENTRIES) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
  const files = (await safeEntries(archive, path)).filter(({ fileName }) => !fileName.endsWith('/'))
  const total = (size: 'compressedSize' | 'uncompressedSize') => files.reduce((sum, entry) => sum + entry[size], 0)
  if (total('uncompressedSize') > limit) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
  if (total('compressedSize') > archive.fileSize) throw new Error('Its entries overlap')
  // An entry that holds more than it says fails here.
  for (const entry of files) await unpackEntry(archive, path, entry)
  return new Map(files.map((entry) => [entry.fileName, entry]))
}

function refuse(cause: unknown): never {
  throw cause instanceof Refusal ? cause : Object.assign(refusal(400, DAMAGED), { cause })
}
