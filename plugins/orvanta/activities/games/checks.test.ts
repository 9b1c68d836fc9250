/*
 * Feeds small tables to the checks by type of game and compares the messages, then pins how the
 * data of diagrams and Venn sections are read. The makers below turn short strings into the
 * builder's form, so that a case shows little but its fault. The cases go through `findProblems`,
 * the common way in, and not through the check of a single game.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { findProblems } from '../document/isValidPlayerData.ts'
import type { BuilderBlob, DatasetCell } from '../document/LearningActivity.ts'
import { toStoredDate } from '../document/storedDates.ts'
import { pointsOf } from './labelled-diagram/diagramData.ts'
import { readSections, writeSections } from './venn/vennSections.ts'

// The expected messages are parts of these strings, so they must be there before a check builds
// one.
Object.assign(lang, root)

/** Cells are parted by "|". */
const table = (...rows: string[]) => ({
  content: rows.map((row) => row.split('|').map((text): DatasetCell => ({ text }))),
})
/**
 * Each "#" becomes the number of its row, from 0, so that the rows differ: "#||x" gives "0||x",
 * "1||x" and so on.
 */
const numbered = (count: number, row: string) =>
  table(...Array.from({ length: count }, (_, at) => row.replaceAll('#', `${at}`)))
/**
 * Sections come in the order left circle, right circle, overlap. In each string the title stands
 * first and the items follow, so "a" is a title without items and "|z" an item without a title.
 */
const venn = (...sections: string[]) =>
  writeSections(
    sections.map((section) => {
      const [title = '', ...items] = section.split('|')
      return { title, cells: items.map((text) => ({ text })) }
    }),
  )
/**
 * Lies on the edge of what is allowed: a 1 passes, while the 2 among the stray dots doesn't.
 */
const dot = { left: 0.5, top: 1 }
/**
 * Dots belong to rows by position, so null holds the place of a row without one. The type is open
 * to let broken dots in.
 */
const diagram = (...points: unknown[]) => ({ labeledImage: { image: 'plant' }, labeledData: { points } })
const year = toStoredDate(1969)

