import { readsWell } from './readsWell.ts'

/** The signs that stand in an encoding at these places: whole rows of its table. */
function signsIn(encoding: string, [firstRow, lastRow, firstPlace, lastPlace]: number[]): string {
  const bytes: number[] = []
  for (let row = firstRow!; row <= lastRow!; row++) {
    for (let place = firstPlace!; place <= lastPlace!; place++) if (place !== 0x7f) bytes.push(row, place)
  }
  return new TextDecoder(encoding).decode(Uint8Array.from(bytes))
}

/** What most texts in other than Latin letters are made of. Where two fit equally well, the first is right. */
const DAILY: [encoding: string, letters: () => string][] = [
  ['windows-1251', () => 'оеаинтсрвлкмдпуяыьгзбчй'],
  ['koi8-r', () => 'оеаинтсрвлкмдпуяыьгзбчй'],
  ['windows-1253', () => 'αοιετσνηυρπκμλςάίόέήδγ'],
  ['windows-1255', () => 'יוהלאתרבשמנעדםקח'],
  ['windows-1256', () => 'اليمونرتبةعدسفهكقح'],
  ['windows-874', () => 'านรอกเงมยลวดทสตห่้ัิีะแขบ'],
  ['shift_jis', () => signsIn('shift_jis', [0x82, 0x83, 0x40, 0xfc]) + signsIn('shift_jis', [0x88, 0x98, 0x40, 0xfc])],
  ['euc-kr', () => signsIn('euc-kr', [0xb0, 0xc8, 0xa1, 0xfe])],
  ['gb18030', () => signsIn('gb18030', [0xb0, 0xd7, 0xa1, 0xfe])],
  ['euc-jp', () => signsIn('euc-jp', [0xa4, 0xa5, 0xa1, 0xfe]) + signsIn('euc-jp', [0xb0, 0xcf, 0xa1, 0xfe])],
  ['big5', () => signsIn('big5', [0xa4, 0xc6, 0x40, 0x7e]) + signsIn('big5', [0xa4, 0xc6, 0xa1, 0xfe])],
]
const LEAST_SHARE = 0.5

/** The encoding of a text in other than Latin letters, by how many of them are daily ones. A few words may mislead it. */
export function guessScript(bytes: Uint8Array): string | undefined {
  const shares = DAILY.map(([encoding, letters]) => {
    const text = new TextDecoder(encoding).decode(bytes)
    const daily = new Set(letters())
    const found = text.match(/[^\P{L}a-z]|\p{M}|\ufffd/giu) ?? []
    const share = found.filter((letter) => daily.has(letter)).length / Math.max(1, found.length)
    return { encoding, share: readsWell(text) < 0 ? 0 : share }
  })
  const best = shares.reduce((one, other) => (other.share > one.share ? other : one))
  return best.share < LEAST_SHARE ? undefined : best.encoding
}
