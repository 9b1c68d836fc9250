import { fold } from './fold.ts'

/** Letters that `fold` leaves as they are. */
const PLAIN: Record<string, string> = { æ: 'ae', œ: 'oe', ø: 'o', ð: 'd', đ: 'd', ħ: 'h', ı: 'i', ł: 'l', ß: 'ss' }

/**
 * A text by which the database sorts names much as `compareNames` does: "Álvarez" and "Ó’Brien" among their letters,
 * and "Week 2" before "Week 10".
 */
export function nameKey(name: string): string {
  return fold(name)
    .replace(/[æœøðđħıłß]/g, (letter) => PLAIN[letter]!)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .replace(/\d+/g, (digits) => digits.padStart(10, '0'))
}
