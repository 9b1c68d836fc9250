/*
 * Takes pictures in the three ways a teacher can, by webcam, from a file when the camera is
 * refused, and on a tablet, and looks at the picture that comes out. Files are built in the test:
 * a small photo, red on the left and blue on the right, is given a note that it was held upright.
 * Size and colours of the result then tell whether the picture was turned the right way. The
 * picture is read from the sample under its alternative text.
 */
import type { Locator, Page } from 'playwright-core'
import { callsOf, expect, sample, story, takePicture } from '../support/galleryHarness.ts'

story.override('needsFullBrowser', true)

/** Says that the camera was held upright, so that the sensor's left side belongs to the top. */
const HELD_UPRIGHT = Buffer.from('ffe100224578696600004d4d002a00000008000101120003000000010006000000000000', 'hex')

/** A photo as a phone stores it: 40 by 20 pixels, red on its left side and blue on its right. */
async function takePhoneFile(page: Page): Promise<Buffer> {
  // The bytes travel as base64 text, since what a page hands back to the test has to be plain
  // data.
  const base64 = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 20 })
    const context = canvas.getContext('2d')!
    for (const [color, left] of [['red', 0] as const, ['blue', 20] as const]) {
      context.fillStyle = color
      context.fillRect(left, 0, 20, 20)
    }
    // Only what follows the comma is the picture; the part before it names the format.
    return canvas.toDataURL('image/jpeg').split(',')[1]!
  })
  const file = Buffer.from(base64, 'base64')
  // A JPEG opens with a marker of two bytes, and the note has to come right after it. The rest of
  // the file follows untouched.
  return Buffer.concat([file.subarray(0, 2), HELD_UPRIGHT, file.subarray(2)])
}

/** The size of the shown picture, and which colour its top and its bottom have. */
function describePicture(section: Locator) {
  return section.getByAltText('Taken').evaluate(async (element) => {
    const image = element as HTMLImageElement
    // Without waiting for this the size could still be 0 and the canvas stay empty.
    await image.decode()
    const { naturalWidth: width, naturalHeight: height } = image
    const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
    context.drawImage(image, 0, 0)
    const colorAt = (y: number) => {
      const [red = 0, green = 0, blue = 0] = context.getImageData(width / 2, y, 1, 1).data
      // Of the colours used here only white has much green in it. Comparing instead of matching
      // exact values allows for what JPEG does to colours.
      if (green > 128) return 'white'
      return red > blue ? 'red' : 'blue'
    }
    // Taken near the edges, at a tenth and nine tenths of the height, well away from where the two
    // colours meet.
    return [width, height, colorAt(height * 0.1), colorAt(height * 0.9)]
  })
}

story("a teacher takes a photo with the computer's camera, or none", async ({ open }) => {
  const page = await open()
  await page.context().grantPermissions(['camera'])
  const section = sample(page, 'WebcamSnapshotView')
  const dialog = page.getByRole('dialog', { name: 'Take a picture' })
  await section.getByRole('button', { name: 'Open the camera' }).click()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect.poll(() => callsOf(section)).toEqual(['cancelled(undefined)'])

  await section.getByRole('button', { name: 'Open the camera' }).click()
  // The button is only enabled after a while, so waiting for it keeps the press from coming too
  // early.
  await dialog.locator('button:enabled', { hasText: 'Take Photo' }).waitFor()
  expect((await dialog.boundingBox())!.width).toBeLessThan(500)
  await takePicture(page, 'webcam')
  await dialog.getByRole('button', { name: 'Take Photo' }).click()
  await dialog.waitFor({ state: 'hidden' })
  // Only the size is compared, since what the camera sees is of no interest here.
  expect((await describePicture(section)).slice(0, 2)).toEqual([1280, 960])
})

story('a teacher who refuses the camera takes a picture from a file', async ({ open }) => {
  const page = await open()
  const section = sample(page, 'WebcamSnapshotView')
  // No permission is granted in this scenario, so the dialog falls back to asking for a file.
  await section.getByRole('button', { name: 'Open the camera' }).click()
  const dialog = page.getByRole('dialog', { name: 'Take a picture' })
  await dialog.getByText('Orvanta may not use the camera.').waitFor()
  const input = dialog.locator('input[type=file]')
  // Named and declared as a photo but holding plain words, so only an attempt to open it can tell.
  // The dialog has to stay, for the same input is used again below.
  await input.setInputFiles({ name: 'notes.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('no picture') })
  await dialog.getByText("This picture can't be opened").waitFor()
  await takePicture(page, 'webcam missing')
  await input.setInputFiles({ name: 'phone.jpg', mimeType: 'image/jpeg', buffer: await takePhoneFile(page) })
  await dialog.waitFor({ state: 'hidden' })
  // The 40 by 20 photo comes out as 20 by 40, with its red left side on top. Unturned, it would
  // keep its width, and both points would lie on the seam.
  expect(await describePicture(section)).toEqual([20, 40, 'red', 'blue'])
})

story("a tablet's photo comes out upright", async ({ open }) => {
  const page = await open('', 'tablet')
  const section = sample(page, 'MobileCameraView')
  const buffer = await takePhoneFile(page)
  await section.locator('input[type=file]').setInputFiles({ name: 'phone.jpg', mimeType: 'image/jpeg', buffer })
  expect(await describePicture(section)).toEqual([20, 40, 'red', 'blue'])

  const drawing = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"/>')
  await section.locator('input[type=file]').setInputFiles({ name: 'a.svg', mimeType: 'image/svg+xml', buffer: drawing })
  // Polls because the earlier photo is still shown until the new one replaces it. The drawing is
  // empty, and a see-through pixel reads as 0, 0, 0, which would be called blue; so white means
  // that a ground was painted.
  await expect.poll(() => describePicture(section)).toEqual([40, 20, 'white', 'white'])
})
