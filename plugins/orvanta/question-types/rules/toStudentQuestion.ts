import type { Question } from '#assessment/model/Question.ts'
import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { rulesOf } from './kinds/rulesOf.ts'
import type { StudentQuestion } from './StudentQuestion.ts'

/**
 * The question as a student gets it, made of the fields that are named here and by its type, and of no others. One seed
 * gives one order. Whoever knows the seed can undo the shuffle, so the student must not learn it.
 */
export function toStudentQuestion(question: Question, seed: string | number): StudentQuestion {
  const { id, activityType, metadata, passage } = question
  const rules = rulesOf(activityType?.id)
  const own = rules?.toStudent?.(arrangeQuestion(question, seed))
  return {
    id,
    isStudentCopy: true,
    activityType: { id: activityType?.id ?? '' },
    // Nobody here knows where another type keeps its key.
    instructions: rules ? (question.instructions ?? '') : '',
    ...(passage?.id && { passage: { id: passage.id, title: passage.title, passageText: passage.passageText } }),
    ...own,
    metadata: { ...(metadata?.resourceUrl && { resourceUrl: metadata.resourceUrl }), ...own?.metadata },
  }
}

/** The teacher's question, keys and all, in the order of the student's copy with the same seed. */
export function arrangeQuestion(question: Question, seed: string | number): Question {
  return rulesOf(question.activityType?.id)?.arrange?.(question, seededRandom(seed)) ?? question
}
