import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { readAnswer, readSubmission } from './readAnswer.ts'

test('accents that pile up over other lines are cut from all that is typed', () => {
  const read = (question: Question, given: object) =>
    readAnswer(question, readSubmission(JSON.stringify({ studentAssessmentToken: 'a', activityId: 'b', ...given })))
  const [answer, cut] = [90, 10].map((count) => `x${'\u0301'.repeat(count)}`)
  const activityId = 'slot1'
  expect(read(SAMPLES.short, { answer })).toEqual({ answer: { answer: cut } })
  expect(read(SAMPLES.typedBlanks, { answers: [{ activityId, answer }] })).toEqual({
    answer: { answers: [{ activityId, answer: cut }] },
  })
})
