import type { Question } from '#assessment/model/Question.ts'
import { QUESTION_TYPES, SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { replaceBlanks, withBlankSpans } from './blanks.ts'
import { rulesOf } from './kinds/rulesOf.ts'
import { isLikertPreset } from './likertPresets.ts'
import { maxPoints } from './maxPoints.ts'
import { toHtml } from './plainText.ts'

/**
 * The question with the parts that its type needs and without those that only another type can use. A question that
 * fits stays as it is, and so does one of an unknown type. It reads the page's texts.
 */
export function fitToType(question: Question): Question {
  const typeId = question.activityType?.id
  const rules = rulesOf(typeId)
  if (!rules) return question
  const fitted = { ...(typeId === QUESTION_TYPES.CLOZE.id ? question : withoutBlanks(question)) }
  fitted[rules.isCompound ? 'activityOptions' : 'activities'] = []
  if (typeId !== QUESTION_TYPES.LIKERT_SCALE.id && isLikertPreset(fitted.optionSourceCode?.id))
    delete fitted.optionSourceCode
  if (typeId !== QUESTION_TYPES.SHORT_TEXT.id) delete fitted.caseSensitiveScoring
  const hasSortLetters = question.activityOptions?.some(({ matchingContainerName }) => matchingContainerName)
  if (hasSortLetters && typeId !== QUESTION_TYPES.SORT.id) delete fitted.correctAnswer
  if (rules.points !== 'perOption' && fitted.scoringOptionCode?.id === SCORING_OPTIONS.SCORED_PER_OPTION.id) {
    fitted.score = maxPoints({ ...question, activityType: QUESTION_TYPES.SHORT_TEXT }) || fitted.score
    fitted.scoringOptionCode = SCORING_OPTIONS.SCORED
  }
  return rules.fit(fitted)
}

/** Blanks become their words again. */
function withoutBlanks(question: Question): Question {
  const { instructions = '', metadata } = question
  const spans = metadata?.clozeText ? withBlankSpans(question) : question
  const html = replaceBlanks(spans.instructions ?? '', ({ text }) => toHtml(text))
  return html === instructions ? question : { ...spans, instructions: html }
}
