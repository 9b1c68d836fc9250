/*
 * Posts base64 text to a test server and checks the type it is stored under, who may download it
 * and what is refused.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'

const UPLOAD = 'POST /resource/upload/imageURI'

test('a pasted picture becomes a file of its uploader, and anything else is refused', async () => {
  const school = await startTestServer()
  const [teacher, other] = await Promise.all([school.signIn('teacher'), school.signIn('teacher2')])
  const picture = await sharp({ create: { width: 4, height: 3, channels: 3, background: 'teal' } })
    .png()
    .toBuffer()

  const { id, contentType } = (await teacher(UPLOAD, { imageURI: picture.toString('base64') })).data as Record<
    string,
    string
  >
  expect(contentType).toBe('image/png')
  const path = `/resource/downloadResourceFile?resourceId=${id}`
  // The uploader gets 200 and a second teacher 403: knowing the id opens nothing.
  expect([(await teacher.download(path)).status, (await other.download(path)).status]).toEqual([200, 403])

  // This is good base64, but HTML isn't received as an image/ type.
  expect((await teacher(UPLOAD, { imageURI: btoa('<html><script></script></html>') })).status).toBe(400)
})
