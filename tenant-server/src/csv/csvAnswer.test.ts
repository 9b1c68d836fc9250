/*
 * Compares whole lines, with the mark in front and the Windows line end, as spreadsheets depend on
 * both.
 */
import { expect, test } from 'vitest'
import { toCsv } from './csvAnswer.ts'

test.each([
  [['Zoë', -2.5, '-3', null, 0], 'Zoë,-2.5,-3,,0'],
  [['=1+1', '+A1', '-1+A1', '@SUM(A1)', ' =A1'], "'=1+1,'+A1,'-1+A1,'@SUM(A1),' =A1"],
  [['a,"b"', 'a;=A1', 'a\n=A1'], `"a,""b""","a;'=A1","a\n'=A1"`],
  [['a;-1+x|y!A1', 'Good, -1 (spelling)'], `"a;'-1+x|y!A1","Good, -1 (spelling)"`],
])('writes %j', (row, line) => {
  expect(toCsv([row]).toString()).toBe(`\ufeff${line}\r\n`)
})

test.each([
  ['de', '"a, b";2,5;-0,25;3'],
  ['de-CH', '"a, b";2.5;-0.25;3'],
])('writes for spreadsheets in %s', (language, line) => {
  // In German, 2,5 needs no quotes although it has a comma: only digits follow it. The comma in
  // the text does.
  expect(toCsv([['a, b', 2.5, -0.25, 3]], language).toString()).toBe(`\ufeff${line}\r\n`)
})
