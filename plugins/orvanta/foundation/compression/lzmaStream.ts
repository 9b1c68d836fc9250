import { compress, decompress } from 'lzma1'

const HEADER_BYTES = 13
/** No sender cuts pieces that come near this; a stream that claims more was made to fill the memory. */
const SIZE_LIMIT = 16 * 1024 * 1024
const SMALLEST_DICTIONARY = 4096

/** The bytes as an `.lzma` stream whose header tells their exact number. */
export function packStream(bytes: Uint8Array, level = 3): Uint8Array<ArrayBuffer> {
  return compress(bytes, level)
}

/** The bytes of an `.lzma` stream. A broken, cut or oversized one fails. */
export function unpackStream(stream: Uint8Array): Uint8Array<ArrayBuffer> {
  if (stream.length < HEADER_BYTES) throw new Error('The LZMA stream has no whole header.')
  const own = stream.slice()
  const header = new DataView(own.buffer)
  const size = header.getBigUint64(5, true)
  if (size > SIZE_LIMIT) throw new Error('The LZMA stream is too large.')
  // The decoder reserves the whole dictionary, and nobody looks back further than the first byte.
  const dictionary = Math.min(header.getUint32(1, true), Math.max(Number(size), SMALLEST_DICTIONARY))
  header.setUint32(1, dictionary, true)
  const bytes = decompress(own)
  // The decoder takes a stream that was cut short for a whole one.
  if (bytes.length !== Number(size)) throw new Error('The LZMA stream is incomplete.')
  return bytes
}
