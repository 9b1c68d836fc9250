/*
 * Checks the crossword layout by drawing boards as rows of text. Fixed cases pin down single
 * passes of generatePuzzle, while seeded runs of generateCrossword test rules that hold for
 * whichever board is chosen. The seeds make each run repeatable.
 */
import { expect, test } from 'vitest'
import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { generateCrossword } from './generateCrossword.ts'
import { generatePuzzle, type Puzzle } from './generatePuzzle.ts'

/** Its rows, with a dot for a free cell and a question mark where two words disagree. */
function draw({ words, rowCount, columnCount }: Puzzle): string[] {
  const grid = Array.from({ length: rowCount }, () => Array.from({ length: columnCount }, () => '.'))
  for (const { word, letters } of words) {
    letters.forEach(({ row, column }, index) => {
      // A T laid on a T stays, but an E laid on a T becomes a question mark, which then fails the
      // comparison.
      grid[row]![column] = ['.', word[index]].includes(grid[row]![column]) ? word[index]! : '?'
    })
  }
  return grid.map((row) => row.join(''))
}

const lettersOf = (list: string) => list.split(' ').map((word) => [...word])

/**
 * Each link reads: the other word's id, the position in this word, the position in the other. For
 * CAT, [1, 2, 0] joins its T to the first letter of TEA.
 */
const wordData = (wordId: number, word: string, ...links: [number, number, number][]) => ({
  wordId,
  word: [...word],
  linkedWords: links.map(([wordId, ourLetterPosition, linkLetterPosition]) => ({
    wordId,
    ourLetterPosition,
    linkLetterPosition,
  })),
})

const THREE = [
  wordData(0, 'CAT', [1, 2, 0], [2, 1, 0]),
  wordData(1, 'TEA', [0, 0, 2], [2, 2, 0], [2, 1, 2]),
  wordData(2, 'ACE', [0, 0, 1], [1, 0, 2], [1, 2, 1]),
]

// The direction is that of the first word. In the last case NO is missing from the board: its only
// link is to AN, and its O would stand right under the T of AT.
test.each([
  ['down', THREE, ['.C..', '.A..', '.TEA', '...C', '...E']],
  ['across', THREE, ['.....', 'CAT..', '..E..', '..ACE']],
  ['down', [wordData(0, 'AT', [1, 0, 2]), wordData(1, 'PLANE')], ['PLANE', '..T..']],
  ['across', [wordData(0, 'AT'), wordData(1, 'NO', [2, 0, 1]), wordData(2, 'AN', [0, 0, 0])], ['..', 'AT', 'N.']],
] as const)('one try %s lays the words in a single pass', (direction, words, rows) => {
  expect(draw(generatePuzzle([...words], direction))).toEqual(rows)
})

test.each([
  'CAT DOG COW PIG FOX',
  'RAIN CLOUD VAPOR RIVER OCEAN SUN SNOW ICE',
  'AB BA ABA BAB AAB ABB ABAB BABA AABB BBAA ABBA BAAB',
  'EVAPORATION CONDENSATION PRECIPITATION GLACIER STREAM LAKE PUDDLE MIST FOG HAIL SLEET DEW FROST STORM DROUGHT FLOOD WELL SPRING DELTA TIDE',
])('over many seeds, the runs of letters are the words of %s', (list) => {
  for (let seed = 0; seed < 20; seed++) {
    const rows = draw(generateCrossword(lettersOf(list), seededRandom(seed), 1.4))
    const columns = [...rows[0]!].map((_, column) => rows.map((row) => row[column]).join(''))
    // Single letters are skipped, as they belong to a word running the other way. Words that
    // merely touch would add runs that aren't in the list, and a word left out would be missing
    // from them.
    const runs = [...rows, ...columns].flatMap((line) => line.match(/[^.]{2,}/g) ?? [])
    expect(runs.sort()).toEqual(list.split(' ').sort())
  }
})

test('words hang together as far as they can', () => {
  const { words } = generateCrossword(lettersOf('CAT DOG COW PIG FOX'), seededRandom(1), 1.4)
  // Each of the five words shares a letter with another, yet with this seed only four end up with
  // a used one.
  expect(words.filter(({ letters }) => letters.some(({ isUsed }) => isUsed))).toHaveLength(4)
})

test.each(['CAT DOG COW PIG FOX HEN ANT BEE BAT RAT OWL', 'RAIN CLOUD VAPOR RIVER OCEAN SUN SNOW ICE'])(
  'a board takes the shape of its window: %s',
  (list) => {
    // Both boards start from the same seed and so from the same tries; only the shape, twice as
    // wide as high or the reverse, makes them differ.
    const [wide, high] = [2, 0.5].map((shape) => generateCrossword(lettersOf(list), seededRandom(1), shape))
    expect(wide!.columnCount).toBeGreaterThan(wide!.rowCount)
    expect(high!.rowCount).toBeGreaterThan(high!.columnCount)
  },
)
