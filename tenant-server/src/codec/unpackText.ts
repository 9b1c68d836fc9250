import { unpackStream } from '#foundation/compression/lzmaStream.ts'
import { bytesToText, pieceToStream } from '#foundation/compression/pieces.ts'
import { DEEPEST_JSON, nestsDeeperThan } from '#foundation/records/nestsDeeperThan.ts'

/** A card with a photo in it fits. A small message can be made to unpack to more than the memory holds. */
const LARGEST_TEXT = 6 * 1024 * 1024
/** Pages cut pieces of 65,000 characters, and each one costs the decoder its tables. */
const SHORTEST_PIECE = 32_000

/** The text that a page has packed into pieces. Fails when one is broken, or together they have over `limit` bytes. */
export function unpackText(pieces: readonly string[], limit = LARGEST_TEXT): string {
  if (pieces.length > 1 + limit / SHORTEST_PIECE) throw new Error('The packed text has too many pieces.')
  let text = ''
  let left = limit
  for (const piece of pieces) {
    const bytes = unpackStream(pieceToStream(piece), left)
    left -= bytes.length
    text += bytesToText(bytes)
  }
  return text
}

/** The same for JSON, which must not nest deeper than any that comes plain. */
export function unpackRecord(pieces: readonly string[], limit?: number): unknown {
  const text = unpackText(pieces, limit)
  if (nestsDeeperThan(DEEPEST_JSON, text)) throw new Error('The packed record nests too deeply.')
  return JSON.parse(text)
}
