/*
 * Sends descriptions through readProperties and compares what comes back.
 */
import { expect, test } from 'vitest'
import { readProperties } from './properties.ts'

test('a typed description stays as it is, and one of many tags is rich text', () => {
  const read = (description: string) => readProperties({ description }).description
  // Each runs to over 5,000 characters, with at most two pieces that look like tags.
  const typed = [`Use <b> & <form>. ${'How? '.repeat(1000)}`, `If a<b and c>d. ${'Why? '.repeat(1000)}`]
  expect(typed.map(read)).toEqual(typed)
  const water = `<p>${'<i>Water.</i> '.repeat(200)}</p>`
  expect(read(`${water}<script>run()</script>`)).toBe(water)
})
