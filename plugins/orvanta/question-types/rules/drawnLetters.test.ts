/*
 * Checks how many option texts count as drawn, by comparing a question with itself once the
 * options of its rows are gone.
 */
import { expect, test } from 'vitest'
import { drawnLetters } from './drawnLetters.ts'
import { SAMPLES } from './sampleQuestions.ts'

test.each([
  ['each cell of a matrix', SAMPLES.matrix, 6],
  ['the answers of each blank', SAMPLES.dropdownBlanks, 6],
  ['the responses of a match list once', SAMPLES.match, 3],
])('of a question, a page draws %s', (_, question, answers) => {
  const unanswered = { ...question, activities: question.activities!.map((row) => ({ ...row, activityOptions: [] })) }
  // Each option adds 300 plus its own letters, so rounding down leaves the count while all their
  // letters stay below 300.
  const drawn = (drawnLetters(question) - drawnLetters(unanswered)) / 300
  expect(Math.floor(drawn)).toBe(answers)
})
