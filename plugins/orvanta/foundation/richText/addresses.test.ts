/*
 * Builds small picture files as data addresses, just the bytes that tell type, size and frames,
 * and checks which addresses a page may load unasked. The lists of allowed and refused addresses
 * go through both isMediaAddress and mayLoadByItself, which must agree on them. Pictures of
 * questions go through mayShowPicture, which also takes simple drawings.
 */
import { expect, test } from 'vitest'
import { isMediaAddress, mayLoadByItself, mayShowPicture } from './addresses.ts'

const dataOf = (type: string, ...bytes: (number[] | string)[]) =>
  `data:image/${type};base64,${btoa(bytes.map((part) => (typeof part === 'string' ? part : String.fromCharCode(...part))).join(''))}`

/**
 * Each side takes four bytes, the highest first; the upper two stay zero, so a side must be below
 * 65,536.
 */
const png = (...sides: number[]) =>
  dataOf(
    'png',
    '\x89PNG\r\n\x1a\n\0\0\0\rIHDR',
    ...sides.map((side) => [0, 0, side >> 8, side & 255]),
    '\x08\xff\xff\xff',
  )
/**
 * Screen and frame have sizes of their own, low byte first, so that a tiny screen can hold a huge
 * frame, as gif(1, 20_000) does.
 */
const gif = (screen: number, frame: number) =>
  dataOf(
    'gif',
    'GIF89a',
    [screen & 255, screen >> 8, screen & 255, screen >> 8],
    '\x80\0\0',
    '......',
    '!\xfe\x02ab\0',
    ',\0\0\0\0',
    [frame & 255, frame >> 8, frame & 255, frame >> 8],
  )
const jpeg = (side: number) =>
  dataOf('jpeg', '\xff\xd8\xff\xe0\0\x04ab\xff\xdb\0\x03c\xff\xc2\0\x11\x08', [
    side >> 8,
    side & 255,
    side >> 8,
    side & 255,
  ])
const webp = (side: number) =>
  dataOf('webp', 'RIFF....WEBPVP8 .......\x9d\x01\x2a', [side & 255, side >> 8, side & 255, side >> 8])
/** Each frame of these is a part of its own, and says nothing else. */
const moving = {
  webp: (side: number, frames: number) =>
    dataOf(
      'webp',
      'RIFF....WEBPVP8X\x0a\0\0\0\x02\0\0\0',
      [side & 255, side >> 8, 0, side & 255, side >> 8, 0],
      'ANMF\x03\0\0\0abc\0'.repeat(frames),
    ),
  gif: (side: number, frames: number) =>
    dataOf(
      'gif',
      'GIF89a',
      [side & 255, side >> 8, side & 255, side >> 8],
      '\0\0\0',
      '!\xf9\x04abcd\0,\0\0\0\0\x01\0\x01\0\x80......\x02\x02ab\x01c\0'.repeat(frames),
    ),
  png: (side: number, frames: number) =>
    dataOf(
      'png',
      '\x89PNG\r\n\x1a\n\0\0\0\rIHDR',
      [0, 0, side >> 8, side & 255, 0, 0, side >> 8, side & 255],
      '.........',
      '\0\0\0\x02fcTLab....\0\0\0\x01fdATa....'.repeat(frames),
    ),
}

test.each(['webp', 'gif', 'png'] as const)(
  'a %s may move, unless each of its pictures is huge or they are endless',
  (type) => {
    // Pairs of side and frames. Pixels in all do not decide alone: 1100 × 1100 × 60 makes 72.6
    // million and passes, while 5600 × 5600 × 2 makes 62.7 million and does not.
    const shown = [
      [480, 400],
      [1100, 60],
      [5600, 1],
      [5600, 2],
      [1400, 1000],
      [48, 20_000],
    ].map(([side = 0, frames = 0]) => mayLoadByItself(moving[type](side, frames)))
    expect(shown).toEqual([true, true, true, false, false, false])
  },
)

test.each([
  'https://example.org/a.png',
  '/fundara/resource/downloadResourceFile?resourceId=7',
  '/fundara/feed/avatar/7?size=S',
  'images/fundara.png',
  png(4000, 3000),
  gif(600, 400),
  jpeg(4000),
  webp(4000),
  'file:///C:/lessons/a.png',
])('a page may show %s', (address) => {
  expect([isMediaAddress(address), mayLoadByItself(address)]).toEqual([true, true])
})

// Slashes of either kind and line ends inside an address must not hide a file server, nor "..",
// another host or a query hide a route: only the resolved path counts. The last one holds a
// picture but calls itself a sound.
test.each([
  '//spy/share/a.png',
  '\\\\spy\\share\\a.png',
  '/\n/spy/a.png',
  'file://spy/share/a.png',
  'file:////spy/share/a.png',
  'FILE:\\\\spy\\a.png',
  '/fundara/drive/google/logout',
  'fundara/resource/../login/logout',
  'https://school.example/fundara/drive/google/logout?a=/fundara/resource/',
  png(23_000, 23_000),
  gif(1, 20_000),
  jpeg(60_000),
  webp(16_000),
  'data:image/png;base64,//8=',
  'data:image/svg+xml;base64,PHN2Zy8+',
  ' DATA:image/SVG+xml,<svg/>',
  'data: image/svg+xml;base64,PHN2Zy8+',
  png(40, 30).replace('image/png', 'audio/mpeg'),
])('no page loads %s by itself', (address) => {
  expect([isMediaAddress(address), mayLoadByItself(address)]).toEqual([false, false])
})

// A drawing passes here though mayLoadByItself refuses such data. A reference that repeats parts
// must be found through a line break in the tag's name and through base64, too.
test.each([
  ['a photo', png(40, 30), true],
  ['one that would take all memory', png(23_000, 23_000), false],
  ['a drawing', `data:image/svg+xml,${encodeURIComponent('<svg><path d="M0 0h9v9z" fill="#abc"/></svg>')}`, true],
  ['one that repeats itself', `data:image/svg+xml,${encodeURIComponent('<svg><use href="#a"/></svg>')}`, false],
  ['the same, with a break in its name', 'data:image/svg+xml,<svg><u\nse href="%23a"/></svg>', false],
  ['the same in other signs', `data:image/svg+xml;base64,${btoa('<svg><use href="#a"/></svg>')}`, false],
])('whether a question shows %s', (_, address, isShown) => {
  expect(mayShowPicture(address)).toBe(isShown)
})

test('no page loads a picture whose codes move what tells its size to another place', () => {
  const note = '\0'.repeat(0x7530 - 2)
  // The length of a JPEG segment counts its own two bytes, so the note is two shorter than 0x7530.
  const plain = dataOf('jpeg', '\xff\xd8\xff\xe0\x75\x30', note, '\xff\xc2\0\x11\x08', [0, 40, 0, 40])
  // Six base64 letters give way to two written as percent codes. The address stays as long, but
  // once decoded it has four letters fewer, so all behind them moves three bytes forward.
  const coded = `${plain.slice(0, 20_000)}%41%41${plain.slice(20_006)}`
  expect([plain, coded].map(mayLoadByItself)).toEqual([true, false])
})
