import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'
import { readAnswer, readSubmission } from '../assessmentEngine/readAnswer.ts'

/** The card as it is stored. */
function draw(question: object, jsonAnswer: object) {
  const sent = JSON.stringify({ studentAssessmentToken: 'a', activityId: 'b', jsonAnswer })
  return JSON.parse(readAnswer(question as Question, readSubmission(sent)).card!)
}

test('a learner adds no picture under more addresses than a page can show, unless the teacher has laid them on the card', () => {
  const components = Array.from({ length: 40 }, (_, at) => {
    return { id: `a${at}`, type: 'image', blob: { url: `/fundara/resource/downloadResourceFile?resourceId=a&n=${at}` } }
  })
  const answer = (count: number, given: object[] = []) => {
    const activityOptions = [{ cardJson: JSON.stringify({ components: given }) }]
    const question = { activityType: QUESTION_TYPES.CREATIVE_RESPONSE, activityOptions }
    return draw(question, { id: 'card', components: components.slice(0, count) }).components
  }
  expect([answer(20).length, answer(40, components)]).toEqual([20, components])
  expect(() => answer(40)).toThrow('error.invalid.request')
})

test('a student may draw long ink in a test, but no shape that holds up a page, unless the teacher has laid it on the card', () => {
  const blob = { svgPath: 'L1 1|'.repeat(120_000) }
  const cardOf = (type: string) => ({ id: 'card', components: [{ id: 'drawn', type, blob }] })
  const answerQuestion = (type: string, cardJson = '') => {
    const question = { activityType: QUESTION_TYPES.CREATIVE_RESPONSE, activityOptions: [{ cardJson }] }
    return draw(question, cardOf(type))
  }
  expect(() => answerQuestion(COMPONENT_TYPE.SCRIBBLE)).not.toThrow()
  expect(() => answerQuestion(COMPONENT_TYPE.SHAPE)).toThrow()
  const given = JSON.stringify(cardOf(COMPONENT_TYPE.SHAPE))
  expect(() => answerQuestion(COMPONENT_TYPE.SHAPE, given)).not.toThrow()
})

test('a student lays hundreds of squares on a card for a mosaic, but no thousands of things, unless the teacher has', () => {
  const styles = { top: 10, left: 10, width: 30, height: 30, fill: '#2255cc', stroke: '#8f8f8f', strokeWidth: 2 }
  const cardOf = (count: number, type: string) => {
    const thing = { type, styles, blob: { url: 'rect' } }
    return { id: 'card', components: Array.from({ length: count }, (_, at) => ({ id: `a${at}`, ...thing })) }
  }
  const answer = (count: number, given = 0, type: string = COMPONENT_TYPE.SHAPE) => {
    const activityOptions = [{ cardJson: JSON.stringify(cardOf(given, type)) }]
    return draw({ activityType: QUESTION_TYPES.CREATIVE_RESPONSE, activityOptions }, cardOf(count, type))
  }
  expect(answer(900).components).toHaveLength(900)
  expect(() => answer(2000)).toThrow()
  expect(answer(2400, 2000).components).toHaveLength(2400)
  for (const ink of [COMPONENT_TYPE.SCRIBBLE, getStoredType(COMPONENT_TYPE.SCRIBBLE)])
    expect(answer(2000, 0, ink).components).toHaveLength(2000)
})
