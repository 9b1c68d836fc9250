// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import type { NewCard } from '#lesson/model/Lesson.ts'
import { memory } from '../../testing/host.ts'
import { PollUtils } from './PollUtils.ts'

/**
 * At a fifth of a character per pixel, as addressOf reckons, this makes 552,960 characters and the
 * prefix of 23: two fit on a card, three don't.
 */
const photo = { width: 1920, height: 1440 }

/**
 * Takes the place of Image: whatever is loaded reports the size of the photo and is decoded at
 * once.
 */
class Photo {
  width = photo.width
  height = photo.height
  async decode() {}
}

test('a card full of photos fits into a message to the class, and light pictures stay as they are', async () => {
  const addressOf = ({ width, height }: typeof photo) => `data:image/webp;base64,${'A'.repeat((width * height) / 5)}`
  vi.stubGlobal('Image', Photo)
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ drawImage() {} } as never)
  // A function and not an arrow, as `this` has to be the canvas: its size sets the length of the
  // address, so drawing smaller really makes a picture lighter.
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockImplementation(function (this: HTMLCanvasElement) {
    return addressOf(this)
  })
  // Runs after a failed expectation too, so the stubs don't leak into the next test.
  onTestFinished(() => {
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
  })
  const convert = async (...pictures: (typeof photo)[]) => {
    // These are data addresses, which embed returns unchanged, so a different length can come only
    // from fitting the pictures together.
    const components = pictures.map((picture) => ({ type: 'image', blob: { url: addressOf(picture) } }))
    const sent: NewCard = await PollUtils.convertLocalImagesToBase64({ components })
    return sent.components!.map(({ blob }) => blob!.url!.length)
  }
  const icon = { width: 100, height: 100 }
  const [light, heavy] = [addressOf(icon).length, addressOf(photo).length]

  // About 1,108,000 characters in all, below the limit of 1,500,000. The lengths come back in the
  // card's order, although the pictures are fitted from the lightest up.
  expect(await convert(photo, icon, photo)).toEqual([heavy, light, heavy])
  // The icon takes 2,023 of its share of 71,428, which leaves about 74,900 for the first of the
  // twenty photos.
  const [first, ...photos] = await convert(icon, ...Array(20).fill(photo))
  expect(first).toBe(light)
  const whole = photos.reduce((sum, length) => sum + length, 0)
  // The upper bound is the limit for a card; the lower one fails if photos are shrunk far more
  // than they need to be.
  expect([whole < 1_500_000, whole > 1_000_000]).toEqual([true, true])
})

test('a vector drawing of a lesson reaches students as a picture that fills a screen, as their pages show no other', async () => {
  memory.shell.services.provide('card-pictures', ['shell'], () => ({
    read: async () => 'data:image/svg+xml;base64,PHN2Zy8+',
  }))
  vi.stubGlobal(
    'Image',
    class {
      width = 24
      height = 12
      decode = async () => {}
    },
  )
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ drawImage() {} } as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockImplementation(function (this: HTMLCanvasElement) {
    return `drawn ${this.width} x ${this.height}`
  })
  onTestFinished(() => {
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
  })
  const picture = { type: 'image', blob: { url: 'file:///lesson/pizza.svg' } }
  const { components }: NewCard = await PollUtils.convertLocalImagesToBase64({ components: [picture] })
  // 24 x 12 enlarged 80 times, which keeps the ratio of 2 to 1.
  expect(components?.[0]?.blob?.url).toBe('drawn 1920 x 960')
})
