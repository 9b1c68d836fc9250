import { isUtf8 } from 'node:buffer'

export interface CsvFile {
  bytes: Buffer
  /** Of the page that has sent it. */
  language?: string
}

/** Where Windows-1252 differs from Latin-1, from 0x80 on. Some versions of Node.js take the one for the other. */
const WINDOWS_SIGNS = '€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008dŽ\u008f\u0090‘’“”•–—˜™š›œ\u009džŸ'

/** As what a spreadsheet saves a plain CSV file where Windows speaks one of these languages. */
const LATIN = {
  'windows-1250': ['bs', 'cs', 'hr', 'hu', 'pl', 'ro', 'sk', 'sl'],
  'windows-1254': ['tr'],
  'windows-1257': ['et', 'lt', 'lv'],
  'windows-1258': ['vi'],
}
const OTHERS = {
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

/** Letters of Macintosh files, which stand at these places of a word in no Windows-1252: M\u009fller, Jos\u008e, Bj\u009arn. */
const MACINTOSH = new RegExp(
  [
    /[A-Za-z][\x80-\x84\x86-\x89\x8b\x95\x99\x9b\x9f\xbe\xbf][A-Za-z]/,
    /[A-Za-z](?:[\x81\x88\x8d\x8f\x90\x98\x9d]|[\x8a\x8c\x8e][a-z])/,
    /[a-z][\x8a\x8c\x8e\xa7]/,
    // Unlike ö, the š of Windows stands beside a vowel, Bošnjak, or in the ending of Krško.
    /(?!r\x9ak[aio](?![a-z\x80-\xff]))[B-DF-HJ-NP-TV-XZb-df-hj-np-tv-xz]\x9a(?![aeiou])/,
    /(?:^|[^A-Za-z\x80-\xff])[\x80\x83][a-z]/,
    // Zo\u0091 and No\u0091l, unless this sign closes a quotation.
    /^[^\x82]*[ao]\x91(?=[;,\r]|l(?!l))/,
  ]
    .map(({ source }) => source)
    .join('|'),
)

/** On a Macintosh these would be signs or capitals. */
const WINDOWS = /[a-z][\xdf\xe4\xe7-\xeb\xf6\xfc]|[A-Z][\xe4\xe7-\xeb\xf6\xfc][a-z]/

/** The same for Windows-1250: Stanis\u00b3aw. */
const POLISH = /[a-z]{2}[\xb3\xb9][a-z]{2}/i

const OTHER_WORD = /[\xc0-\xff][\xa1-\xff]{3}/
const FAULTY_UTF8 = /\xc3[\x80-\xbf]/

/** Signs that stand in no word. */
const MISREAD = /[\u0080-\u009f\ufffd]|\p{L}[€‚„†‡ˆ‰‹›˜™]\p{L}|[€†‡‰]\p{Ll}|\p{L}¸/u

/**
 * The text of a CSV file, which few programs save as UTF-8. Nothing for what is no text, or can't be read for sure: names
 * would be stored with wrong letters.
 */
export function decodeCsv({ bytes, language = '' }: CsvFile): string | undefined {
  if (bytes.includes(0)) return undefined
  if (isUtf8(bytes)) return bytes.toString('utf8').replace(/^\ufeff/, '')
  const text = bytes.toString('latin1')
  const isOther = isOtherScript(text)
  const other = isOther && encodingOf(language, OTHERS)
  if (!other && (FAULTY_UTF8.test(text) || (isOther && OTHER_WORD.test(text)))) return undefined
  const encoding = other || encodingOf(language, LATIN) || guessLatin(text)
  const decoded = encoding ? new TextDecoder(encoding).decode(bytes).normalize() : decodeWestern(text)
  return MISREAD.test(decoded) ? undefined : decoded
}

function encodingOf(language: string, encodings: Record<string, string[]>): string | undefined {
  const speaks = (code: string) => language.toLowerCase().startsWith(code)
  return Object.keys(encodings).find((name) => encodings[name]?.some(speaks))
}

/** A Russian's browser may send a German file, where such letters stand in Latin words. */
function isOtherScript(text: string): boolean {
  const inLatinWords = text.match(/[a-z]{2}[\x80-\xff]+|[\x80-\xff]+[a-z]{2}/gi) ?? []
  return inLatinWords.length * 2 < (text.match(/[\x80-\xff]+/g) ?? []).length
}

function guessLatin(text: string): string | undefined {
  if (POLISH.test(text)) return 'windows-1250'
  return MACINTOSH.test(text) && !WINDOWS.test(text) ? 'macintosh' : undefined
}

const decodeWestern = (text: string) =>
  text.replace(/[\u0080-\u009f]/g, (sign) => WINDOWS_SIGNS.charAt(sign.charCodeAt(0) - 0x80))
