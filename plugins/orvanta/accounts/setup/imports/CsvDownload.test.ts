/*
 * Decodes the link's base64 part back to text, which shows that ë survives and an empty row stays
 * an unquoted blank line.
 */
import { expect, test } from 'vitest'
import { CsvDownload } from './CsvDownload.ts'

test.each([
  [false, 'Zoë,Lind\n\nBen'],
  [true, '"Zoë","Lind"\n\n"Ben"'],
])('writes its rows, with quotes: %s', (addQuotes, text) => {
  const address = new CsvDownload([['Zoë', 'Lind'], [], ['Ben']], 'a.csv', undefined, addQuotes).getDownloadLink()
  expect(Buffer.from(address.split(',')[1] ?? '', 'base64').toString()).toBe(text)
})
