import { expect, test } from 'vitest'
import { isEndlessQuestion } from './isEndlessQuestion.ts'
import { SAMPLES } from './sampleQuestions.ts'

test.each([
  ['fifty states with their capitals', 50, 50, false],
  ['hundreds of rows and responses', 400, 400, true],
  ['a row of a thousand responses', 1, 1000, true],
])('a match list of %s', (_, rows, responses, isEndless) => {
  const activityOptions = Array.from({ length: responses }, (_, at) => ({ id: `${at}`, optionText: `${at}` }))
  const activities = Array.from({ length: rows }, (_, at) => ({ id: `${at}`, activityOptions }))
  expect(isEndlessQuestion({ ...SAMPLES.match, activities })).toBe(isEndless)
})
