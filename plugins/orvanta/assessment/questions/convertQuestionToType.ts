import { defaultContent } from '#question-types/rules/defaultContent.ts'
import { fitToType } from '#question-types/rules/fitToType.ts'
import type { Question } from '../model/Question.ts'
import { findQuestionMeta } from '../model/QuestionTypes.ts'
import { isTempId } from '../model/tempIds.ts'

/** The question as one of another type. Its text stays; once it has been saved, its options and rows do too. */
export function convertQuestionToType(question: Question, typeId: string): Question {
  const defaults = defaultContent(typeId)
  // To the teacher Math and Number are one type with a switch.
  const staysMath = findQuestionMeta(typeId)?.math && findQuestionMeta(question.activityType?.id)?.math
  const kept = isTempId(question.id) && !staysMath ? undefined : question
  const overlay = <Part>(own: Part[] = [], fresh: Part[] = []) => [...own, ...fresh.slice(own.length)]
  return fitToType({
    ...defaults,
    ...question,
    activityType: { id: typeId, name: findQuestionMeta(typeId)?.name },
    // Only a match list shows these two switches.
    metadata: { ...question.metadata, randomOptions: undefined, randomActivities: undefined, ...defaults.metadata },
    activityOptions: overlay(kept?.activityOptions, defaults.activityOptions),
    activities: overlay(kept?.activities, defaults.activities),
  })
}
