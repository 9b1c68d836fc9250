const PIECE_LENGTH = 65_000
/** How many bytes become one text at a time: a call takes only so many arguments. */
const CHUNK = 0x2000

const encoder = new TextEncoder()
/** Strict, and it keeps a byte-order mark, which is a character like any other inside a text. */
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true })

/** Cuts a text into pieces that are small enough to be packed quickly. No cut divides a character. */
export function cutText(text: string): string[] {
  const pieces: string[] = []
  let start = 0
  while (start < text.length) {
    let end = start + PIECE_LENGTH
    if (end < text.length && isHighSurrogate(text.charCodeAt(end - 1)) && isLowSurrogate(text.charCodeAt(end))) end -= 1
    pieces.push(text.slice(start, end))
    start = end
  }
  return pieces
}

export function textToBytes(text: string): Uint8Array<ArrayBuffer> {
  return encoder.encode(text)
}

/** Fails when the bytes are no UTF-8. */
export function bytesToText(bytes: Uint8Array): string {
  return decoder.decode(bytes)
}

export function toBase64(bytes: Uint8Array): string {
  let binary = ''
  for (let at = 0; at < bytes.length; at += CHUNK) {
    binary += String.fromCharCode(...bytes.subarray(at, at + CHUNK))
  }
  return btoa(binary)
}

/** The stream in a piece. Some writers leave the upper half of its size unset, and no piece needs it. */
export function pieceToStream(piece: string): Uint8Array<ArrayBuffer> {
  const binary = atob(piece.replace(/\s+/g, ''))
  const stream = new Uint8Array(binary.length)
  for (let at = 0; at < binary.length; at += 1) stream[at] = binary.charCodeAt(at)
  return stream.fill(0, 9, 13)
}

function isHighSurrogate(unit: number): boolean {
  return unit >= 0xd800 && unit < 0xdc00
}

function isLowSurrogate(unit: number): boolean {
  return unit >= 0xdc00 && unit < 0xe000
}
