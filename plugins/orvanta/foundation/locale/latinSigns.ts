import type { NumberSigns } from './numberSigns.ts'

/** Of Arabic, Persian, the scripts of India, Thai, Lao, Tibetan, Burmese, Khmer and Mongolian. */
const ZEROS = [...'٠۰०০੦૦୦௦౦೦൦๐໐༠၀០᠐']

/** The letters and digits of equations, which word processors and PDF files write with signs of their own: 𝑥, ℎ, 𝟐. */
export const plainLetters = (text: string) =>
  text.replace(/(?=\p{L})[\u2100-\u214f]|[\u{1d400}-\u{1d7ff}]/gu, (letter) => letter.normalize('NFKC'))

/** One sign for each that keyboards and word processors write in several ways: digits, dashes, quotes and blanks. */
export function latinSigns(text: string, { decimal, group }: NumberSigns): string {
  return (
    plainLetters(text)
      // Marks that nobody sees: where a word may break, and in which direction a text runs.
      .replace(/[\u00ad\u061c\u200b-\u200f\u202a-\u202e\u2060\u2066-\u2069\ufeff]/g, '')
      .replace(/(?!\d)\p{Nd}/gu, (digit) => {
        const zero = ZEROS.find((one) => digit >= one && digit.charCodeAt(0) - one.charCodeAt(0) < 10)
        return zero ? String(digit.charCodeAt(0) - zero.charCodeAt(0)) : digit
      })
      // Chinese and Japanese keyboards write ℃ and ㎡ as one sign, and some katakana at half width. Old PDF files have ﬁ and
      // Arabic letters in the form of their place.
      .replace(/[\u2103\u2109\u3380-\u33df]|[\uff66-\uff9f]+|[\ufb00-\ufdff\ufe70-\ufefc]+/g, (sign) =>
        sign.normalize('NFKC').replace('2', '²').replace('3', '³'),
      )
      .replace(/[\uff01-\uff5e]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
      .replaceAll('\u066b', decimal || '.')
      .replaceAll('\u066c', group)
      .replaceAll('\u060c', ',')
      .replaceAll('\u061f', '?')
      .replaceAll('\u066a', '%')
      .replace(/[\u05be\u2010-\u2015\u2212]/g, '-')
      .replace(/[\u2018\u2019\u02bc\u00b4\u05f3`]/g, "'")
      .replace(/[\u201c-\u201f\u05f4]/g, '"')
      .replaceAll('\u2026', '...')
      .replace(/\s+/g, ' ')
      .trim()
  )
}
