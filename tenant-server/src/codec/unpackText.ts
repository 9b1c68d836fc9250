import { unpackStream } from '#foundation/compression/lzmaStream.ts'
import { bytesToText, pieceToStream } from '#foundation/compression/pieces.ts'

/** No message of a class is near this long; a small one can be made to unpack to more than the memory holds. */
const TEXT_LIMIT = 64 * 1024 * 1024

/** The text that a page has packed into pieces. Fails when one is broken. */
export function unpackText(pieces: readonly string[]): string {
  let text = ''
  for (const piece of pieces) {
    text += bytesToText(unpackStream(pieceToStream(piece)))
    if (text.length > TEXT_LIMIT) throw new Error('The packed text is too long.')
  }
  return text
}
