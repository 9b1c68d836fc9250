import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { QuestionArea } from '../../registry/builder/fields.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { QuestionText } from '../../registry/QuestionText.tsx'
import { ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { labelledOptions } from '../../rules/trueFalseSets.ts'
import { TrueFalseAnswers } from './TrueFalseAnswers.tsx'

export { GenericQuestionFooter as BuilderFooter } from '../../registry/builder/GenericQuestionFooter.tsx'

export const BuilderHeader = createABQuestionHeader()

export function BuilderBody(props: BuilderProps) {
  return (
    <>
      <QuestionArea {...props} />
      <TrueFalseAnswers {...props} />
    </>
  )
}

export function ReadOnlyBody({ questionData, showAnswerKeys }: ReadOnlyProps) {
  return (
    <>
      <QuestionText question={questionData} />
      <ReadOnlyOptions options={labelledOptions(questionData)} showAnswerKeys={showAnswerKeys} />
    </>
  )
}
