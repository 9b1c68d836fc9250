import { QUESTION_TYPES, SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { newOption, renumberOptions } from '#question-types/rules/options.ts'
import { responseCountOf } from '#question-types/rules/responseCount.ts'
import type { Question, QuestionOption } from '../../model/Question.ts'
import { AssessmentPropertiesService } from '../services/AssessmentPropertiesService.ts'

/** In the only order in which they are recognised. */
const LABELS = [...'123456789', '10', ...'abcdefghij', ...'ABCDEFGHIJ'].map((label) => `${label}.`)

/** Reads a question from its first line, and an option from each labelled line after it. Its texts stay plain. */
export const QuickAddParser = {
  /** Nothing for a single line. */
  parseActivity(text: string): Question | null {
    const [instructions, ...lines] = text.split('\n')
    if (lines.length === 0) return null
    const activityOptions = renumberOptions(readOptions(lines.map((line) => line.trim()).filter(Boolean)))
    return {
      ...AssessmentPropertiesService.getNewQuestionProps(),
      instructions,
      activityType: QUESTION_TYPES.MULTIPLE_CHOICE,
      score: 1,
      scoringOptionCode: SCORING_OPTIONS.SCORED,
      activityOptions,
      optionSourceCode: responseCountOf(activityOptions),
    }
  },
}

/** The first line without a later label than the last one ends them. */
function readOptions(lines: string[]): QuestionOption[] {
  const options: QuestionOption[] = []
  for (const label of LABELS) {
    const line = lines[options.length] ?? ''
    const start = [label, `*${label}`].find((start) => line.startsWith(start))
    if (start) options.push(newOption({ optionText: line.slice(start.length).trim(), correct: start !== label }))
  }
  return options
}
