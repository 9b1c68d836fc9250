import { countFrames, lengthOfColours } from './countFrames.ts'

/**
 * Pixels of a picture that is read at all. Panoramas, scans and photos of any phone fit: some have 200 million. A file of 100 kB
 * can claim to have more, and would freeze whoever reads it.
 */
export const LARGEST_PICTURE = 210_000_000
/** Of one that browsers show as it is. The photos of a phone, as our pages store them, fit. */
const MOST_PIXELS = 32_000_000
/** How much may move: the pixels of each picture of an animation, and of all. */
export interface MovingLimits {
  each: number
  all: number
}

/**
 * Among many animations, a browser draws each picture from the first one on, and the page waits for it. Stickers of some
 * hundred pictures fit, and ten seconds of a film.
 */
const MOVING: MovingLimits = { each: 1280 * 1024, all: 100_000_000 }
/** A teacher's animation stands on a card nearly alone, and may be the film of a screen. */
export const MOVING_OF_STAFF: MovingLimits = { each: 4096 * 2304, all: 1_000_000_000 }
/** Each costs something, however small it is. */
const MOST_FRAMES = 1000

/** Frames of a JPEG begin with one of these; of the same row, three mean something else. */
const isFrame = (marker: number) => marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)

/**
 * Whether a page may show the picture that a `data:` address holds. It must say how large it is, and drawings are left
 * out: a short one can take a browser minutes.
 */
export function isShowableData(address: string): boolean {
  const [head = ''] = /^data:image\/[\w.+-]+;base64,/i.exec(address) ?? []
  if (!head || /^data:image\/svg/i.test(head)) return false
  // A browser decodes these first, and finds all that follows at another place.
  if (address.includes('%') && /%(?!3d)/i.test(address)) return false
  try {
    return isBounded(readerOf(address, head.length))
  } catch {
    return false
  }
}

/** Bytes from a place on; fewer at the end. */
export type Read = (at: number, length: number) => Uint8Array

/** Whether any browser shows the picture at once, and goes on showing it while it moves. */
export function isBounded(read: Read, moving = MOVING): boolean {
  const pixels = countPixels(read)
  return pixels > 0 && pixels <= MOST_PIXELS && movesWithin(read, pixels, moving)
}

/** Whether a picture of so many pixels stands still, or moves no more than this. */
export function movesWithin(read: Read, pixels: number, { each, all }: MovingLimits): boolean {
  const most = pixels > each ? 1 : Math.min(MOST_FRAMES, Math.floor(all / pixels))
  return countFrames(read, most) <= most
}

/** Reads by pieces: a picture is looked at in thousands of places, and `fetch` costs more than a few bytes are worth. */
export function inPieces(fetch: Read): Read {
  const size = 12 * 1024
  let start = 0
  let piece = fetch(0, size)
  return (at, length) => {
    if (at < start || at + length > start + piece.length) {
      start = at
      piece = fetch(at, size)
    }
    return piece.subarray(at - start, at - start + length)
  }
}

/** Only what is read is decoded: photos are long. */
function readerOf(address: string, start: number): Read {
  return inPieces((at, length) => {
    const group = Math.floor(at / 3)
    const text = address.slice(start + group * 4, start + Math.ceil((at + length) / 3) * 4)
    const signs = atob(text)
    const bytes = new Uint8Array(signs.length)
    for (let place = 0; place < signs.length; place++) bytes[place] = signs.charCodeAt(place)
    return bytes.subarray(at - group * 3, at - group * 3 + length)
  })
}

/** How large a picture says that it is, or 0. Browsers go by what it holds, whatever it is called. */
export function countPixels(read: Read): number {
  const head = read(0, 32)
  const view = new DataView(head.buffer, head.byteOffset, head.byteLength)
  const name = String.fromCharCode(...head.subarray(0, 16))
  if (name.startsWith('\x89PNG')) return view.getUint32(16) * view.getUint32(20)
  if (name.startsWith('BM')) {
    const isOld = view.getUint32(14, true) === 12
    const side = (at: number) => Math.abs(isOld ? view.getUint16(18 + at, true) : view.getInt32(18 + at * 2, true))
    return side(0) * side(2)
  }
  if (name.startsWith('GIF8')) return countInGif(read, view)
  if (name.startsWith('RIFF') && name.endsWith('VP8X')) {
    const side = (at: number) => 1 + view.getUint16(at, true) + view.getUint8(at + 2) * 0x1_0000
    return side(24) * side(27)
  }
  if (name.startsWith('RIFF') && name.endsWith('VP8L')) {
    const sides = view.getUint32(21, true)
    return (1 + (sides & 0x3fff)) * (1 + ((sides >> 14) & 0x3fff))
  }
  if (name.startsWith('RIFF') && name.endsWith('VP8 ')) {
    return (view.getUint16(26, true) & 0x3fff) * (view.getUint16(28, true) & 0x3fff)
  }
  return name.startsWith('\xff\xd8') ? countInJpeg(read) : 0
}

function countInJpeg(read: Read): number {
  for (let at = 2, segments = 0; segments < 500; segments++) {
    const [start, marker = 0, high = 0, low = 0, , top = 0, bottom = 0, left = 0, right = 0] = read(at, 9)
    if (start !== 0xff) return 0
    if (isFrame(marker)) return (top * 256 + bottom) * (left * 256 + right)
    // Any number of these may stand before a marker.
    at += marker === 0xff ? 1 : 2 + high * 256 + low
  }
  return 0
}

/** A first frame that is larger than the picture makes the picture as large. */
function countInGif(read: Read, head: DataView): number {
  let at = 13 + lengthOfColours(head.getUint8(10))
  for (let blocks = 0; blocks < 500; blocks++) {
    const [kind, ...rest] = read(at, 10)
    if (kind === 0x2c) {
      const side = (place: number) => rest[place]! + rest[place + 1]! * 256
      return Math.max(head.getUint16(6, true), side(0) + side(4)) * Math.max(head.getUint16(8, true), side(2) + side(6))
    }
    if (kind !== 0x21) return 0
    at += 2
    for (let [length = 0] = read(at, 1); length > 0 && blocks < 500; blocks++) {
      at += 1 + length
      length = read(at, 1)[0] ?? 0
    }
    at += 1
  }
  return 0
}
