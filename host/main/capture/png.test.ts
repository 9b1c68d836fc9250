/*
 * Checks the PNG code by a round trip, by a file from another program whose colours are known, and
 * by broken input that must fail with a telling message.
 */
import { expect, test } from 'vitest'
import { decodePng, encodePng } from './png.ts'

test('a written picture reads the same', () => {
  // The 24 bytes run from 0 to 161 in steps of 7, so no two are alike and a swapped channel or row
  // would show.
  const pixels = Uint8Array.from({ length: 3 * 2 * 4 }, (_, at) => at * 7)
  expect(decodePng(encodePng({ width: 3, height: 2, pixels }))).toEqual({ width: 3, height: 2, pixels })
})

test('pictures of other programs, whose rows are filtered in each of the five ways', () => {
  // 2 x 5 pixels without opacity, written by an image program.
  const file = Buffer.from(filtered, 'base64')
  const { width, height, pixels } = decodePng(file)
  expect([width, height]).toEqual([2, 5])
  expect([...pixels]).toEqual(colors.flatMap((color) => [...color, 255]))
})

// Signature and header chunk take 33 bytes, the next chunk's length and name 8, so 45 leaves only
// four bytes of compressed data.
test.each([
  ['no picture', Buffer.from('GIF89a, which is another kind of file'), 'no PNG'],
  [
    'a picture that ends too early',
    encodePng({ width: 1, height: 1, pixels: new Uint8Array(4) }).subarray(0, 45),
    'end of file',
  ],
])('%s is refused', (_, file, reason) => expect(() => decodePng(file)).toThrow(reason))

const colors = [
  [10, 20, 30],
  [40, 50, 60],
  [200, 100, 50],
  [250, 120, 90],
  [1, 2, 3],
  [255, 254, 253],
  [90, 80, 70],
  [60, 50, 40],
  [7, 77, 177],
  [8, 88, 188],
]
const filtered =
  'iVBORw0KGgoAAAANSUhEUgAAAAIAAAAFCAIAAADg0arLAAAALElEQVR4nGPgEpHTMLJhPJFiZCSiwWQ57yJr22LmKH/XCd3tLGv/ZjOqcQMAngQKVqUQaV4AAAAASUVORK5CYII='
