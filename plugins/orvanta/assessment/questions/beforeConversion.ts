import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { Question } from '../model/Question.ts'

export interface Conversion {
  from: Question
  to: Question
}

/**
 * The question of its former type, with what has been changed since. Once its answers have been edited, it stays as it
 * is: until then a type that was only tried has taken nothing from the next one, and given it nothing.
 */
export function beforeConversion(question: Question, { from, to }: Conversion): Question {
  const hasBlanks = from.activityType?.id === QUESTION_TYPES.CLOZE.id
  if (answersOf(question) !== answersOf(to) || (hasBlanks && question.instructions !== to.instructions)) return question
  const { activityType, activityOptions, activities } = from
  const changed = Object.entries(question).filter(
    ([name, value]) => JSON.stringify(value) !== JSON.stringify(to[name as keyof Question]),
  )
  return { ...from, ...Object.fromEntries(changed), activityType, activityOptions, activities }
}

/** Without the ids, which change with the first save. */
function answersOf({ activityOptions = [], activities = [] }: Question): string {
  const options = activityOptions.map(({ optionText = '', correct = false }) => [optionText, correct])
  return JSON.stringify([options, activities.map((part) => [part.instructions ?? '', answersOf(part)])])
}
