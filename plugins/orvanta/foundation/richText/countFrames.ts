import type { Read } from './pictureData.ts'

/** No honest picture comes in more pieces. */
const MOST_PARTS = 200_000

/** Where the part after this one begins, and whether this one is a picture of its own. Nothing at the end. */
type Follow = (at: number) => { next: number; isFrame: boolean } | undefined

/** How many pictures follow each other in an animation, counted no further than one beyond `most`. */
export function countFrames(read: Read, most: number): number {
  const { start, follow } = partsOf(read)
  let frames = 0
  for (let at = start, parts = 0; frames <= most; parts++) {
    const part = follow(at)
    if (!part) break
    if (parts === MOST_PARTS) return most + 1
    if (part.isFrame) frames++
    at = part.next
  }
  return frames
}

function partsOf(read: Read): { start: number; follow: Follow } {
  const name = nameAt(read, 0)
  if (name === 'GIF8') return { start: 13 + lengthOfColours(read(10, 1)[0]), follow: inGif(read) }
  if (name === 'RIFF') return { start: 12, follow: (at) => inChunks(read, at, at, 'ANMF') }
  if (name === '\x89PNG') return { start: 8, follow: (at) => inChunks(read, at, at + 4, 'fcTL') }
  return { start: 0, follow: () => undefined }
}

/** The length of the table of colours that these flags of a GIF promise. */
export const lengthOfColours = (flags = 0): number => (flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0)

/** Its blocks come in pieces, of which an empty one is the last. */
function inGif(read: Read): Follow {
  let isInside = false
  return (at) => {
    const head = read(at, isInside ? 1 : 10)
    const kind = head[0]
    const isFrame = !isInside && kind === 0x2c
    if (kind === undefined || !(isInside || isFrame || kind === 0x21)) return undefined
    const length = isInside ? 1 + kind : isFrame ? 11 + lengthOfColours(head[9]) : 2
    isInside = !isInside || kind > 0
    return { next: at + length, isFrame }
  }
}

/** A WebP writes a chunk's name before its length, a PNG after it, with a checksum at the end. */
function inChunks(read: Read, at: number, nameStart: number, frameName: string): ReturnType<Follow> {
  const head = read(at, 8)
  if (head.length < 8) return undefined
  const isPng = nameStart > at
  const length = new DataView(head.buffer, head.byteOffset).getUint32(isPng ? 0 : 4, !isPng)
  return {
    next: at + (isPng ? 12 + length : 8 + length + (length % 2)),
    isFrame: nameAt(read, nameStart) === frameName,
  }
}

const nameAt = (read: Read, at: number) => String.fromCharCode(...read(at, 4))
