/*
 * Checks what `readAnswer` makes of typed text, with each case sent as a JSON body through
 * `readSubmission`, so that the rules for fields apply too.
 */
import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { readAnswer, readSubmission } from './readAnswer.ts'

const read = (question: Question, given: object) =>
  readAnswer(question, readSubmission(JSON.stringify({ studentAssessmentToken: 'a', activityId: 'b', ...given })))

test('accents that pile up over other lines are cut from all that is typed', () => {
  const [answer, cut] = [90, 10].map((count) => `x${'\u0301'.repeat(count)}`)
  const activityId = 'slot1'
  // A single text is cut in `readAnswer` itself, the text of a part already by the field rules of
  // `readSubmission`.
  expect(read(SAMPLES.short, { answer })).toEqual({ answer: { answer: cut } })
  expect(read(SAMPLES.typedBlanks, { answers: [{ activityId, answer }] })).toEqual({
    answer: { answers: [{ activityId, answer: cut }] },
  })
})

test('a number stays the one that the page has read, also where the other reading would be right', () => {
  // With its dot read as a thousands mark, 2.345 would match this key.
  const question = { ...SAMPLES.number, activityOptions: [{ id: 'a', optionText: '2345', correct: true }] }
  expect(read(question, { answer: '2.345', typed: '2.345' })).toEqual({ answer: { answer: '2.345' } })
})
