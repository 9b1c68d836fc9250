import { isUtf8 } from 'node:buffer'
import { cutTowers } from '#foundation/richText/cutTowers.ts'
import { decodeUtf16 } from './decodeUtf16.ts'
import { readsWell } from './readsWell.ts'

export interface CsvFile {
  bytes: Buffer
  /** Of the page that has sent it. */
  language?: string
}

/** Where Windows-1252 differs from Latin-1, from 0x80 on. Some versions of Node.js take the one for the other. */
const WINDOWS_SIGNS = '€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008dŽ\u008f\u0090‘’“”•–—˜™š›œ\u009džŸ'

/** As what a spreadsheet saves a plain CSV file where Windows speaks one of these languages. */
const ENCODINGS = {
  'windows-1250': ['bs', 'cs', 'hr', 'hu', 'pl', 'ro', 'sk', 'sl'],
  'windows-1254': ['tr'],
  'windows-1257': ['et', 'lt', 'lv'],
  'windows-1258': ['vi'],
  'windows-1251': ['be', 'bg', 'kk', 'mk', 'ru', 'sr', 'uk'],
  'windows-1253': ['el'],
  'windows-1255': ['he'],
  'windows-1256': ['ar', 'fa', 'ur'],
  'windows-874': ['th'],
  shift_jis: ['ja'],
  'euc-kr': ['ko'],
  big5: ['zh-tw', 'zh-hk', 'zh-hant'],
  gb18030: ['zh'],
}

/** Also tried on any other page, the likeliest first: a German school has pupils and teachers from everywhere. */
const COMMON = ['windows-1252', 'macintosh', 'windows-1250', 'windows-1254', 'windows-1257']

/** Enough lines to tell the encoding by. */
const SAMPLE = 100_000

/**
 * The text of a CSV file, which few programs save as UTF-8: in the encoding by which its letters read best. Nothing for what
 * is no text, or reads well in none: names would be stored with wrong letters.
 */
export function decodeCsv(file: CsvFile): string | undefined {
  // Other programs tell Excel by a line of its own what parts the fields. Excel doesn't show it.
  return decodeLines(file)?.replace(/^"?sep=.?"?[;,]*\r?\n/i, '')
}

function decodeLines({ bytes, language = '' }: CsvFile): string | undefined {
  const wide = decodeUtf16(bytes)
  if (wide !== undefined) return wide
  if (bytes.includes(0)) return undefined
  if (isUtf8(bytes)) return bytes.toString('utf8').replace(/^\ufeff/, '')
  const speaks = (codes: string[]) => codes.some((code) => language.toLowerCase().startsWith(code))
  const home = Object.entries(ENCODINGS).find(([, codes]) => speaks(codes))?.[0] ?? 'windows-1252'
  const sample = tellingLines(bytes)
  const readings = [...new Set([...COMMON, home])].map((encoding) => {
    const likelihood = (encoding === home ? 1 : 0) + (encoding === 'windows-1252' ? 0.5 : 0)
    const text = decode(sample, encoding)
    // No Baltic name has an ø, but "Paweł" from a Macintosh would become "Paweø".
    const isStrange = encoding === 'windows-1257' && /ø/i.test(text)
    return { encoding, score: isStrange ? -1 : readsWell(text) + likelihood }
  })
  const best = readings.reduce((one, other) => (other.score > one.score ? other : one))
  return best.score < 0 ? undefined : decode(bytes, best.encoding)
}

/** The first lines with other letters than those of ASCII. */
export function tellingLines(bytes: Buffer): Buffer {
  // One search for whole lines would begin anew at each letter of a long one without any, such as a photo's.
  const lines = bytes
    .toString('latin1')
    .split(/[\r\n]+/)
    .filter((line) => /[\x80-\xff]/.test(line))
  return Buffer.from(lines.join('\n').slice(0, SAMPLE), 'latin1')
}

function decode(bytes: Buffer, encoding: string): string {
  if (encoding !== 'windows-1252') return cutTowers(new TextDecoder(encoding).decode(bytes)).normalize()
  return bytes.toString('latin1').replace(/[\u0080-\u009f]/g, (sign) => WINDOWS_SIGNS.charAt(sign.charCodeAt(0) - 0x80))
}
