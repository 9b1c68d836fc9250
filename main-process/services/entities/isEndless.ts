import type { Question } from '#assessment/model/Question.ts'
import {
  type AssessmentDocument,
  activityTypeOf,
  allQuestions,
  sectionsOf,
} from '#common/entities/AssessmentDocument.ts'
import { allCards, type LessonComponent, type LessonDocument } from '#common/entities/LessonDocument.ts'
import { MOST_IN_ASSESSMENT } from '#common/entities/MOST_IN_ASSESSMENT.ts'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { isEndlessQuestion } from '#question-types/rules/isEndlessQuestion.ts'

/** Of one card: two hours of handwriting are ten thousand strokes. */
const MOST_COMPONENTS = 20_000
const MOST_CARDS = 5000

/** Whether a document, which somebody else may have made, has so many parts that its page would stand still. */
export function isEndless(kind: EntityKind, document: object): boolean {
  if (kind === 'assessment') {
    const sections = sectionsOf(document as AssessmentDocument)
    const questions = sections.flatMap(({ activities }) => activities ?? [])
    const parts = allQuestions(questions)
    return (
      sections.length > MOST_IN_ASSESSMENT.sections ||
      parts.length > MOST_IN_ASSESSMENT.questions ||
      parts.flatMap(({ activityOptions }) => activityOptions ?? []).length > MOST_IN_ASSESSMENT.options ||
      // What a question in a file may lack, these rules don't read.
      questions.some((question) =>
        isEndlessQuestion({ ...question, activityType: activityTypeOf(question) } as Question),
      )
    )
  }
  if (kind !== 'lesson') return false
  const cards = allCards(document as LessonDocument)
  return cards.length > MOST_CARDS || cards.some(({ components }) => count(components) > MOST_COMPONENTS)
}

const count = (components?: LessonComponent[] | null): number =>
  components?.reduce((sum, { childComponents }) => sum + 1 + count(childComponents), 0) ?? 0
