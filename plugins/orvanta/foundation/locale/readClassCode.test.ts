/*
 * Checks that `readClassCode` brings differently typed forms of one code to the same Latin
 * capitals.
 */
import { expect, test } from 'vitest'
import { readClassCode } from './readClassCode.ts'

test.each([
  ['in small letters, with blanks', ' math 5'],
  ['on a Japanese keyboard', 'ｍａｔｈ５'],
  ['on a Russian keyboard', '\u043c\u0430\u0442\u043d5'],
  ['on a Greek keyboard', '\u039c\u0391\u03a4\u03975'],
  ['with an Arabic digit', 'MATH\u0665'],
])('the code MATH5 typed %s is the same', (_, typed) => {
  // Capitals come before `toLatin`: the Russian letters become "МАТН5", and each of these has a
  // Latin double.
  expect(readClassCode(typed)).toBe('MATH5')
})
