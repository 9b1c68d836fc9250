import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { readAnswer, readSubmission } from './readAnswer.ts'

const read = (question: Question, given: object) =>
  readAnswer(question, readSubmission(JSON.stringify({ studentAssessmentToken: 'a', activityId: 'b', ...given })))

test('accents that pile up over other lines are cut from all that is typed', () => {
  const [answer, cut] = [90, 10].map((count) => `x${'\u0301'.repeat(count)}`)
  const activityId = 'slot1'
  expect(read(SAMPLES.short, { answer })).toEqual({ answer: { answer: cut } })
  expect(read(SAMPLES.typedBlanks, { answers: [{ activityId, answer }] })).toEqual({
    answer: { answers: [{ activityId, answer: cut }] },
  })
})

test.each([
  ['1.414', '1414', '1.414', '1.414'],
  ['1414', '1.414', '1,414', '1414'],
  ['2', '1414', '1.414', '1414'],
  ['2', '1414', '2.000', '1414'],
  ['1.5', '1500', '1.500', '1500'],
  ['1500', '1.500', '1.500', '1500'],
  ['-1.414', '-1414', '\u22121.414', '-1.414'],
])('where %s is right, the number %s that was typed as %s is %s', (optionText, answer, typed, meant) => {
  const question = { ...SAMPLES.number, activityOptions: [{ id: 'a', optionText, correct: true }] }
  expect(read(question, { answer, typed })).toEqual({ answer: { answer: meant } })
})
