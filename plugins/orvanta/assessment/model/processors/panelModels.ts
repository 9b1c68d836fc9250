// Kept for its names: nothing in the product uses this file.

import { lang } from '#foundation/locale/lang.ts'
import { ASSESSMENT_CONSTANTS } from '../ASSESSMENT_CONSTANTS.ts'
import type { AssessmentProperties } from '../Assessment.ts'
import type { SectionProperties } from '../AssessmentSection.ts'
import type { Question } from '../Question.ts'
import { context, each, withDefaults } from './context.ts'

const { ASSESSMENT_TYPES, DEFAULT_SCORED_ACTIVITY: DEFAULT, PANEL_PROPERTY_TYPES } = ASSESSMENT_CONSTANTS

/**
 * The first string needs its space at the end: the names are split at spaces, and the two around
 * the join would otherwise become one.
 */
const DELIVERY_FLAGS = each(
  false,
  'allowNavigateQuestionSet allowResubmitResponse allowSkipQuestion showAnswerOnIncorrectResponse showFeedback ' +
    'showIncorrectFeedback showSummaryOnAssessmentCompletion',
)

/**
 * Only the fields named here reach the panel; others on the assessment are dropped. What follows
 * withDefaults overrides it, so `scored` keeps an explicit false. An allowedTime of 5 gives
 * `timed: true`, and 0 or none gives false.
 */
export function processAssessmentProps(assessment: AssessmentProperties) {
  const { scored = true, allowedTime = 0 } = assessment
  // processSectionProps falls back on this for sections that don't say whether they are scored, so
  // the assessment's panel has to be made before those of its sections.
  context.isScoredAssessment = scored
  return {
    ...withDefaults(assessment, {
      ...DELIVERY_FLAGS,
      ...each(null, 'active gradeLevels id language lastUpdatedOn learningStandardItems sharedOn shortName'),
      ...each(null, 'subject tags userFullName'),
      ...each('', 'description title'),
      ...each(0, 'allowedTime sortSeq'),
      assessmentType: { id: ASSESSMENT_TYPES.DEFAULT },
      randomizeQuestion: false,
    }),
    isLessonBased: context.isLessonBased,
    itemType: PANEL_PROPERTY_TYPES.ASSESSMENT,
    scored,
    timed: allowedTime > 0,
  }
}

/** With the nodes of its questions, each level tells how many of them it has. */
export function processSectionProps(section: SectionProperties, questions?: readonly { activityLevel: unknown }[]) {
  // These come from the tree that was built last, so a section of another assessment would get the
  // wrong assessmentId here.
  const { isLessonBased, isScoredAssessment, thisAssessmentId } = context
  // Outside a lesson a card id is ignored. Within one, a section without an id of its own gets one
  // from its card: 'two' gives 'two-card'.
  const cardId = isLessonBased ? section.cardId : null
  // A node holds its level as a number and the section's entry holds it as a name, so 2 is
  // compared as '2'.
  const countAt = (name?: string) => questions?.filter(({ activityLevel }) => String(activityLevel) === name).length
  return {
    ...withDefaults(section, {
      ...DELIVERY_FLAGS,
      ...each(false, 'leveled randomizeQuestions'),
      ...each(0, 'allottedTime sortSeq'),
      active: null,
      description: '',
      id: cardId ? `${cardId}-card` : null,
      title: lang.assessment.builder.tree.sectionLbl,
    }),
    assessmentId: thisAssessmentId || section.assessmentId || null,
    cardId,
    isLessonBased,
    isScoredAssessment,
    itemType: PANEL_PROPERTY_TYPES.SECTION,
    levels:
      section.levels?.map((entry) =>
        questions ? { ...entry, totalNumberOfQuestions: countAt(entry.level.name) } : entry,
      ) ?? null,
    scored: section.scored ?? isScoredAssessment,
    timed: (section.allottedTime ?? 0) > 0,
  }
}

/**
 * Unlike the other two, this keeps every field of the question and then lays the listed ones over
 * it. A listed field that is null, 0 or empty text thus ends up with its default, while a score of
 * 3 stays. The question's own assessmentId comes before that of the context.
 */
export function processQuestionProps(question: Partial<Question>) {
  return {
    ...question,
    ...withDefaults(question, {
      ...each([], 'activities activityOptions gradeLevels learningStandardItems taxonomyCategories'),
      ...each(null, 'activityBankId activityBankItemId assessmentSectionId commonCoreStandard correctAnswer id'),
      ...each(null, 'correctFeedback difficultyLevelCode metadata optionSourceCode optionSourceType passage subject'),
      ...each(0, 'allowedTime maxLength maxScore noOfDecimals score sortSeq'),
      ...each(false, 'assignCorrectAnswer caseSensitiveScoring deleted isProtected math randomizeOptions'),
      ...each(false, 'randomizeMatchingContainerNames showFeedback showIncorrectFeedback'),
      ...each('', 'ccrs incorrectFeedback instructions tags'),
      activityType: { id: DEFAULT.ID, name: DEFAULT.NAME },
      assessmentId: context.thisAssessmentId || null,
      level: { id: DEFAULT.LEVEL_ID, name: '1' },
      scoringOptionCode: { id: DEFAULT.SCORING_OPTION_CODE_ID, name: DEFAULT.SCORING_OPTION_NAME },
    }),
    itemType: PANEL_PROPERTY_TYPES.QUESTION,
  }
}
