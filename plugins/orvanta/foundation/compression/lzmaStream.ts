import { compress, decompress } from 'lzma1'

const HEADER_BYTES = 13
/** No sender cuts pieces that come near this; a stream that claims more was made to fill the memory. */
const SIZE_LIMIT = 16 * 1024 * 1024
const SMALLEST_DICTIONARY = 4096

/** The bytes as an `.lzma` stream whose header tells their exact number. */
export function packStream(bytes: Uint8Array, level = 3): Uint8Array<ArrayBuffer> {
  return compress(bytes, level)
}

/** The bytes of an `.lzma` stream. One that is broken, cut or of more than `limit` bytes fails. */
export function unpackStream(stream: Uint8Array, limit = SIZE_LIMIT): Uint8Array<ArrayBuffer> {
  if (stream.length < HEADER_BYTES) throw new Error('The LZMA stream has no whole header.')
  if (!hasSoundProperties(stream[0]!)) throw new Error('The LZMA stream has properties that no writer uses.')
  const own = stream.slice()
  const header = new DataView(own.buffer)
  const size = header.getBigUint64(5, true)
  // With sound properties the decoder stops at this size.
  if (size > Math.min(limit, SIZE_LIMIT)) throw new Error('The LZMA stream is too large.')
  // The decoder reserves the whole dictionary, and nobody looks back further than the first byte.
  const dictionary = Math.max(Math.min(header.getUint32(1, true), Number(size)), SMALLEST_DICTIONARY)
  header.setUint32(1, dictionary, true)
  const bytes = decompress(own)
  // The decoder takes a stream that was cut short for a whole one.
  if (bytes.length !== Number(size)) throw new Error('The LZMA stream is incomplete.')
  return bytes
}

/** From 128 on the decoder takes the byte for a negative one and never ends; many literal bits cost it huge tables. */
function hasSoundProperties(properties: number): boolean {
  const literalBits = (properties % 9) + (Math.floor(properties / 9) % 5)
  return properties < 128 && literalBits <= 4
}
