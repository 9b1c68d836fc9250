/*
 * Checks safeName with paths, forbidden characters, device names and length: beside ".pdf" 236
 * bytes remain, room for 78 letters of three bytes.
 */
import { expect, test } from 'vitest'
import { safeName } from './safeName.ts'

test.each([
  ['C:\\school\\plan.pdf', 'plan.pdf'],
  ['../../plan.pdf', 'plan.pdf'],
  ['..', 'download'],
  ['Lesson 3: What is 2*2?.ovl', 'Lesson 3- What is 2-2-.ovl'],
  ['aux.pdf', '-aux.pdf'],
  [`${'漢'.repeat(255)}.pdf`, `${'漢'.repeat(78)}.pdf`],
])('a download that a server calls "%s" is kept as "%s"', (suggested, name) => {
  expect(safeName(suggested)).toBe(name)
})
