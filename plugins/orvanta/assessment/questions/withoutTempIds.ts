import type { Question, QuestionOption } from '../model/Question.ts'
import { isTempId } from '../model/tempIds.ts'

type WithoutId<Record> = Omit<Record, 'id' | 'activityOptions' | 'activities'> & { id: string | null }

export interface QuestionToSave extends WithoutId<Question> {
  activityOptions?: WithoutId<QuestionOption>[]
  activities?: QuestionToSave[]
}

/** The question as it is sent to be saved: what has a temporary id has none, and its passage is named by `passageId`. */
export function withoutTempIds(question: Question): QuestionToSave {
  return {
    ...question,
    id: lasting(question.id),
    passageId: question.passage?.id || question.passageId,
    activityOptions: question.activityOptions?.map((option) => ({
      ...option,
      id: lasting(option.id),
      activityId: lasting(option.activityId) ?? undefined,
    })),
    activities: question.activities?.map(withoutTempIds),
  }
}

const lasting = (id?: string) => (id && !isTempId(id) ? id : null)
