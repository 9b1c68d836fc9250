import { defaultContent } from '#question-types/rules/defaultContent.ts'
import type { Question } from '../model/Question.ts'
import { findQuestionMeta, MultipleChoice } from '../model/QuestionTypes.ts'
import { newTempId } from '../model/tempIds.ts'

/** A new question: of the type that the overrides name, else multiple choice. */
export function getDefaultActivity(overrides: Partial<Question> = {}): Question {
  const { id, name } = overrides.activityType ?? MultipleChoice
  const activityType = { id, name: findQuestionMeta(id)?.name ?? name }
  return { id: newTempId(), sortSeq: 0, ...defaultContent(id), ...overrides, activityType }
}
