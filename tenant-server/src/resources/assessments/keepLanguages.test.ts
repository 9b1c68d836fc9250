/*
 * Checks which language `keepLanguages` gives an answer whose id and text stay the same.
 */
import { expect, test } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { keepLanguages } from './keepLanguages.ts'

test.each([
  ['an answer that stays keeps its author’s language', QUESTION_TYPES.SHORT_TEXT, 'de'],
  ['a number without a language of its own becomes a text in that of the page', QUESTION_TYPES.NUMBER, 'en'],
])('%s', (_, formerType, language) => {
  const activityOptions = [{ id: 'a', optionText: '3.142' }]
  // The earlier answer has `de` in both cases, so only the former type decides: a text keeps `de`,
  // a number gets the page's `en`.
  const before = { id: 'q', activityType: formerType, activityOptions: [{ ...activityOptions[0]!, language: 'de' }] }
  const question = { id: 'q', activityType: QUESTION_TYPES.SHORT_TEXT, activityOptions }
  expect(keepLanguages(question, before, 'en').activityOptions).toMatchObject([{ language }])
})
