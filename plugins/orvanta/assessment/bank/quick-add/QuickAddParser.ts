import { QUESTION_TYPES, SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { newOption, renumberOptions } from '#question-types/rules/options.ts'
import { responseCountOf } from '#question-types/rules/responseCount.ts'
import type { Question, QuestionOption } from '../../model/Question.ts'
import { AssessmentPropertiesService } from '../services/AssessmentPropertiesService.ts'

/** In the only order in which they are recognised. */
const LABELS = [...'123456789', '10', ...'abcdefghij', ...'ABCDEFGHIJ'].map((label) => `${label}.`)

/** Reads a question from its first line, and an option from each labelled line after it. Its texts stay plain. */
export const QuickAddParser = {
  /** The question and what follows it, or nothing for a single line. */
  parseActivity(text: string): { question: Question; unread: string } | null {
    const [instructions, ...lines] = text.split('\n')
    if (lines.length === 0) return null
    const { options, unread } = readOptions(lines)
    const activityOptions = renumberOptions(options)
    const question = {
      ...AssessmentPropertiesService.getNewQuestionProps(),
      instructions,
      activityType: QUESTION_TYPES.MULTIPLE_CHOICE,
      score: 1,
      scoringOptionCode: SCORING_OPTIONS.SCORED,
      activityOptions,
      optionSourceCode: responseCountOf(activityOptions),
    }
    return { question, unread }
  },
}

/** The first line without a later label than the last one ends them. */
function readOptions(lines: string[]): { options: QuestionOption[]; unread: string } {
  const options: QuestionOption[] = []
  let labels = LABELS
  for (const [index, line] of lines.map((one) => one.trim()).entries()) {
    if (!line) continue
    const correct = line.startsWith('*')
    const unmarked = correct ? line.slice(1) : line
    const found = labels.findIndex((label) => unmarked.startsWith(label))
    if (found < 0) return { options, unread: lines.slice(index).join('\n') }
    const optionText = unmarked.slice(labels[found]!.length).trim()
    options.push(newOption({ optionText, correct }))
    labels = labels.slice(found + 1)
  }
  return { options, unread: '' }
}
