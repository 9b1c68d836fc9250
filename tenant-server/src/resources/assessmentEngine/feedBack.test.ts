import { expect, test } from 'vitest'
import { fromDeliveryForm } from '#assessment/model/deliveryForm.ts'
import { choosing } from '#question-types/rules/Answer.ts'
import { grade } from '#question-types/rules/grade.ts'
import { mapOptions } from '#question-types/rules/options.ts'
import { mapRows } from '#question-types/rules/rows.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { toFeedBack } from './feedBack.ts'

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
  const told = [undefined, true, false].map((showFeedback) =>
    JSON.stringify(
      toFeedBack({ ...question, showFeedback }, fromDeliveryForm({ showAnswerFeedback: true }), [
        { ...attempt, isLate: false, lastUpdatedOn: 0, answer, grade: grade(question, answer) },
      ]),
    ).includes('Look again'),
  )
  expect(told).toEqual([true, true, false])
})
