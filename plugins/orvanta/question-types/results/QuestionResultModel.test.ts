/*
 * Checks how a stored response is turned into the words and numbers that a teacher reads. Each row
 * of the table gives a sample question, a response to it and the text expected; the last test
 * looks at the figures of a retried response.
 */
import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import type { QuestionResult } from '#tenant-server/contract/assessmentEngine.ts'
import { SAMPLES } from '../rules/sampleQuestions.ts'
import { QuestionResultModel } from './QuestionResultModel.ts'

Object.assign(lang, root)

/**
 * A complete response of 90 seconds, over which each test spreads what matters to it.
 */
const RESPONSE: QuestionResult = {
  ...{ studentId: '', studentAssessmentToken: '', questionId: '', retryCount: 0, incorrectCount: 0, retries: [] },
  ...{ responseStatus: 'CORRECT', scoreStatus: 'SCORED', score: 0, responseTime: '01:30' },
}
const chose = (...ids: string[]) => ({ optionAnswers: ids.map((activityOptionId) => ({ activityOptionId })) })

// A letter tells an option's place in the question, and the sequence is the student's: Horse is
// the third option and comes first, so the text begins with C. In the row for dragged labels, Hill
// belongs to slot2 but was put on slot1, and must still be found. A part without an answer reads
// `_`, and typed markup comes out escaped.
test.each<[string, Question, Partial<QuestionResult>]>([
  ['C, A, B, D', SAMPLES.sort, chose('sort/Horse', 'sort/Ant', 'sort/Cat', 'sort/Whale')],
  ['Somewhat', SAMPLES.scale, chose('scale/Somewhat')],
  ["Don't Know", SAMPLES.trueFalse, chose('trueFalse/dontknow')],
  ['&lt;img src=x&gt;', SAMPLES.short, { answer: '<img src=x>' }],
  ['A = _, B = 1', SAMPLES.match, { answers: [{ questionId: 'Norway', ...chose('Norway/Oslo') }] }],
  ['1 = Hill<br/>2 = _', SAMPLES.draggedLabels, { answers: [{ questionId: 'slot1', ...chose('slot2/Hill') }] }],
  ['1 = &lt;b&gt;<br/>2 = _', SAMPLES.typedLabels, { answers: [{ questionId: 'slot1', answer: '<b>' }] }],
])('an answer reads %s', (words, question, given) => {
  expect(QuestionResultModel({ ...RESPONSE, ...given }, question).retryAnswer).toBe(words)
})

// The times add up to 45 + 90 = 135 seconds, and one retry makes two attempts. A score of 0 is a
// score and reads '0', not '_'.
test('a response that was right after a retry, and scored by hand', () => {
  const retries = [{ ...RESPONSE, responseStatus: 'INCORRECT' as const, responseTime: '00:45' }]
  const response = { ...RESPONSE, retries, retryCount: 1, incorrectCount: 1, scoreStatus: 'MANUALLY_SCORED' as const }
  expect(QuestionResultModel(response, SAMPLES.choice)).toMatchObject({
    retryResponseTime: 135,
    retriesCount: 2,
    retriedQuotaCls: 'mod-retry-quota',
    itemClass: 'manually-scored correct',
    studentScore: '0',
  })
})
