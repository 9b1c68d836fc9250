import type { Question } from '#assessment/model/Question.ts'
import { fitToType } from './fitToType.ts'

/** The fields that a new question of the type starts with. */
export function defaultContent(typeId: string): Omit<Question, 'id'> {
  const { id: _, ...content } = fitToType({ id: '', activityType: { id: typeId }, instructions: '' })
  return content
}
