/*
 * Sends a learner's drawing through readSubmission and readAnswer, as a request would, and checks
 * how many picture addresses the stored card may bring.
 */
import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { readAnswer, readSubmission } from '../assessmentEngine/readAnswer.ts'

/** The card as it is stored. */
function draw(question: object, jsonAnswer: object) {
  const sent = JSON.stringify({ studentAssessmentToken: 'a', activityId: 'b', jsonAnswer })
  return JSON.parse(readAnswer(question as Question, readSubmission(sent)).card!)
}

test('a learner adds no picture under more addresses than a page can show, unless the teacher has laid them on the card', () => {
  // The addresses differ only in n, which is enough for each to count as another.
  const components = Array.from({ length: 40 }, (_, at) => {
    return { id: `a${at}`, type: 'image', blob: { url: `/fundara/resource/downloadResourceFile?resourceId=a&n=${at}` } }
  })
  const answer = (count: number, given: object[] = []) => {
    const activityOptions = [{ cardJson: JSON.stringify({ components: given }) }]
    const question = { activityType: QUESTION_TYPES.CREATIVE_RESPONSE, activityOptions }
    return draw(question, { id: 'card', components: components.slice(0, count) }).components
  }
  // Twenty new addresses pass, and forty pass unchanged when the teacher's card holds the same
  // ones. Without that card the same forty are refused, so the limit lies somewhere from 20 to 39.
  expect([answer(20).length, answer(40, components)]).toEqual([20, components])
  expect(() => answer(40)).toThrow('error.invalid.request')
})
