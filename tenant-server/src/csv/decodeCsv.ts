import { isUtf8 } from 'node:buffer'

export interface CsvFile {
  bytes: Buffer
  /** Of the page that has sent it. */
  language?: string
}

/** Where Windows-1252 differs from Latin-1, from 0x80 on. Some versions of Node.js take the one for the other. */
const WINDOWS_SIGNS = '€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008dŽ\u008f\u0090‘’“”•–—˜™š›œ\u009džŸ'

/** As what a spreadsheet saves a plain CSV file where Windows speaks one of these languages. */
const ENCODINGS = Object.entries({
  'windows-1250': ['cs', 'hu', 'pl'],
  'windows-1251': ['kk', 'ru'],
  'windows-1253': ['el'],
  'windows-1254': ['tr'],
  'windows-1256': ['ar'],
  'windows-1257': ['lt', 'lv'],
  'windows-1258': ['vi'],
  'windows-874': ['th'],
  shift_jis: ['ja'],
  big5: ['zh-tw', 'zh-hk', 'zh-hant'],
  gb18030: ['zh'],
})

/** Letters of old Macintosh files, which no word has there in Windows-1252: M\u009fller. */
const MACINTOSH = /[a-z][\x80-\x84\x86-\x89\x8b\x8d\x8f\x90\x98\x99\x9b\x9d\x9f][a-z]/i

/** The text of a CSV file, which few programs save as UTF-8; nothing for what is no text. */
export function decodeCsv({ bytes, language = '' }: CsvFile): string | undefined {
  if (bytes.includes(0)) return undefined
  if (isUtf8(bytes)) return bytes.toString('utf8').replace(/^\ufeff/, '')
  const text = bytes.toString('latin1')
  const [own] = ENCODINGS.find(([, codes]) => codes.some((code) => language.toLowerCase().startsWith(code))) ?? []
  const encoding = own ?? (MACINTOSH.test(text) && 'macintosh')
  if (encoding) return new TextDecoder(encoding).decode(bytes).normalize()
  return text.replace(/[\u0080-\u009f]/g, (sign) => WINDOWS_SIGNS.charAt(sign.charCodeAt(0) - 0x80))
}
