import { QuestionArea } from '../../registry/builder/fields.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { QuestionText } from '../../registry/QuestionText.tsx'
import { ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { labelledOptions } from '../../rules/trueFalseSets.ts'
import { TrueFalseAnswers } from './TrueFalseAnswers.tsx'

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
