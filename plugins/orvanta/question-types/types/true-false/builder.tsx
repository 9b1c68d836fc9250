/*
 * Supplies the builder parts of the true-false question, and prints its labelled options with the
 * right one shown only if the flag asks for it.
 */
import type { ReadOnlyProps } from '../../registry/parts.ts'
import { ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { labelledOptions } from '../../rules/trueFalseSets.ts'

export * from '../../registry/builder/usualParts.tsx'
export { TrueFalseAnswers as BuilderBody } from './TrueFalseAnswers.tsx'

export function ReadOnlyBody({ questionData, showAnswerKeys }: ReadOnlyProps) {
  return <ReadOnlyOptions options={labelledOptions(questionData)} showAnswerKeys={showAnswerKeys} />
}
