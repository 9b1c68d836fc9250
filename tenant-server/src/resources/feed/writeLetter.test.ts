/*
 * Feeds `writeLetter` a rich text with a table, nested lists, a superscript and a crossed-out
 * word, and compares the lines of its plain words.
 */
import { expect, test } from 'vitest'
import { writeLetter } from './writeLetter.ts'

test('the plain words of a letter keep what its tables, lists and crossed-out words say', () => {
  const rows = ['Ben 17:00', 'Dana 17:20'].map((row) => `<tr><td>${row.replace(' ', '</td><td>')}</td></tr>`)
  const list = '<ol><li><p>hat</p></li><li><p>lunch</p><ul><li><p>no nuts</p></li></ul></li></ol>'
  const { text } = writeLetter(
    `<p>On <del>Thursday</del> Friday</p><table><tbody>${rows.join('')}</tbody></table><p>Bring 5 m<sup>2</sup> and:</p>${list}`,
  )
  // Padding of columns and indents don't count here, only the words, their order and their lines.
  const lines = text.split('\n').map((line) => line.trim().replace(/\s+/g, ' '))
  expect(lines.filter(Boolean)).toEqual([
    ...['On Friday', 'Ben 17:00', 'Dana 17:20', 'Bring 5 m² and:'],
    ...['1. hat', '2. lunch', '* no nuts'],
  ])
})
