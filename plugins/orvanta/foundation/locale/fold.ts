import { cutTowers } from '../richText/cutTowers.ts'

/** Letters that Unicode doesn't take apart, as they are written where a keyboard lacks them. */
const PLAIN: Record<string, string> = {
  ...{ æ: 'ae', œ: 'oe', ø: 'o', ð: 'd', đ: 'd', þ: 'th', ħ: 'h', ı: 'i', ł: 'l', ŋ: 'n', ß: 'ss', ŧ: 't', ς: 'σ' },
  ...{ '’': "'", '‘': "'", ʼ: "'", ʻ: "'" },
  // It only says where a word may break.
  '\u00ad': '',
  // Arabic: the line that only stretches a word, and letters whose dots many leave out.
  ...{ '\u0640': '', '\u0649': '\u064a', '\u0629': '\u0647' },
}
const LETTERS = new RegExp(`[${Object.keys(PLAIN).join('')}]`, 'g')

/** Accents, and the vowels that Arabic and Hebrew may leave out. The marks of other scripts make another word. */
const MARKS = /(?=\p{M})[\u0300-\u036f\u0591-\u05c7\u0610-\u061a\u064b-\u0670]/gu

const IS_PLAIN = /^[\0-\x7f]*$/

/** A text as searching compares it: without case and accents, in any language. */
export function fold(text: string): string {
  if (IS_PLAIN.test(text)) return text.toLowerCase()
  const bare = cutTowers(widenVoiceMarks(text))
    .normalize('NFKD')
    .replace(MARKS, '')
    .toLowerCase()
    .replace(LETTERS, (letter) => PLAIN[letter]!)
  // Without the signs between them, accents pile up anew.
  return cutTowers(bare).normalize()
}

/** Beside katakana of half width they are letters, of which `normalize` makes accents. */
const widenVoiceMarks = (text: string) => text.replaceAll('\uff9e', '\u3099').replaceAll('\uff9f', '\u309a')
