/*
 * Runs texts from handsets through mapToPollResponse and compares the answers with a table. The
 * response time is judged apart from the rest, because it depends on the clock.
 */
import { expect, test } from 'vitest'
import { QUESTION_TYPES } from '../constants/QUESTION_CODES.ts'
import { HandsetPollBridge } from './HandsetPollBridge.ts'

const { TRUE_FALSE, LIKERT_SCALE, NUMBER, SORT } = QUESTION_TYPES
const options = (...texts: string[]) => texts.map((optionText, index) => ({ id: `o${index + 1}`, optionText }))
const truth = options('True', 'False')
const scale = options('Never', 'Rarely', 'Sometimes', 'Often', 'Always')
/**
 * The shown texts are German, so English answers can match only by the last word of textKey:
 * "Don't know" is stripped to "dontknow" and finds o3.
 */
const german = ['true', 'false', 'dontknow'].map((key, index) => ({
  id: `o${index + 1}`,
  optionText: ['Wahr', 'Falsch', 'Weiß nicht'][index]!,
  textKey: `core.assessment.optionText.${key}`,
}))
const chosen = (activityOptionId: string) => ({ optionAnswers: [{ activityOptionId }] })

// On a scale the number counts from 1, so "3" takes index 2, which is o3. "0" and "6" fall outside
// the five options, and "3a" isn't a number.
test.each([
  [TRUE_FALSE, truth, 'FALSE', chosen('o2')],
  [TRUE_FALSE, truth, 'perhaps', chosen('')],
  [TRUE_FALSE, german, 'FALSE', chosen('o2')],
  [TRUE_FALSE, german, "Don't know", chosen('o3')],
  [TRUE_FALSE, german, 'Falsch', chosen('o2')],
  [LIKERT_SCALE, scale, '3', chosen('o3')],
  [LIKERT_SCALE, scale, '0', {}],
  [LIKERT_SCALE, scale, '6', {}],
  [LIKERT_SCALE, scale, '3a', {}],
  [NUMBER, [], '3,5', { answer: '3,5' }],
  [SORT, truth, 'True', {}],
])('$name: %3$s', (activityType, activityOptions, text, answer) => {
  const poll = { id: 'p1', startTime: Date.now() - 5000, activityType, activityOptions, roskelqQuestionId: 'q1' }
  const { type, from, data } = HandsetPollBridge.mapToPollResponse(text, poll, 42)
  const { activityId, responseTime, ...rest } = data
  expect({ type, from, activityId, ...rest }).toEqual({
    type: 'questionResponse',
    from: '42',
    activityId: 'p1',
    ...answer,
  })
  expect(responseTime).toBeGreaterThanOrEqual(5000)
})
