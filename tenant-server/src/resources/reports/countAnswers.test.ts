/*
 * Checks that counting stays quick when a question has 1500 options of some 4500 characters each.
 */
import { expect, test } from 'vitest'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import type { QuestionResult } from '../../../contract/assessmentEngine.ts'
import { countAnswers } from './countAnswers.ts'

test('a hall’s answers to a question with thousands of long choices hold nobody up', { timeout: 20_000 }, () => {
  const activityOptions = Array.from({ length: 1500 }, (_, at) => ({
    id: `${at}`,
    optionText: 'word '.repeat(900) + at,
  }))
  // Each of the 600 takers picks a different option, so no two answers share a row and 600 rows
  // must come out.
  const given = activityOptions.slice(0, 600).map(({ id }) => {
    return { optionAnswers: [{ activityOptionId: id }] } as Partial<QuestionResult> as QuestionResult
  })
  expect(countAnswers({ ...SAMPLES.sort, activityOptions }, given, () => false)).toHaveLength(600)
})
