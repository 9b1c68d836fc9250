import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { plainText } from '#question-types/rules/plainText.ts'

/**
 * An accepted answer with a number means what it meant to its author, whoever delivers it: one that is written or changed
 * gets the language of the page, and any other keeps its own.
 */
export function keepLanguages(question: Question, before?: Question, language?: string): Question {
  // A Number question has its answers in one form for all languages; what becomes of them is written on this page.
  const wasNumber = before?.activityType?.id === QUESTION_TYPES.NUMBER.id
  const earlier = new Map(wasNumber ? [] : optionsIn(before).map((option) => [option.id, option]))
  const keep = (option: QuestionOption): QuestionOption => {
    const text = plainText(option.optionText)
    const old = earlier.get(option.id)
    const isOld = old && plainText(old.optionText) === text
    return { ...option, language: /\p{Nd}/u.test(text) ? (isOld ? old.language : language) : undefined }
  }
  return {
    ...question,
    activityOptions: question.activityOptions?.map(keep),
    activities: question.activities?.map((part) => ({ ...part, activityOptions: part.activityOptions?.map(keep) })),
  }
}

const optionsIn = (question?: Question): QuestionOption[] =>
  question ? [question, ...(question.activities ?? [])].flatMap(({ activityOptions }) => activityOptions ?? []) : []
