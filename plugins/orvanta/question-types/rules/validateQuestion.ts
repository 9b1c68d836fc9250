import type { Question } from '#assessment/model/Question.ts'
import type { Fault } from './Fault.ts'
import { rulesOf } from './kinds/rulesOf.ts'

/** All that is still missing from a question. One of an unknown type can't be mended here, and has no faults. */
export function validateQuestion(question: Question): Fault[] {
  return rulesOf(question.activityType?.id)?.faults(question) ?? []
}
