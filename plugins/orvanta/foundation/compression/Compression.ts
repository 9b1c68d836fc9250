import { untilLoaded } from '../routing/untilLoaded.ts'
import { LzmaWorkerClient } from './LzmaWorkerClient.ts'
import { cutText } from './pieces.ts'

const LEVEL = 3
/** A small message can unpack to more than a page can hold. */
const TEXT_LIMIT = 64 * 1024 * 1024

/** Large texts travel and are stored as lists of base64 pieces, each an LZMA stream. */
export const Compression = {
  /** Fetches the codec beforehand, for a page that must go on when its school can't be reached. */
  prepare(): void {
    LzmaWorkerClient.getInstance()
  },

  async compress(text: string): Promise<string[]> {
    const pieces: string[] = []
    for (const part of cutText(text)) pieces.push(await pack(part))
    return pieces
  },

  async uncompress(pieces: readonly string[]): Promise<string> {
    let text = ''
    for (const piece of pieces) {
      text += await unpack(piece)
      if (text.length > TEXT_LIMIT) throw new Error('The compressed text is too long.')
    }
    return text
  },
}

function pack(text: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const done = (piece: string) => (piece ? resolve(piece) : reject(new Error('The text could not be compressed.')))
    LzmaWorkerClient.getInstance().compress(text, LEVEL, done, reject)
  })
}

/** Nobody sends a message again because its reader's network has lost the codec, which comes with the first one. */
function unpack(piece: string): Promise<string> {
  return untilLoaded(
    () =>
      new Promise((resolve, reject) => {
        // No writer makes pieces of nothing, so an empty text means that the codec has failed.
        const done = (text: string) =>
          text ? resolve(text) : reject(new Error('The piece could not be decompressed.'))
        LzmaWorkerClient.getInstance().decompress(piece, done, reject)
      }),
  )
}
