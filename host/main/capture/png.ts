/*
 * Writes pixels as PNG files and reads such files back, with nothing but zlib. Writing puts
 * unfiltered rows into a single data chunk. Reading gathers the data chunks, inflates them, undoes
 * the row filters in place and widens each pixel to four channels.
 */
import { crc32, deflateSync, inflateSync } from 'node:zlib'
import type { Picture } from '../dressing/WindowDressing.ts'

const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])

/** The picture as PNG file. */
export function encodePng({ width, height, pixels }: Picture): Buffer {
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  // Eight bits a channel, colours with opacity.
  header.set([8, 6], 8)
  // A filter byte precedes each row and stays 0, for unfiltered. At 3 x 2 pixels a row has 12
  // bytes, the buffer 26, and the pixels begin at 1 and 14.
  const row = width * 4
  const rows = Buffer.alloc((row + 1) * height)
  for (let y = 0; y < height; y++) rows.set(pixels.subarray(y * row, (y + 1) * row), y * (row + 1) + 1)
  // Speed counts more than size: the picture stays on this computer.
  const data = deflateSync(rows, { level: 1 })
  return Buffer.concat([signature, chunk('IHDR', header), chunk('IDAT', data), chunk('IEND', Buffer.alloc(0))])
}

/**
 * The length counts the data alone, while the checksum covers name and data.
 */
function chunk(name: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name, 'latin1'), data])
  const frame = Buffer.alloc(body.length + 8)
  frame.writeUInt32BE(data.length, 0)
  body.copy(frame, 4)
  frame.writeUInt32BE(crc32(body), body.length + 4)
  return frame
}

/** Reads what `encodePng` and browsers write: eight bits a channel, with or without opacity. */
export function decodePng(file: Buffer): Picture {
  if (!file.subarray(0, 8).equals(signature)) throw new Error('This is no PNG picture')
  // The header chunk comes first: 8 bytes of signature, 4 of length and 4 of name put the width at
  // 16.
  const [width, height] = [file.readUInt32BE(16), file.readUInt32BE(20)]
  const channels = { 2: 3, 6: 4 }[file[25]!]
  if (file[24] !== 8 || !channels || file[28] !== 0) throw new Error('This kind of PNG picture is not read here')
  const data: Buffer[] = []
  // The data may be split over several chunks that form one compressed stream, so they are joined
  // before inflating. The 12 are length, name and checksum.
  for (let at = 8; at + 8 < file.length; ) {
    const length = file.readUInt32BE(at)
    if (file.toString('latin1', at + 4, at + 8) === 'IDAT') data.push(file.subarray(at + 8, at + 8 + length))
    at += length + 12
  }
  const row = width * channels
  const size = (row + 1) * height
  // The header tells the exact size, so inflating stops with an error at anything longer; the next
  // line refuses anything shorter.
  const rows = inflateSync(Buffer.concat(data), { maxOutputLength: size })
  if (rows.length < size) throw new Error('The picture is cut short')
  const pixels = new Uint8Array(width * height * 4).fill(255)
  for (let y = 0; y < height; y++) {
    const start = y * (row + 1) + 1
    // Rows must be restored from top to bottom, since each may build on the finished bytes of the
    // one above.
    unfilter(rows, start, row, channels, y === 0)
    for (let x = 0; x < width; x++) {
      for (let channel = 0; channel < channels; channel++) {
        pixels[(y * width + x) * 4 + channel] = rows[start + x * channels + channel]!
      }
    }
  }
  return { width, height, pixels }
}

/** Each byte is written as its difference from what the pixels beside and above it foretell. */
function unfilter(rows: Buffer, start: number, length: number, channels: number, isFirst: boolean): void {
  const foretell = filters[rows[start - 1]!]
  if (!foretell) return
  const above = length + 1
  for (let at = start; at < start + length; at++) {
    const isBeside = at - start >= channels
    const left = isBeside ? rows[at - channels]! : 0
    const up = isFirst ? 0 : rows[at - above]!
    const corner = isBeside && !isFirst ? rows[at - above - channels]! : 0
    // The buffer keeps the low eight bits, as the format wants: 250 + 10 gives 4.
    rows[at] = rows[at]! + foretell(left, up, corner)
  }
}

type Filter = (left: number, up: number, corner: number) => number

const filters: Array<Filter | undefined> = [
  undefined,
  (left) => left,
  (_, up) => up,
  (left, up) => (left + up) >> 1,
  (left, up, corner) => {
    // Picks the neighbour closest to left + up - corner. With 10, 20 and 10 that is 20, the
    // distances are 10, 0 and 10, and `up` wins.
    const [toLeft, toUp, toCorner] = [Math.abs(up - corner), Math.abs(left - corner), Math.abs(left + up - 2 * corner)]
    if (toLeft <= toUp && toLeft <= toCorner) return left
    return toUp <= toCorner ? up : corner
  },
]
