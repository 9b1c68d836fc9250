/*
 * Checks isEndlessQuestion on both sides of its limits, with match lists and texts of blanks blown
 * up from sample questions.
 */
import { expect, test } from 'vitest'
import { writeBlank } from './blanks.ts'
import { isEndlessQuestion } from './isEndlessQuestion.ts'
import { SAMPLES } from './sampleQuestions.ts'

test.each([
  ['fifty states with their capitals', 50, 50, false],
  ['hundreds of rows and responses', 400, 400, true],
  ['a row of a thousand responses', 1, 1000, true],
])('a match list of %s', (_, rows, responses, isEndless) => {
  // One row of 1000 is far below the 10,000 options of a list, but above its 500 responses.
  const activityOptions = Array.from({ length: responses }, (_, at) => ({ id: `${at}`, optionText: `${at}` }))
  const activities = Array.from({ length: rows }, (_, at) => ({ id: `${at}`, activityOptions }))
  expect(isEndlessQuestion({ ...SAMPLES.match, activities })).toBe(isEndless)
})

test.each([
  ['each with its own choices', (at: number) => at, false],
  ['which all show those of the first', () => 0, true],
])('a text of hundreds of blanks, %s', (_, slotOf, isEndless) => {
  // 400 blanks stay within the 500 parts, so repeats decide: 400 - 400 = 0 or 400 - 1 = 399, where
  // 20 may pass.
  const activities = Array.from({ length: 400 }, (_, at) => ({ id: `${at}` }))
  const instructions = activities.map((_, at) => writeBlank('cat', slotOf(at))).join(' ')
  expect(isEndlessQuestion({ ...SAMPLES.dropdownBlanks, activities, instructions })).toBe(isEndless)
})
