/*
 * Tests how gaps follow an edited sentence and how the layout places its words and slots. The
 * first table replays versions of a text through followGaps, each step starting from the gaps that
 * the one before returned. The other two run layOutSentence with a computed text width, so their
 * results don't hang on a real font.
 */
import { expect, test } from 'vitest'
import { followGaps, gapsAt, wordsOf } from './gaps.ts'
import { layOutSentence } from './layOutSentence.ts'

// A case gives the versions, the gap's position in the first, and the gaps expected after the
// last. In the first case the gap's word grows to "bsea" and "bigsea", and is "sea" again, at
// position 2, once the blank is typed.
test.each([
  ['a word is typed in front', ['a sea', 'a bsea', 'a bigsea', 'a big sea'], 1, ['2 sea']],
  ['a word is typed behind', ['a sea', 'a sea ', 'a sea o'], 1, ['1 sea']],
  ['the word is corrected', ['the cta sat', 'the ct sat', 'the c sat', 'the cat sat'], 1, ['1 cat']],
  ['punctuation is added', ['a sea', 'a sea.', 'a "sea.'], 1, ['1 sea']],
  ['the word is deleted', ['he sat still', 'he still'], 1, []],
  ['its twin is deleted', ['red and red', 'and red'], 2, ['1 red']],
  ['another sentence is pasted', ['one red hat', 'my hat is red!'], 1, ['3 red']],
])('a gap follows its word when %s', (_, versions, position, expected) => {
  // The first version is sliced off, so versions[index] is the text just before the edit.
  const gaps = versions
    .slice(1)
    .reduce((before, text, index) => followGaps(versions[index]!, text, before), gapsAt(versions[0]!, [position]))
  expect(gaps.map(({ position, text }) => `${position} ${text}`)).toEqual(expected)
})

const PANEL = { width: 496, height: 426 }
/**
 * A letter is 0.6 of the font size wide: "three" at size 26 measures 5 * 26 * 0.6 = 78.
 */
const layOut = (sentence: string, positions: number[]) =>
  layOutSentence(wordsOf(sentence), gapsAt(sentence, positions), PANEL, 26, (text, size) => text.length * size * 0.6)

test.each([
  ['one two, three', ['one', '_', ',', 'three']],
  ['في بيت، New York', ['New', 'York', '،', '_', 'في']],
])('"%s" stands in its own direction, with its punctuation outside the gap', (sentence, fromLeft) => {
  const { parts } = layOut(sentence, [1])
  expect(parts.sort((one, other) => one.x - other.x).map((part) => ('text' in part ? part.text : '_'))).toEqual(
    fromLeft,
  )
})

test.each([
  ['only gaps', 'abc '.repeat(50).trim(), [...Array(50).keys()]],
  ['a long run without blanks', `ช้าง ${'เป็นสัตว์บกที่มีขนาดใหญ่'.repeat(8)}`, [0]],
  ['one endless word', `a ${'w'.repeat(198)}`, [0]],
  ['an endless gap', 'w'.repeat(200), [0]],
])('a sentence of %s stays inside its panel', (_, sentence, positions) => {
  const { parts, slot, fontSize } = layOut(sentence, positions)
  // Places are centres counted from the panel's middle, so its edges lie at 496 / 2 = 248 and 426
  // / 2 = 213.
  const outside = parts.filter(
    ({ x, y, width }) => Math.abs(x) + width / 2 > 248 || Math.abs(y) + slot.height / 2 > 213,
  )
  // The size is checked as well, or a layout that fits only by shrinking its text too far would
  // pass.
  expect([outside, fontSize >= 14]).toEqual([[], true])
})
