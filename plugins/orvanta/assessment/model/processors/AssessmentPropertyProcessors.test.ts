/*
 * Runs the processors on one small assessment, first by itself and then inside a lesson. The
 * processors share a module-wide context, so the order of calls within a test is part of what is
 * tested: the tree is built first, and the panel models then read the assessment's id and scoring
 * from it.
 */
import { expect, test } from 'vitest'
import { QUESTION_LEVELS } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { AssessmentPropertyProcessors as processors } from './AssessmentPropertyProcessors.ts'

Object.assign(lang, root)

const [, second] = QUESTION_LEVELS
const levels = [{ level: second, correctAnswersForNextLevel: 1 }]
/**
 * Deliberately out of order: B comes first but has sortSeq 1, while A has none and counts as 0.
 * The same holds for b and a.
 */
const assessmentSections = [
  { id: 'B', sortSeq: 1, leveled: true, levels, activities: [{ id: 'c', level: second }] },
  { id: 'A', title: 'First', activities: [{ id: 'b', sortSeq: 1 }, { id: 'a' }] },
]

test('questions are numbered through the sorted tree, and ordered with the levels that show', () => {
  const { items } = processors.processTreeAssessmentProps({ id: 'quiz', assessmentSections })
  // The sorted order is a, b, c, so c gets number 3 although its section was given first.
  expect(items).toMatchObject([
    { title: 'First', activityCountLabel: 'Questions', items: [{ id: 'a', activityLevelClass: 'hide level-1' }, {}] },
    { title: 'Section', activityCountLabel: 'Question', items: [{ activityNumber: 3, activityLevelClass: 'level-2' }] },
  ])
  // Positions start again at 0 in each section, and a level is sent only from the leveled one.
  expect(processors.prepItemsForReorder(items)).toEqual([
    { assessmentSectionId: 'A', id: 'a', levelId: null, sortSeq: 0 },
    { assessmentSectionId: 'A', id: 'b', levelId: null, sortSeq: 1 },
    { assessmentSectionId: 'B', id: 'c', levelId: second.id, sortSeq: 0 },
  ])
  // This call also sets the context to scored, which the section below takes over.
  expect(processors.processAssessmentProps({ allowedTime: 5 })).toMatchObject({ scored: true, timed: true, title: '' })
  // The first section given is B, whose nodes are in items[1] after sorting.
  expect(processors.processSectionProps(assessmentSections[0]!, items[1]?.items)).toMatchObject({
    ...{ assessmentId: 'quiz', scored: true, cardId: null },
    levels: [{ totalNumberOfQuestions: 1 }],
  })
  expect(processors.processQuestionProps({ score: 3 })).toMatchObject({ assessmentId: 'quiz', score: 3, passage: null })
})

test('in a lesson the cards are the sections', () => {
  const segment = { id: 'S' }
  // The first card has no segment and gets no node. The second has no section, so its id is
  // derived from the card; the third takes the id and questions of section A.
  const cards = [segment, { id: 'one', segment }, { id: 'two', segment, assessmentSection: { id: 'A' } }]
  expect(
    processors.processTreeAssessmentProps({ lessonData: { name: 'Angles', cards }, assessmentSections }),
  ).toMatchObject({
    name: 'Angles',
    items: [
      { id: 'one-card', title: null, activityCount: 0 },
      { id: 'A', cardId: 'two', activityCount: 2 },
    ],
  })
})
