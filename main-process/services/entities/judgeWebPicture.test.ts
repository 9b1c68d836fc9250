/*
 * Runs judgeWebPicture on drawings written as text and on pictures that sharp paints. The results
 * show which come back untouched, which are redrawn smaller and which are refused with undefined.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { judgeWebPicture } from './judgeWebPicture.ts'

test('a drawing of the web that would take a browser for ever is told from a detailed one', async () => {
  const draw = (content: string) => {
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90">${content}</svg>`
    return judgeWebPicture(Buffer.from(drawing), true)
  }
  // Each group uses the one below ten times, so g8 alone stands for 10^8 copies of g0, from only
  // 80 `use` elements.
  const groups = Array.from({ length: 8 }, (_, level) => {
    return `<g id="g${level + 1}">${`<use href="#g${level}"/>`.repeat(10)}</g>`
  })
  expect(await draw(`<g id="g0"/>${groups.join('')}`)).toBeUndefined()
  expect(`${await draw('<style>rect { fill: red }</style><rect width="9" height="9"/>')}`).toContain('fill: red')
})

test('a photo of the web comes as it is, a huge one with fewer pixels, a huge film as its first picture, and none that would take all memory', async () => {
  const paint = (width: number, background = 'red') =>
    sharp({ create: { width, height: width, channels: 3, background } })
  const photo = await paint(90).jpeg().toBuffer()
  // The very same buffer comes back, as a light picture never goes through a temporary folder.
  expect(await judgeWebPicture(photo, false)).toBe(photo)
  // 8000 × 8000 is 64 million pixels, over the 60 million that pass at once.
  const poster = await judgeWebPicture(await paint(8000).png().toBuffer(), false)
  expect(await sharp(poster).metadata()).toMatchObject({ format: 'png', width: 4096 })
  // Two pictures of 9.6 million pixels stay below that limit, so only the check of movement can
  // hold the film back.
  const pictures = await Promise.all(['red', 'blue'].map((colour) => paint(3100, colour).png().toBuffer()))
  const film = await sharp(pictures, { join: { animated: true } })
    .webp()
    .toBuffer()
  expect(await sharp(await judgeWebPicture(film, false)).metadata()).not.toHaveProperty('pages')
  const endless = await paint(90).avif().toBuffer()
  expect(await judgeWebPicture(endless, false)).toBe(endless)
  // The width lies eight bytes after the start of "ispe". With the height of 90 it now claims 360
  // million pixels. This changes the buffer in place, so it must follow the check above.
  endless.writeUInt32BE(4_000_000, endless.indexOf('ispe') + 8)
  expect(await judgeWebPicture(endless, false)).toBeUndefined()
})
