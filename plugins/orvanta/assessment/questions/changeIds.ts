import type { Question } from '../model/Question.ts'

/** The question with another id for itself, its sub-questions and all options. Each option names its owner anew. */
export function changeIds(question: Question, change: (id: string | undefined) => string): Question {
  const id = change(question.id)
  const { activityOptions, activities } = question
  return {
    ...question,
    id,
    ...(activityOptions && {
      activityOptions: activityOptions.map((option) => ({ ...option, id: change(option.id), activityId: id })),
    }),
    ...(activities && { activities: activities.map((part) => changeIds(part, change)) }),
  }
}
