/*
 * Gives the bank's panels their wording. Texts are functions, so `lang` is read at each call
 * rather than once on import.
 */
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { countText as countIn } from '../builder/tree/countText.ts'
import { findQuestionMeta, Unsupported } from '../model/QuestionTypes.ts'

export const sharedTexts = () => lang.assessment.builder.forms.shared
export const answerTexts = () => lang.assessment.builder.forms.questionProperties.activities
export const passageTexts = () => lang.assessment.builder.forms.questionProperties.passages

/** Unlike the assessment builder, a bank tells Number from Math, and may hold a word seed. */
export function typeName(typeId?: string): string {
  const names: Record<string, string> = lang.assessment.builder.questionTypes
  const stored = Object.values(QUESTION_TYPES).find(({ id }) => id === typeId)
  // The id is first turned into a stored type's name, which is the key of the label. Without a
  // label the question type's own name is used, and `Unsupported` for an unknown id.
  return names[stored?.name ?? ''] ?? (findQuestionMeta(typeId) ?? Unsupported).name
}

export function countText(count: number): string {
  return countIn(count, lang.assessmentBuilder.counts.questions)
}
