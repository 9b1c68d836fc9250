import { expect, test } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { isEndless } from './isEndless.ts'

const many = <Part>(length: number, part: Part): Part[] => Array.from({ length }, () => part)
const question = { activityOptions: many(6, {}) }
const matrix = { activities: many(40, { activityOptions: many(40, {}) }) }
const old = {
  activityType: QUESTION_TYPES.CLOZE,
  instructions: null,
  metadata: null,
  activities: null,
  activityOptions: null,
}

test.each([
  [
    'a long exam',
    [...many(40, { activities: many(25, question) }), { activities: null }, { activities: [old] }],
    false,
  ],
  ['thousands of sections', many(3000, { activities: [question] }), true],
  ['thousands of questions', [{ activities: many(6000, question) }], true],
  ['a question with thousands of options', [{ activities: [question, { activityOptions: many(3000, {}) }] }], true],
  ['a matrix with thousands of them in its rows', [{ activities: [matrix] }], true],
  [
    'hundreds of questions with hundreds of options each',
    [{ activities: many(300, { activityOptions: many(300, {}) }) }],
    true,
  ],
])('of assessments in files, the builder shows no endless ones: %s', (_, assessmentSections, isTooMuch) => {
  expect(isEndless('assessment', { assessmentSections })).toBe(isTooMuch)
})
