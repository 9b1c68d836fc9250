import type { Size } from '#foundation/utils/geometry.ts'
import type { TextLook } from '../kit/measureText.ts'

export interface Fitting extends Pick<TextLook, 'text' | 'wrapWidth'> {
  box: Size
  min: number
  max: number
}

const SMALLEST = 6
/** The share of `min` to which a text is shrunk for whole words: broken without a hyphen, they look like a spelling. */
const FOR_WHOLE_WORDS = 0.8

/** The largest size at which a text fits its box, with whole words if it needn't be much smaller than `min` for them. */
export function fitFontSize({ text, wrapWidth, box, min, max }: Fitting, measure: (look: TextLook) => Size): number {
  const fits = (size: number, keepsWords: boolean) => {
    const { width, height } = measure({ text, size, wrapWidth, keepsWords })
    return width <= Math.ceil(Math.min(box.width, wrapWidth ?? box.width)) && height <= box.height
  }
  const least = Math.min(min, max)
  return (
    findLargest(least, max, (size) => fits(size, true)) ??
    findLargest(Math.ceil(least * FOR_WHOLE_WORDS), least, (size) => fits(size, true)) ??
    findLargest(SMALLEST, least, (size) => fits(size, false)) ??
    SMALLEST
  )
}

function findLargest(min: number, max: number, holds: (size: number) => boolean): number | undefined {
  // Most texts are short.
  if (holds(max)) return max
  let [good, bad] = [min - 1, max]
  while (bad - good > 1) {
    const middle = Math.floor((good + bad) / 2)
    if (holds(middle)) good = middle
    else bad = middle
  }
  return good < min ? undefined : good
}
