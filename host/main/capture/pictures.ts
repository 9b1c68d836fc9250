import type { Rect, Size } from '../../types.ts'
import type { Picture } from '../dressing/WindowDressing.ts'

/** The part of a picture that lies in the area. */
export function cropPicture(picture: Picture, area: Rect): Picture {
  const left = clamp(area.x, picture.width)
  const top = clamp(area.y, picture.height)
  const width = clamp(area.x + area.width, picture.width) - left
  const height = clamp(area.y + area.height, picture.height) - top
  const pixels = new Uint8Array(width * height * 4)
  for (let y = 0; y < height; y++) {
    const start = ((top + y) * picture.width + left) * 4
    pixels.set(picture.pixels.subarray(start, start + width * 4), y * width * 4)
  }
  return { width, height, pixels }
}

/** The picture made small enough to lie within the size; each pixel is the mean of those that it stands for. */
export function shrinkPicture(picture: Picture, within: Size): Picture {
  const factor = Math.max(picture.width / within.width, picture.height / within.height)
  if (factor <= 1) return picture
  const width = Math.max(1, Math.round(picture.width / factor))
  const height = Math.max(1, Math.round(picture.height / factor))
  const pixels = new Uint8Array(width * height * 4)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) pixels.set(meanColor(picture, x, y, width, height), (y * width + x) * 4)
  }
  return { width, height, pixels }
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

function meanColor(picture: Picture, x: number, y: number, width: number, height: number): number[] {
  const left = Math.floor((x * picture.width) / width)
  const right = Math.max(left + 1, Math.floor(((x + 1) * picture.width) / width))
  const top = Math.floor((y * picture.height) / height)
  const bottom = Math.max(top + 1, Math.floor(((y + 1) * picture.height) / height))
  const sums = [0, 0, 0, 0]
  for (let row = top; row < bottom; row++) {
    for (let at = (row * picture.width + left) * 4; at < (row * picture.width + right) * 4; at += 4) {
      for (let channel = 0; channel < 4; channel++) sums[channel]! += picture.pixels[at + channel]!
    }
  }
  return sums.map((sum) => Math.round(sum / ((right - left) * (bottom - top))))
}

function clamp(value: number, most: number): number {
  return Math.min(Math.max(Math.round(value), 0), most)
}
