/*
 * Supplies the teacher's and the read-only parts of an essay question: a header item for the word
 * limit, a builder body that draws nothing, and space for the answer.
 */
import { lang } from '#foundation/locale/lang.ts'
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { OVABQuestionHeaderMaxChars } from '../../registry/builder/headerItems.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { AnswerSpace } from '../../registry/read-only/ReadOnlyOptions.tsx'

export { NoFeedBackFooter as BuilderFooter } from '../../registry/builder/GenericQuestionFooter.tsx'
export * from '../../registry/builder/usualParts.tsx'

export const BuilderHeader = createABQuestionHeader(EssayHeader)
export const BuilderBody = () => null

/**
 * Stands for seven empty lines; the numbers serve as React keys, so they must differ.
 */
const LINES = [1, 2, 3, 4, 5, 6, 7]

export function ReadOnlyBody({ showAnswerable, showAnswerPlaceholder }: ReadOnlyProps) {
  const placeholder = lang.assessmentQuestionEssay.studentResponsePlaceholder
  // Without showAnswerable the placeholder text is all there is. With it the lines are drawn, and
  // the placeholder stands above them only if showAnswerPlaceholder is set.
  if (!showAnswerable) return <AnswerSpace>{placeholder}</AnswerSpace>
  return (
    <div className="answer-print-lines">
      {showAnswerPlaceholder && <p className="ov-muted">{placeholder}</p>}
      {LINES.map((line) => (
        <div key={line} />
      ))}
    </div>
  )
}

function EssayHeader(props: BuilderProps) {
  return <OVABQuestionHeaderMaxChars {...props} labelText={lang.assessmentQuestionEssay.maxWordsLabel} />
}
