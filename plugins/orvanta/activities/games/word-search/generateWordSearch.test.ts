/*
 * Generates grids from many seeds and reads them back: the first test joins all rows and columns
 * into one text to count the words in it, the second compares only the first two cells of each
 * place.
 */
import { expect, test } from 'vitest'
import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { generateWordSearch } from './generateWordSearch.ts'

test.each([
  ['short words', 'CAT ACT AN TO COT'],
  ['words of which any two letters spell one', 'AA AB BB'],
  ['the most and longest words', [...'BCDFGHJKLMNP'].map((letter) => `${letter}AEIOUSTRAEI`).join(' ')],
])('over many seeds, each of %s occurs once, among their own letters', (_, list) => {
  const words = list.split(' ')
  for (let seed = 0; seed < 30; seed++) {
    const { size, letters, places } = generateWordSearch(
      words.map((word) => [...word]),
      seededRandom(seed),
    )
    const line = (start: number, step: number) =>
      Array.from({ length: size }, (_, at) => letters[start + at * step] || ' ').join('')
    const lines = Array.from({ length: size }, (_, at) => `${line(at * size, 1)} ${line(at, size)}`).join(' ')
    // The lookahead consumes nothing, so overlapping finds count too: AA would be found twice in
    // AAA.
    expect(words.map((word) => lines.match(new RegExp(`(?=${word})`, 'g'))?.length)).toEqual(words.map(() => 1))
    expect(places.map((cells) => cells.map((cell) => letters[cell]).join(''))).toEqual(words)
    expect(new Set(places.flat()).size).toBe(words.join('').length)
    expect(letters.filter((letter) => !list.includes(letter))).toEqual([])
    // The 144 letters of the longest list start at a side of 14, as 144 * 1.3 is 187.2, so the
    // grid may grow twice at most.
    expect(size).toBeLessThan(17)
  }
})

test('a word in a right-to-left script runs from the right, or down', () => {
  const steps = Array.from({ length: 20 }, (_, seed) => {
    const { size, places } = generateWordSearch([[...'قمر'], [...'شمس']], seededRandom(seed))
    return places.map(([first = 0, second = 0]) => (second - first === size ? 'down' : second - first))
  })
  expect(new Set(steps.flat())).toEqual(new Set([-1, 'down']))
})
