/**
 * A browser records without knowing how long it will take, so its files say nothing of their length, and players can't
 * wind them. These functions make room for the length at the beginning of a file and fill it in at the end.
 */

/** The element "Info" of a WebM or Matroska file. */
const info = Buffer.from([0x15, 0x49, 0xa9, 0x66])
/** An element of eleven bytes that says nothing. */
const room = Buffer.from([0xec, 0x89, 0, 0, 0, 0, 0, 0, 0, 0, 0])
/** A size of one byte carries this mark. */
const shortSize = 0x80
const longestShortSize = 126

/** The file's beginning with room for the length, and the place of the room; nothing when there is no "Info" in it. */
export function reserveLength(beginning: Buffer): { bytes: Buffer; place: number } | undefined {
  const at = beginning.indexOf(info) + info.length
  const size = (beginning[at] ?? 0) - shortSize
  const place = at + 1 + size
  if (at < info.length || size < 0 || size + room.length > longestShortSize || place > beginning.length)
    return undefined
  const bytes = Buffer.concat([beginning.subarray(0, place), room, beginning.subarray(place)])
  bytes[at] = shortSize + size + room.length
  return { bytes, place }
}

/** The element "Duration", which takes the place of the room. */
export function lengthElement(milliseconds: number): Buffer {
  const element = Buffer.from([0x44, 0x89, 0x88, 0, 0, 0, 0, 0, 0, 0, 0])
  element.writeDoubleBE(milliseconds, 3)
  return element
}
