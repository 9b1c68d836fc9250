import type { Rect, Size } from '../../types.ts'
import { sharedPart } from '../../windowRules.ts'
import type { Picture } from '../dressing/WindowDressing.ts'

/** The shell starts sooner without it. */
const loadSharp = async () => (await import('sharp')).default

/** Speed counts more than size: the pictures stay on this computer. */
const FAST = { compressionLevel: 1 }

/** The picture as PNG file, made small enough to lie within the size. */
export async function encodePng({ width, height, pixels }: Picture, within?: Size): Promise<Buffer> {
  const sharp = await loadSharp()
  const picture = sharp(pixels, { raw: { width, height, channels: 4 } })
  return picture
    .resize({ ...within, fit: 'inside', withoutEnlargement: true })
    .png(FAST)
    .toBuffer()
}

export async function decodePng(file: Buffer): Promise<Picture> {
  const sharp = await loadSharp()
  const { data, info } = await sharp(file).ensureAlpha().raw().toBuffer({ resolveWithObject: true })
  return { width: info.width, height: info.height, pixels: data }
}

/** The part of a PNG file's picture that lies in the area. Fails when there is none. */
export async function cropPng(file: Buffer, area: Rect): Promise<Buffer> {
  const sharp = await loadSharp()
  const { x: left, y: top, ...size } = sharedPart(area, { x: 0, y: 0, ...(await sharp(file).metadata()) })
  return sharp(file)
    .extract({ left, top, ...size })
    .png(FAST)
    .toBuffer()
}

/** Window systems give pixels as blue, green, red and an unused byte. */
export function fromBlueFirst(data: Buffer, count: number): Uint8Array {
  const pixels = new Uint8Array(count * 4)
  for (let at = 0; at < pixels.length; at += 4) {
    pixels[at] = data[at + 2]!
    pixels[at + 1] = data[at + 1]!
    pixels[at + 2] = data[at]!
    pixels[at + 3] = 255
  }
  return pixels
}
