import { expect, test } from 'vitest'
import { joinChoices, joinParagraphs } from './joinChanges.ts'

test.each([
  ['nobody else has written', 'a', 'ab', 'a', 'ab'],
  ['each has added one', 'a', 'ab', 'ca', 'cab'],
  ['each has changed another', 'ab', 'xb', 'ay', 'xy'],
  ['both have changed the same', 'a', 'x', 'y', 'yx'],
  ['one only goes on from the other', '', 'xa', 'x', 'xa'],
  ['one has deleted what the other kept', 'ab', 'b', 'abc', 'bc'],
  ['both have written the same', 'a', 'ab', 'ab', 'ab'],
])('of the paragraphs of two windows, %s', (_, loaded, sent, stored, joined) => {
  const toHtml = (letters: string) => Array.from(letters, (letter) => `<p>${letter}</p>`).join('')
  expect(joinParagraphs({ loaded: toHtml(loaded), sent: toHtml(sent), stored: toHtml(stored) })).toBe(toHtml(joined))
})

test('what one window adds to a choice and another takes away both count', () => {
  const [loaded, sent, stored] = ['abc', 'bcd', 'abe'].map((letters) => [...letters]) as [string[], string[], string[]]
  expect(joinChoices({ loaded, sent, stored })).toEqual(['b', 'e', 'd'])
})