test.each<[string, string, BuilderBlob, string[]]>([
  [
    'SEQUENCING',
    'with a row too many',
    { ...numbered(21, '#'), randomizeItems: false },
    ['Row 21: this game has room for 20'],
  ],
  [
    'CATEGORIZE',
    'with labels that differ by capitals and blanks',
    table('Obst||x', ' obst ||y'),
    ['at least 2 different categories'],
  ],
  ['CATEGORIZE', 'with a sixth category', numbered(6, '#||x'), ['Row 6: there is room for 5']],
  ['CATEGORIZE', 'without an item', table('a||x', 'b'), ['Row 2: fill in column 2.']],
  [
    'CATEGORIZE',
    'with a picture for a label',
    { content: [...table('a||x', 'b||y').content, [{ image: 'p' }, {}, { text: 'z' }]] },
    ['Row 3: fill in column 1.'],
  ],
  ['VENN_DIAGRAM', 'without an overlap', venn('a|x', 'b|y', 'a'), []],
  ['VENN_DIAGRAM', 'with one title twice', venn('a|x', 'A |y'), ['Right circle: Row 1: choose a title']],
  [
    'VENN_DIAGRAM',
    'with an empty circle',
    venn('a', 'b|y', '|z'),
    ['Left circle: Add', 'Overlap: Row 1: enter a title'],
  ],
  [
    'VENN_DIAGRAM',
    'with five in a section',
    venn('a|x', 'b|1||2|3|4|5'),
    ['Right circle: Row 6: a section has room for 4'],
  ],
  ['PELMANISM', 'with surplus rows', numbered(13, '#'), []],
  [
    'PELMANISM',
    'with a card in two rows',
    { ...table('a|a', 'b|a'), pelmanismMode: 'DIFFERENT' },
    ['Row 2: the same is already in row 1'],
  ],
  ['PELMANISM', 'with twins in the hidden column', table('a|x', 'b|x'), []],
  ['TIMELINE', 'without a year', table(`a|||${year}`, 'b||then'), ['Row 2: enter a year']],
  ['TIMELINE', 'without a date', { ...table('a', `b|||${year}`), timelineMode: 'DATE' }, ['Row 1: enter a real date']],
  [
    'TIMELINE',
    'without a label',
    { ...table(`a|||${year}`, 'b||then'), timelineMode: 'LABEL' },
    ['Row 1: fill in column 2.'],
  ],
  ['LABELLED_DIAGRAM', 'that is whole', { ...table('a', '', 'b'), ...diagram(dot, null, dot) }, []],
  [
    'LABELLED_DIAGRAM',
    'without picture and dots',
    table('a', 'b'),
    ['Choose a picture', 'Row 1: press', 'Row 2: press'],
  ],
  [
    'LABELLED_DIAGRAM',
    'with stray dots',
    { ...table('a', 'b'), ...diagram(dot, { left: 2, top: 0 }, dot) },
    ['Row 2: press', 'Row 3: type a label'],
  ],
  ['CROSSWORD', 'with blanks and hyphens', table('x|ice cream', 'y|T-shirt'), []],
  ['CROSSWORD', 'with other signs', table("x|it's", 'y|tea2'), ['Row 1: use only letters', 'Row 2: use only letters']],
  ['CROSSWORD', 'with a repeat', table('x|Ice cream', 'y|ICECREAM'), ['Row 2: the same is already in row 1']],
  ['CROSSWORD', 'with a word apart', table('x|cat', 'y|tea', 'z|éon'), ['Row 3: "éon" shares no letter']],
  [
    'WORD_SEARCH',
    'with wrong lengths',
    table('a', 'abcdefghijklm', 'ที่'.repeat(12)),
    ['Row 1: the word needs 2 to 12', 'Row 2: the word needs'],
  ],
  [
    'MISSING_WORDS',
    'with a gap beyond the sentence',
    { content: [[{ text: 'a b', selectedWords: [{ position: 2, text: 'c' }] }]] },
    ['Row 1: press a word'],
  ],
  [
    'CROSSWORD',
    'with Turkish letters that only look alike',
    table('x|ılık', 'y|gidin', 'z|nadir'),
    ['Row 1: "ılık" shares no letter'],
  ],
  ['WORD_JUMBLE', 'of one letter in two cases', table('x|Aa'), ['Row 1: the word needs at least two different']],
])('%s %s', (type, _, blob, messages) => {
  // Number and order of the messages must match, but of each only a part is given.
  expect(findProblems(type, blob).map(({ message }) => message)).toEqual(
    messages.map((part) => expect.stringContaining(part)),
  )
})

test('a crossword of endless words without shared letters is refused at once', { timeout: 10_000 }, () => {
  // Each word repeats a character of its own, so no two share a letter. Comparing letter by letter
  // would take 179,700 pairs of words times 40,000, some seven billion steps, which the time limit
  // is there to rule out.
  const rows = Array.from({ length: 600 }, (_, at) => `x|${String.fromCodePoint(0x4e00 + at).repeat(200)}`)
  const problems = findProblems('CROSSWORD', table(...rows))
  // Counts this kind of message alone, as such long words may be refused for other reasons too.
  expect(problems.filter(({ message }) => message.includes('shares no letter'))).toHaveLength(600)
})

test('a diagram has no more dots than a table has rows: the builder would draw a row for each', () => {
  // The zeros are no dots, yet they count towards the limit as well.
  expect(pointsOf(diagram(...Array.from({ length: 200_000 }, () => 0)))).toHaveLength(5000)
})

// A Venn diagram has three sections, so the fourth category, "d", joins the first. In the last
// case the table's content replaces that of the sections, and the items follow their labels, not
// their old positions.
test.each<[string, BuilderBlob, string[]]>([
  ['categories', table('a||1', 'b||2', 'a||3', 'c||4', 'd||5'), ['a 1 3 5', 'b 2', 'c 4']],
  ['one column', table('1', '2'), [' 1 2', '', '']],
  ['a table that was reordered elsewhere', { ...venn('a|1', 'b|2'), ...table('b||2', 'a||1') }, ['a 1', 'b 2', '']],
])('a Venn diagram keeps the items of %s', (_, blob, sections) => {
  // An untitled section starts with a blank, hence " 1 2"; one with neither title nor items gives
  // an empty text.
  const shown = readSections(blob).map(({ title, items }) => [title, ...items.map(({ cell }) => cell.text)].join(' '))
  expect(shown).toEqual(sections)
})
