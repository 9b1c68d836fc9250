/*
 * Runs `evaluateResponse` through a table of graded and ungraded questions. Each row holds a name,
 * the question, the settings, the fields expected and, if needed, a mode.
 */
import { expect, test } from 'vitest'
import type { DeliverySettings, Verdict } from '#tenant-server/contract/assessmentEngine.ts'
import { SAMPLES } from '../rules/sampleQuestions.ts'
import { type Evaluation, evaluateResponse } from './evaluateResponse.ts'

/**
 * Feedback is on for right and wrong answers alike; `RETRYING` adds resubmitting and skipping.
 */
const TOLD = { showFeedback: true, showIncorrectFeedback: true }
const RETRYING = { ...TOLD, allowResubmitResponse: true, allowSkipQuestion: true }

/**
 * By default this is a last attempt: no retries remain and the key isn't released.
 */
const graded = (activityResponseStatus: Verdict, numberOfRetriesRemaining = 0, showCorrectAnswer = false) => ({
  ...SAMPLES.choice,
  feedBack: { attemptId: 'last', activityResponseStatus, numberOfRetriesRemaining, showCorrectAnswer },
})

// In the essay row the sample is spread last, so its type replaces that of the choice question. It
// moves on although 2 retries remain, because no look at a verdict is needed.
test.each<[string, Parameters<typeof evaluateResponse>[0], Partial<DeliverySettings>, Partial<Evaluation>, string?]>([
  ['without feedback it moves on', graded('ANSWERED', 2), { allowResubmitResponse: true }, { movesOn: true }],
  ['but not past a key', graded('INCORRECT', 0, true), {}, { movesOn: false, showsKey: true, verdict: undefined }],
  ['and not in a preview', graded('ANSWERED'), {}, { movesOn: false }, 'mode-preview'],
  ['praise stays', graded('CORRECT'), RETRYING, { movesOn: false, verdict: 'CORRECT', showRetryCount: false }],
  ['a retry is offered', graded('INCORRECT', 1), RETRYING, { showSubmit: true, showNext: true, showSkip: false }],
  ['the last one is used', graded('INCORRECT', 0, true), RETRYING, { showSubmit: false, showsKey: true }],
  ['an essay moves on', { ...graded('ANSWERED', 2), ...SAMPLES.essay }, RETRYING, { movesOn: true }],
  ['an open question can be skipped', SAMPLES.choice, RETRYING, { showSkip: true, showNext: false }],
  ['an unknown type always can', { activityType: { id: 'other' } }, {}, { showSkip: true, showSubmit: false }],
])('%s', (_, question, settings, expected, mode) => {
  // Compares only the fields named in the row, so the others may have any value.
  expect(evaluateResponse(question, settings, mode)).toMatchObject(expected)
})
