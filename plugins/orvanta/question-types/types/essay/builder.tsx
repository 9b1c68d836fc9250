import { lang } from '#foundation/locale/lang.ts'
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { OVABQuestionHeaderMaxChars } from '../../registry/builder/headerItems.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { QuestionText } from '../../registry/QuestionText.tsx'
import { AnswerSpace } from '../../registry/read-only/ReadOnlyOptions.tsx'

export { QuestionArea as BuilderBody } from '../../registry/builder/fields.tsx'
export { NoFeedBackFooter as BuilderFooter } from '../../registry/builder/GenericQuestionFooter.tsx'

export const BuilderHeader = createABQuestionHeader(EssayHeader)

const LINES = [1, 2, 3, 4, 5, 6, 7]

export function ReadOnlyBody({ questionData, showAnswerable, showAnswerPlaceholder }: ReadOnlyProps) {
  const placeholder = lang.assessmentQuestionEssay.studentResponsePlaceholder
  return (
    <>
      <QuestionText question={questionData} />
      {showAnswerable ? (
        <div className="answer-print-lines">
          {showAnswerPlaceholder && <p className="ov-muted">{placeholder}</p>}
          {LINES.map((line) => (
            <div key={line} />
          ))}
        </div>
      ) : (
        <AnswerSpace>{placeholder}</AnswerSpace>
      )}
    </>
  )
}

function EssayHeader(props: BuilderProps) {
  return <OVABQuestionHeaderMaxChars {...props} labelText={lang.assessmentQuestionEssay.maxWordsLabel} />
}
