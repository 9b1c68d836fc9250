/*
 * Checks that blank rows, rows of bare signs and the fields of later rows don't sway the choice.
 */
import { expect, test } from 'vitest'
import { delimiterOf } from './delimiterOf.ts'

test.each([
  ['Email,Name\nann@school.example,"Lee; Ann"', ','],
  ['\r\n;;\r\nEmail;Name\r\nann@school.example;Lee, Ann, Dr.', ';'],
  ['Email\tName\tScore\r\nann@school.example\tLee, Ann; Dr.\t2,3', '\t'],
])('the first row of %j tells what parts the fields', (text, sign) => {
  expect(delimiterOf(text)).toBe(sign)
})
