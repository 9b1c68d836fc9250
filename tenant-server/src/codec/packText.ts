import { packStream } from '#foundation/compression/lzmaStream.ts'
import { cutText, textToBytes, toBase64 } from '#foundation/compression/pieces.ts'

/** A text in the pieces that a page unpacks. */
export function packText(text: string): string[] {
  return cutText(text).map((piece) => toBase64(packStream(textToBytes(piece), 1)))
}
