import { createReadStream, createWriteStream } from 'node:fs'
import { Readable, Writable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { crc32, createInflateRaw } from 'node:zlib'
import type { Entry, ZipFile as OpenArchive } from 'yauzl'

/** Films come in such pieces several times as fast as in the usual small ones. */
const pieceSize = 1 << 20

/**
 * Writes an entry's content to the destination; without one it is only read. Fails when the content isn't what was
 * packed, which the reader itself doesn't notice.
 */
export async function unpackEntry(
  archive: OpenArchive,
  path: string,
  entry: Entry,
  destination: string | Writable = nowhere(),
): Promise<void> {
  const packed = await readPacked(archive, path, entry)
  const check = (content: AsyncIterable<Buffer>) => checked(content, entry)
  const target = typeof destination === 'string' ? createWriteStream(destination) : destination
  if (entry.compressionMethod === 0) await pipeline(packed, check, target)
  else await pipeline(packed, createInflateRaw({ chunkSize: pieceSize }), check, target)
}

async function readPacked(archive: OpenArchive, path: string, entry: Entry): Promise<Readable> {
  if (!entry.canDecodeFileData()) throw new Error(`${entry.fileName} is packed in a way that can't be read`)
  if (entry.compressedSize === 0) return Readable.from([])
  const { fileDataStart: start } = await archive.readLocalFileHeaderPromise(entry, { minimal: true })
  return createReadStream(path, { start, end: start + entry.compressedSize - 1, highWaterMark: pieceSize })
}

async function* checked(content: AsyncIterable<Buffer>, { fileName, uncompressedSize, crc32: sum }: Entry) {
  let size = 0
  let ownSum = 0
  for await (const piece of content) {
    size += piece.length
    if (size > uncompressedSize) break
    ownSum = crc32(piece, ownSum)
    yield piece
  }
  if (size !== uncompressedSize || ownSum !== sum) throw new Error(`${fileName} is damaged`)
}

const nowhere = () => new Writable({ write: (_piece, _encoding, done) => done() })
