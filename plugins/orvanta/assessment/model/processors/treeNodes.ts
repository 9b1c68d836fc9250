// Kept for its names: nothing in the product uses this file.

import { lang } from '#foundation/locale/lang.ts'
import type { NewCard, NewLesson } from '#lesson/model/Lesson.ts'
import { ACTIVITY_LEVEL_REF_CODES, ASSESSMENT_CONSTANTS } from '../ASSESSMENT_CONSTANTS.ts'
import type { AssessmentProperties } from '../Assessment.ts'
import type { SectionProperties } from '../AssessmentSection.ts'
import type { Question, RefCode } from '../Question.ts'
import { context, each, withDefaults } from './context.ts'

const { ASSESSMENT_TYPES, DEFAULT_SCORED_ACTIVITY, NODE_TYPES } = ASSESSMENT_CONSTANTS

/** Each is a record, or a node that was made of one before. */
type QuestionInput = Omit<Question, 'level'> & { level?: RefCode | number; activityLevel?: number }
/**
 * A raw section has `activities`, and a node made from one has `items`.
 */
type SectionInput = SectionProperties & {
  activities?: QuestionInput[]
  items?: QuestionInput[]
  activityCount?: number
}
type AssessmentInput = AssessmentProperties & {
  id?: string
  lessonData?: NewLesson
  assessmentSectionsCount?: number
  assessmentSections?: SectionInput[]
  items?: SectionInput[]
}

/**
 * Levels count from 1 and the table from 0, so level 2 reads entry 1. A level outside the table,
 * such as 0, gets the id of the first.
 */
export const levelIdOf = (level: number) => (ACTIVITY_LEVEL_REF_CODES[level - 1] ?? ACTIVITY_LEVEL_REF_CODES[0])?.id

/** The root of the tree. It starts the context that the other processors read. */
export function processTreeAssessmentProps(assessment: AssessmentInput) {
  const { id, lessonData: lesson, scored } = assessment
  const isLessonBased = Boolean(lesson)
  // Has to come before any section is processed, since the nodes below read these values.
  // Resetting the count makes each tree number its questions from 1.
  Object.assign(context, { questionCount: 0, isLessonBased, isScoredAssessment: scored, thisAssessmentId: id })
  // A node from an earlier pass is taken by its items. Even an empty list of items wins over
  // assessmentSections.
  const sections = assessment.items ?? assessment.assessmentSections ?? []
  // Stays undefined without a lesson, which makes the lines below fall back on the sections. A
  // lesson without cards gives an empty list instead, and so a tree without sections.
  const lessonCards = lesson && (lesson.cards ?? []).filter(({ segment }) => segment)
  const assessmentSectionsCount = lessonCards?.length ?? assessment.assessmentSectionsCount
  return {
    assessmentSectionsCount,
    assessmentType: { id: ASSESSMENT_TYPES.DEFAULT },
    expanded: true,
    hasChildren: (assessmentSectionsCount ?? 0) > 0,
    id,
    isLessonBased,
    items: inOrder(lessonCards?.map((card, index) => toSection(card, index, sections)) ?? sections).map(
      processTreeAssessmentSections,
    ),
    lessonId: lesson?.id,
    lessonCards,
    name: lesson ? lesson.name : (assessment.title ?? ''),
    scored,
    spriteCssClass: 'object-label assessment properties',
    text: lang.assessment.builder.tree.propertiesLbl,
    type: NODE_TYPES.BUILDER_PROPERTIES,
  }
}

/**
 * Makes the node of a section together with those of its questions. It advances the shared
 * question count, so sections must be processed once each and in the order shown; calling it
 * outside a tree goes on counting from the last one.
 */
export function processTreeAssessmentSections(section: SectionInput) {
  const { isLessonBased, isScoredAssessment } = context
  const texts = lang.assessment.builder.tree
  // A count that is given wins, and a missing or zero one is replaced by the number of activities.
  // The label is singular for exactly 1, so 0 takes the plural.
  const activityCount = section.activityCount || (section.activities?.length ?? 0)
  return {
    ...withDefaults(section, { ...each(null, 'cardId components styles'), leveled: false, sortSeq: 0 }),
    activityCount,
    activityCountLabel: activityCount === 1 ? texts.sectionQuestionCntLbl1 : texts.sectionQuestionCntLbl2,
    expanded: true,
    id: section.id || null,
    isLessonBased,
    isScoredAssessment,
    items: inOrder(section.items ?? section.activities ?? []).map((question) =>
      processTreeAssessmentSectionQuestions(question, section.leveled, section.id),
    ),
    title: section.title || (isLessonBased ? null : texts.sectionLbl),
    type: NODE_TYPES.SECTION,
  }
}

/**
 * Each call takes the next number from the context, so calling it twice for one question leaves a
 * gap in the numbering.
 */
export function processTreeAssessmentSectionQuestions(question: QuestionInput, leveled = false, sectionId?: string) {
  // Accepts a plain number or a record with a numeric name: both 2 and { name: '2' } give 2. A
  // missing level, 0 or a name that is no number gives 1.
  const level = (typeof question.level === 'number' ? question.level : Number(question.level?.name)) || 1
  // A node that was made before has no `level`, so the line above gives 1 for it. Its earlier
  // class, level id and activityLevel are filled in already and are kept, so it doesn't fall back
  // to level 1.
  return {
    ...withDefaults(question, {
      ...each(false, 'randomizeMatchingContainerNames randomizeOptions'),
      ...each(0, 'maxScore sortSeq'),
      activityLevelClass: `${leveled ? '' : 'hide '}level-${level}`,
      activityLevelId: levelIdOf(level),
      assessmentLevel: { id: DEFAULT_SCORED_ACTIVITY.LEVEL_ID },
      instructions: '',
      metadata: null,
    }),
    activityLevel: question.activityLevel || level,
    activityNumber: ++context.questionCount,
    dirty: false,
    id: question.id,
    isLessonBased: context.isLessonBased,
    isScoredAssessment: context.isScoredAssessment,
    parentSectionId: sectionId,
    showLevel: leveled,
    type: NODE_TYPES.QUESTION,
  }
}

/** A card as the section that it stands for. One without a section is named after itself. */
function toSection(card: NewCard, sortSeq: number, sections: SectionInput[]): SectionInput {
  // The position among the cards becomes sortSeq, so a lesson orders its sections by card,
  // whatever sortSeq they had.
  const { id: cardId = '', components, styles, assessmentSection: linked } = card
  const own = { cardId, components, styles, sortSeq }
  // Without the check for an id, a section that has none would match a card that links to no
  // section, as both sides would be undefined.
  const section = sections.find(({ id }) => id && id === linked?.id)
  if (section) {
    const { id, activities, activityCount, leveled, title } = section
    return { ...own, id, activities, activityCount, leveled, title }
  }
  // The card's id stays as it is if it contains '-card' already, or if the card links to a section
  // that isn't among those given. Otherwise 'one' becomes 'one-card'.
  const keepsId = (sections.length > 0 && linked?.id) || cardId.includes('-card')
  return { ...own, activityCount: 0, id: keepsId ? cardId : `${cardId}-card` }
}

/**
 * Returns a new list and leaves the given one alone. An item without sortSeq counts as 0, and
 * items with equal values keep their order, as the sort is stable.
 */
function inOrder<Item extends { sortSeq?: number }>(items: readonly Item[]): Item[] {
  return items.toSorted((a, b) => (a.sortSeq ?? 0) - (b.sortSeq ?? 0))
}
