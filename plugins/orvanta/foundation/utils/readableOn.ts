import { readColor } from './readColor.ts'

/** Where black and white text stand out equally. */
const MIDDLE = 0.179

/** A text colour that can be read on a ground of any colour. */
export function readableOn(ground: string): string {
  const color = readColor(ground)
  if (!color) return 'inherit'
  const [red, green, blue] = [color.r, color.g, color.b].map(toLight) as [number, number, number]
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > MIDDLE ? '#000' : '#fff'
}

function toLight(channel: number): number {
  const part = channel / 255
  return part <= 0.03928 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
}
