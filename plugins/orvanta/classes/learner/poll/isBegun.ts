import { type Answer, chosenIds } from '#question-types/rules/Answer.ts'
import { hasContent } from '#question-types/rules/plainText.ts'

/** Whether an answer holds anything of what its student has chosen, written or drawn. */
export function isBegun({ answer, answers = [], jsonAnswer, ...rest }: Answer): boolean {
  const hasPart = answers.some((part) => part.answer?.trim() || chosenIds(part).length > 0)
  return hasContent(answer) || chosenIds(rest).length > 0 || hasPart || Boolean(jsonAnswer)
}
