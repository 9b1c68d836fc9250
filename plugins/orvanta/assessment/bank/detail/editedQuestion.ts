import { ANSWER_OPTION_TYPES, SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { typeNameOf } from '#question-types/rules/answerFormOf.ts'
import { withBlankInputs } from '#question-types/rules/blankInputs.ts'
import { fitToType } from '#question-types/rules/fitToType.ts'
import { isScored } from '#question-types/rules/maxPoints.ts'
import { fillOptions, mapOptions, markOnly, optionsOf, withOptions } from '#question-types/rules/options.ts'
import { responseCountOf } from '#question-types/rules/responseCount.ts'
import { mapRows } from '#question-types/rules/rows.ts'
import { ACTIVITY_IDS, type QuestionTypeName } from '../../model/Constants.ts'
import type { Question } from '../../model/Question.ts'
import { getDefaultActivity } from '../../questions/getDefaultActivity.ts'
import { addSlot } from '../answers/slotEdits.ts'

const PER_OPTION_TYPES: readonly string[] = [
  ACTIVITY_IDS.NUMBER.id,
  ACTIVITY_IDS.MATH_FORMULA.id,
  ACTIVITY_IDS.SHORT_TEXT.id,
]

export const isPerOptionType = ({ activityType }: Question) => PER_OPTION_TYPES.includes(activityType?.id ?? '')

const typed = (question: Question): Question => ({ ...question, answerOptionCode: ANSWER_OPTION_TYPES.SHORT_TEXT })

/** Where a bank's new question begins otherwise than the assessment builder's. */
const STARTS: Partial<Record<QuestionTypeName, (question: Question) => Question>> = {
  MULTIPLE_CHOICE: (question) => fillOptions(withOptions(question, []), 2),
  SORT: (question) => mapOptions(question, () => ({ optionText: '' })),
  CHOICE_LISTS: (question) => mapRows(question, (row) => markOnly(row, -1)),
  LABEL_AN_IMAGE: (question) => addSlot(addSlot(typed(question))),
  CLOZE: typed,
}

export function newQuestion(typeId: string, activityBankId?: string): Question {
  const question = { ...getDefaultActivity({ activityType: { id: typeId } }), activityBankId, sortSeq: undefined }
  return { score: 1, ...(STARTS[typeNameOf(question)!]?.(question) ?? question) }
}

/** The question as one of another type: its text and its filing stay, its answers begin anew. */
export function onActivityTypeChange(question: Question, typeId: string): Question {
  const { id: _, ...start } = newQuestion(typeId, question.activityBankId)
  const { instructions, score, scoringOptionCode } = question
  const metadata = { ...start.metadata, resourceUrl: question.metadata?.resourceUrl }
  return openQuestion({ ...question, ...start, instructions, score, scoringOptionCode, metadata })
}

/** A stored question as the bank's editors take it. This is no change: it is stored only after one. */
export function openQuestion(stored: Question): Question {
  // Fitting hands the question's points to its accepted answers.
  const question = isPerOptionType(stored) ? fitToType(stored) : withBlankInputs(stored)
  if (question.scoringOptionCode?.id) return question
  return { ...question, scoringOptionCode: isScored(question) ? SCORING_OPTIONS.SCORED : SCORING_OPTIONS.UNSCORED }
}

/** The question as it is to be stored. */
export function getPendingChanges(edited: Question): Question {
  const question = fitToType({ ...edited, educationLevels: edited.gradeLevels })
  if (typeNameOf(question) !== 'MULTIPLE_CHOICE') return question
  return { ...question, optionSourceCode: responseCountOf(optionsOf(question)) }
}
