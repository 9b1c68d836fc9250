import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { numberSigns } from '#foundation/locale/numberSigns.ts'
import { defaultContent } from '#question-types/rules/defaultContent.ts'
import { fitToType } from '#question-types/rules/fitToType.ts'
import { mapOptions } from '#question-types/rules/options.ts'
import { plainText } from '#question-types/rules/plainText.ts'
import { toNumberKey } from '#question-types/rules/toNumberKey.ts'
import { labelledOptions } from '#question-types/rules/trueFalseSets.ts'
import type { Question } from '../model/Question.ts'
import { findQuestionMeta, NumberAnswer, TrueFalse } from '../model/QuestionTypes.ts'
import { isTempId } from '../model/tempIds.ts'

/**
 * The question as one of another type. Its text stays; once it has been saved, its options and rows do too. Before, it gets
 * back those of `former`: the same question when it last was of that type.
 */
export function convertQuestionToType(question: Question, typeId: string, former?: Question): Question {
  const defaults = defaultContent(typeId)
  // To the teacher Math and Number are one type with a switch.
  const staysMath = findQuestionMeta(typeId)?.math && findQuestionMeta(question.activityType?.id)?.math
  const beginsAnew = isTempId(question.id) && !staysMath
  const kept = beginsAnew ? former : spellOut(question, typeId)
  const fresh = beginsAnew && former ? {} : defaults
  const hasSameText = beginsAnew && plainText(former?.instructions) === plainText(question.instructions)
  const overlay = <Part>(own: Part[] = [], others: Part[] = []) => [...own, ...others.slice(own.length)]
  return fitToType({
    ...defaults,
    ...question,
    // Its former text has the blanks.
    instructions: (hasSameText && former?.instructions) || question.instructions,
    activityType: { id: typeId, name: findQuestionMeta(typeId)?.name },
    // Without one, its points go to its accepted answers.
    scoringOptionCode: question.scoringOptionCode,
    // It counts characters in one type, and words in another.
    maxLength: undefined,
    // Only a match list shows these two switches.
    metadata: { ...question.metadata, randomOptions: undefined, randomActivities: undefined, ...defaults.metadata },
    activityOptions: overlay(kept?.activityOptions, fresh.activityOptions),
    activities: overlay(kept?.activities, fresh.activities),
  })
}

/** Only true/false and Number questions keep their answers in one form for all languages. Elsewhere they stand as written. */
function spellOut(question: Question, typeId: string): Question {
  if (question.activityType?.id === TrueFalse.id) return { ...question, activityOptions: labelledOptions(question) }
  const [was, becomes] = [question.activityType?.id, typeId].map((id) => id === NumberAnswer.id)
  if (was === becomes) return question
  return mapOptions(question, ({ optionText = '', language }) => ({
    optionText: becomes ? toNumberKey(optionText, numberSigns(language)) : formatNumber(optionText),
    language: undefined,
  }))
}
