import { lang } from './lang.ts'

/** The letter of an answer option by its position from 0; past the alphabet, its number. */
export function translateOptionOrder(index: number): string {
  const { alphaUpper, separator } = lang.core.activity.options
  return alphaUpper.split(separator)[index] ?? String(index + 1)
}
