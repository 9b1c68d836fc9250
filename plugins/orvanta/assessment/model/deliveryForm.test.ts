/*
 * Checks that stored settings survive the way into the form and back, and when they replace the
 * form's own.
 */
import { expect, test } from 'vitest'
import { chosenDeliveryForm, fromDeliveryForm, toDeliveryForm } from './deliveryForm.ts'

// Only the listed fields are compared. The second row shows navigation switching on skipping and
// resubmitting; the last shows one feedback switch setting both flags, and missing scoring read as
// scored.
test.each([
  [{ allowResubmitResponse: true }, { allowResubmitResponse: true, allowSkipQuestion: false, allottedTime: 0 }],
  [{ allowNavigateQuestionSet: true }, { allowResubmitResponse: true, allowSkipQuestion: true }],
  [
    { allottedTime: 12, scored: false },
    { allottedTime: 12, scored: false },
  ],
  [{ showFeedback: true }, { showFeedback: true, showIncorrectFeedback: true, scored: true }],
])('%j comes back from the form as %j', (stored, saved) => {
  expect(fromDeliveryForm(toDeliveryForm(stored))).toMatchObject(saved)
})

test('only settings that somebody has chosen stand in for those of the form', () => {
  // These values equal those of an empty record, so they don't count as chosen.
  expect(chosenDeliveryForm({ scored: true, showFeedback: false, allottedTime: 0 })).toEqual({})
  // The same kind of values do count once the record says that they were saved.
  expect(chosenDeliveryForm({ isDeliveryChosen: true, showFeedback: false })).toMatchObject({ timed: false })
  expect(chosenDeliveryForm({ showFeedback: true })).toMatchObject({ showAnswerFeedback: true, timed: false })
})
