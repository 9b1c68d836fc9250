import { crc32, deflateSync, inflateRawSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { scalePicture } from './scalePicture.ts'

/** A PNG of four colours with 16 bits each, and with empty notes. Only its first line is there. */
function deepPicture(side: number, notes = 0, note = chunk('tEXt', Buffer.from('a\0'))): Buffer {
  const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 16, 6, 0, 0, 0])
  header.writeUInt32BE(side, 0)
  header.writeUInt32BE(side, 4)
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', header),
    ...Array<Buffer>(notes).fill(note),
    chunk('IDAT', deflateSync(Buffer.alloc(1 + 8 * side))),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function chunk(name: string, content: Buffer): Buffer {
  const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
  const body = Buffer.concat([Buffer.from(name), content])
  length.writeUInt32BE(content.length)
  sum.writeUInt32BE(crc32(body))
  return Buffer.concat([length, body, sum])
}

/** An AVIF of 7600 by 7600 grey pixels, packed. */
const GREY =
  'Y2BgkEkrqSxILMtMY2BgYMjNTDMEsXMzE0H8a7mpJYkMEKCYkZJTBGUzFGQmlzCgAaXMnPxkEMPFgYGRgREs9gtKM7AcYGBgUM7MzANbAxYVzcxLS2WC8hLLDAxBTL6CzJJcuJKwzIKiAgYGBovMguR8BgYGnsQyQ+dGeR6QvEhmcUEqxHDZDRDMIFCQWZEJEmHm4OBgYGAQyyzIhbmfkYGRuZGJmYGB5URuSmKJEAMXt/xn6/hb3zo4MkwUjNZxCk/q5+dx5rf5fJalkYEh7PwZ1w29HwXfqkj86f9w78fvOzeVWy8uWxvHsGlVUxtLlsxhn2bGXTtZlURP8icG/5Xl+77y9v4nYZ9X9tpuu59/40TH70arQ7ta9Hp/fD9UXaa5O+yVYuR1YWGLLaSY+3hR3UPnY8s69rc0arb953rw80eh5e23T2zPCk42/uDps/z5QoFn7oec+HJu8D95zhzIsi/nyosjZ70t8ipvWv/tdzSfG/rio/fuvRq31nmv9ZofuuV2xzu5FSrGRy5etpkyq+CSmLCj8yP2F/17hO+yVT8Jn6d806bEUE2frbLweMS57rMcP9/cOPTbJe3SxfTR0BgNDVyh0U+D0Lh2azZroPWaQEb33VxvVWo/8IhdiI4zCDuV2XNS02P+950ad4/OWSq++vgeXp6FJseT5r/mOHv9uJVw9SazD6lZQykUP91KvfDlieiZHxvMJhX05Mbfnhrx8O7q7V9z2q9ZfhHZXfi7mn3mR7G2dYx3D5c8vHgwakZFUwOvX7sCMwA='

test('a small file that would unpack to gigabytes in the server’s memory is no picture', async () => {
  const box = { width: 10, height: 10 }
  expect(await scalePicture(deepPicture(100), box)).toMatchObject({ type: 'image/webp' })
  expect(await scalePicture(deepPicture(14_000), box)).toBeUndefined()
  expect(await scalePicture(inflateRawSync(Buffer.from(GREY, 'base64')), box)).toBeUndefined()
})

test('a picture with a few notes is shown, and one with hundreds of thousands holds nobody up', async () => {
  const box = { width: 10, height: 10 }
  expect(await scalePicture(deepPicture(10, 100), box)).toMatchObject({ type: 'image/webp' })
  expect(await scalePicture(deepPicture(10, 200_000), box)).toBeUndefined()
  for (const [name, start] of [
    ['zTXt', 'a\0\0'],
    ['iTXt', 'a\0\x01\0\0\0'],
  ] as const) {
    const packed = chunk(name, Buffer.concat([Buffer.from(start), deflateSync(Buffer.alloc(1_000_000))]))
    expect(await scalePicture(deepPicture(10, 5, packed), box)).toMatchObject({ type: 'image/webp' })
    expect(await scalePicture(deepPicture(10, 200, packed), box)).toBeUndefined()
  }
})
