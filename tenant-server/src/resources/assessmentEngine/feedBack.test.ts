/*
 * Holds `toFeedBack` and `standingOf` to what a student may learn of a graded answer: written
 * comments, the status and the verdicts on rows. The answers go through the real `grade`, so the
 * expectations also rest on the keys of the sample questions.
 */
import { expect, test } from 'vitest'
import { fromDeliveryForm } from '#assessment/model/deliveryForm.ts'
import type { Question } from '#assessment/model/Question.ts'
import { choosing } from '#question-types/rules/Answer.ts'
import { grade } from '#question-types/rules/grade.ts'
import { mapOptions } from '#question-types/rules/options.ts'
import { mapRows } from '#question-types/rules/rows.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { standingOf, toFeedBack } from './feedBack.ts'

/**
 * Both fields have the same text, so it is found whatever the verdict on a row.
 */
const ROWS = mapRows(SAMPLES.matrix, (row) => ({
  ...row,
  correctFeedback: 'Look again',
  incorrectFeedback: 'Look again',
}))
const CHOICE = mapOptions({ ...SAMPLES.choice, incorrectFeedback: 'Look again' }, () => ({ feedback: 'Look again' }))

test.each([
  ['a choice', CHOICE, choosing('', 'choice/Shark')],
  ['a matrix', ROWS, { answers: [choosing('Fern', 'Fern/Plant')] }],
])('what is written about the answers to %s is told unless it is switched off', (_, question, answer) => {
  const attempt = { seq: 1, id: 'a', studentToken: 's', questionId: question.id, responseTime: 0, handScore: null }
  // Searching the whole JSON finds the text in whichever field it lands. An undefined
  // `showFeedback` counts as on, since only `false` switches comments off.
  const told = [undefined, true, false].map((showFeedback) =>
    JSON.stringify(
      toFeedBack({ ...question, showFeedback }, fromDeliveryForm({ showAnswerFeedback: true }), [
        { ...attempt, isLate: false, lastUpdatedOn: 0, answer, grade: grade(question, answer) },
      ]),
    ).includes('Look again'),
  )
  expect(told).toEqual([true, true, false])
})

// A null leaves the verdict to `grade`. For the essay, 1 is neither 0 nor the maximum, so
// `judgePoints` says partially correct.
test.each<[string, Question, number | null, string]>([
  ['a wrong answer', SAMPLES.short, null, 'INCORRECT'],
  ['a wrong answer that got all points', SAMPLES.short, 2, 'CORRECT'],
  ['an essay with half of the points', SAMPLES.essay, 1, 'PARTIALLY_CORRECT'],
  ['an essay without any', SAMPLES.essay, 0, 'INCORRECT'],
])('%s is told by the teacher’s points', (_, question, handScore, status) => {
  const [settings, answer] = [fromDeliveryForm({ showAnswerFeedback: true }), { answer: 'Oslo' }]
  // With `isLate` true, the case without points by hand would give ANSWERED instead of the grade's
  // status.
  const attempts = [{ grade: grade(question, answer), isLate: false, handScore }]
  expect(standingOf(settings, attempts).status).toBe(status)
})

test('no row of an answer that got all points is told to be wrong', () => {
  const [question, answer] = [SAMPLES.matrix, { answers: [choosing('Fern', 'Fern/Animal')] }]
  const attempt = { seq: 1, id: 'a', studentToken: 's', questionId: question.id, responseTime: 0, isLate: false }
  const judged = { ...attempt, lastUpdatedOn: 0, answer, grade: grade(question, answer) }
  // Only the points by hand differ between the two calls, so they alone change what the rows tell.
  const tellRows = (handScore: number | null) =>
    toFeedBack(question, fromDeliveryForm({ showAnswerFeedback: true }), [
      { ...judged, handScore },
    ]).answerFeedBacks?.map(({ activityResponseStatus }) => activityResponseStatus)
  // This shows that a row is wrong by its own grade; without it, the next expectation could hold
  // for an answer with no wrong row.
  expect(tellRows(null)).toContain('INCORRECT')
  expect(tellRows(judged.grade.maximum)).not.toContain('INCORRECT')
})
