import { crc32, deflateSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { scalePicture } from './scalePicture.ts'

/** A PNG of four colours with 16 bits each. Only its first line is there. */
function deepPicture(side: number): Buffer {
  const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 16, 6, 0, 0, 0])
  header.writeUInt32BE(side, 0)
  header.writeUInt32BE(side, 4)
  const chunks = Object.entries({ IHDR: header, IDAT: deflateSync(Buffer.alloc(1 + 8 * side)), IEND: Buffer.alloc(0) })
  const written = chunks.flatMap(([name, content]) => {
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
    const body = Buffer.concat([Buffer.from(name), content])
    length.writeUInt32BE(content.length)
    sum.writeUInt32BE(crc32(body))
    return [length, body, sum]
  })
  return Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), ...written])
}

test('a small file that would unpack to gigabytes in the server’s memory is no picture', async () => {
  const box = { width: 10, height: 10 }
  expect(await scalePicture(deepPicture(100), box)).toMatchObject({ type: 'image/webp' })
  expect(await scalePicture(deepPicture(14_000), box)).toBeUndefined()
})
