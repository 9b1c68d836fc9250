/*
 * Builds documents just large enough to fall on either side of the limits, and checks what
 * isEndless says of them. Assessments vary in sections, questions and options, lessons in the
 * parts of a single card.
 */
import { expect, test } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { isEndless } from './isEndless.ts'

/**
 * Each place holds the same object, so huge lists cost little memory, but repeated parts must
 * count each time.
 */
const many = <Part>(length: number, part: Part): Part[] => Array.from({ length }, () => part)
const question = { activityOptions: many(6, {}) }
/**
 * Null stands here where lists may be, and must count as empty instead of throwing.
 */
const old = {
  activityType: QUESTION_TYPES.CLOZE,
  instructions: null,
  metadata: null,
  activities: null,
  activityOptions: null,
}
/** Their files name the type by its code alone. */
const states = {
  activityTypeCode: QUESTION_TYPES.CHOICE_LISTS.id,
  activities: many(50, { activityOptions: many(50, {}) }),
}

// The 31 lists have 31 × 50 × 50 = 77,500 options and pass. The 300 questions with 300 options
// each have 90,000, without a type code, and don't.
test.each([
  [
    'a long exam',
    [...many(40, { activities: many(25, question) }), { activities: null }, { activities: [old] }],
    false,
  ],
  ['the fifty states with their capitals, and thirty lists like them', [{ activities: many(31, states) }], false],
  [
    'hundreds of such lists',
    [{ activities: many(300, { ...states, activities: many(10, { activityOptions: many(100, {}) }) }) }],
    true,
  ],
  ['thousands of sections', many(3000, { activities: [question] }), true],
  ['thousands of questions', [{ activities: many(6000, question) }], true],
  [
    'hundreds of questions with hundreds of options each',
    [{ activities: many(300, { activityOptions: many(300, {}) }) }],
    true,
  ],
])('of assessments in files, the builder shows no endless ones: %s', (_, assessmentSections, isTooMuch) => {
  expect(isEndless('assessment', { assessmentSections })).toBe(isTooMuch)
})

// The first row passes only if its id counts as ink: 30,000 other parts are over the 20,000 for a
// card, but strokes may reach 40,000.
test.each([
  ['a workbook with the ink of a year', { type: 'a640e53faf7443b5aacef7a8bb7453bd' }, 30_000, false],
  ['ink without end', { type: 'scribble' }, 60_000, true],
  ['texts without end', { type: 'text' }, 30_000, true],
])('of lessons in files, the builder opens those that a teacher has written: %s', (_, component, count, isTooMuch) => {
  expect(isEndless('lesson', { cards: [{ components: many(count, component) }] })).toBe(isTooMuch)
})
