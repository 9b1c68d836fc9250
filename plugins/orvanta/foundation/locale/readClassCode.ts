import { toLatin } from './isSameInLatin.ts'
import { latinSigns } from './latinSigns.ts'
import { UNKNOWN_SIGNS } from './numberSigns.ts'

/**
 * A class's code as it stands on the board. Whoever copies it may type the wide letters of a Japanese keyboard, an
 * Arabic one's digits, or a Russian or Greek one's letters that look the same.
 */
export function readClassCode(typed: string): string {
  return toLatin(latinSigns(typed, UNKNOWN_SIGNS).toUpperCase()).replaceAll(' ', '')
}
