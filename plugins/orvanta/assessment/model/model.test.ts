/*
 * Checks the schemas, factories, type lookup and temporary ids of the model with small literal
 * inputs, without a server. Raw records go in under the names that the back-end uses, and the
 * expectations pin down the field names, defaults and ids that come out. The tests share no state
 * except the counter inside newTempId, so they can run in any order.
 */
import { expect, test } from 'vitest'
import { AssessmentSchema, AssessmentSectionSchema } from './AssessmentSchema.ts'
import { activitySchema } from './olderSchemas.ts'
import { QUESTION_ACTIVITY_TYPES } from './QUESTION_ACTIVITY_TYPES.ts'
import { DEFAULT_LEVEL_ID, QuestionSchema } from './QuestionSchema.ts'
import { allStudentResponsesForActivityFactory, studentResponseForAssessmentFactory } from './responseFactories.ts'
import { assessmentResultSchema } from './resultSchemas.ts'
import { isSavedId, isTempId, newTempId } from './tempIds.ts'

test.each([QuestionSchema, activitySchema])('only a whole question takes the id of its drive entry', (schema) => {
  const question = schema({ id: 'own', categoryObjectId: 'entry', activities: [{ categoryObjectId: 'part' }] })
  // The drive entry's id wins even over an id that the record brings itself.
  expect(question.id).toBe('entry')
  // A part has no entry of its own, so its categoryObjectId must not turn into an id.
  expect(question.activities[0]?.id).toBeUndefined()
  expect(AssessmentSchema({ categoryObjectId: 'entry' }).id).toBeUndefined()
})

test('requests carry the defaults and no empty fields', () => {
  // toEqual rejects any further field with a defined value, so this is the full list of what a
  // nearly empty question sends.
  expect(QuestionSchema.optimize({ activityOptions: [{ optionText: 'a' }] })).toEqual({
    instructions: '',
    incorrectFeedback: '',
    maxLength: 0,
    score: 1,
    level: { id: DEFAULT_LEVEL_ID, name: '1' },
    activityOptions: [{ optionText: 'a', correctOptionScore: 0, inCorrectOptionScore: 0 }],
  })
  expect(AssessmentSectionSchema({})).toMatchObject({ scored: true, leveled: false, sortSeq: 0, showFeedback: false })
  expect(AssessmentSchema.optimize({ title: 'Quiz' })).toMatchObject({ title: 'Quiz', name: 'Quiz' })
})

test('results are read from their wire names', () => {
  const optionAnswers = [{ activityOptionId: 'o', macthingContainerAnswer: 'B' }]
  // The second, empty response shows which fields get a default without any input.
  const responses = [{ studentAssessmentActivityId: 'r', activityResponseStatus: 'CORRECT', optionAnswers }, {}]
  const [student] = assessmentResultSchema({ students: [{ responses }] }).studentResults
  expect(student?.studentResponses).toMatchObject([
    { id: 'r', responseStatus: 'CORRECT', optionAnswers: [{ id: 'o', matchingContainerName: 'B' }] },
    { responseStatus: 'NOT_ATTEMPTED', struggleFactor: 0 },
  ])
})

test('the factories fill what is missing at every depth', () => {
  // A null level must still become a record with empty strings, so that readers can go on to
  // level.id unchecked.
  const question = { level: null, activityOptions: [{ optionText: 'a' }] }
  expect(allStudentResponsesForActivityFactory({ question })).toMatchObject({
    question: { level: { id: '', name: '' }, activityOptions: [{ optionText: 'a', correct: false, tolerance: 0 }] },
    studentResponses: [],
  })
  // The question is absent here, and is expected to be made up with its defaults.
  expect(studentResponseForAssessmentFactory({ responses: [{ responses: [{ score: 2 }] }] })).toMatchObject({
    firstName: '',
    responses: [{ question: { tags: '' }, responses: [{ score: 2, answer: '', optionAnswers: [] }] }],
  })
})

test('a type is found by its id, under its older name', () => {
  const { getActivityType } = QUESTION_ACTIVITY_TYPES
  expect(getActivityType('15a7ed7c2f1548da82749740c81edc29')).toBe('CHOICE_LIST')
  expect(getActivityType('unknown')).toBeUndefined()
})

test('temporary ids made at once differ, and none passes for a saved one', () => {
  // Many of these calls fall into the same millisecond, so it is the counter that keeps the ids
  // apart.
  const ids = Array.from({ length: 50 }, newTempId)
  expect(new Set(ids).size).toBe(50)
  expect(ids.filter((id) => isSavedId(id) || !isTempId(id))).toEqual([])
})
