/*
 * Puts together the builder parts of the short answer: the usual ones, a header with the items for
 * case and length, and a body that edits the accepted answers as plain text. The header is created
 * with its score turned off.
 */
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { OVABQuestionHeaderCaseSensitive, OVABQuestionHeaderMaxChars } from '../../registry/builder/headerItems.tsx'
import type { BuilderProps } from '../../registry/parts.ts'
import { AcceptedAnswers } from './AcceptedAnswers.tsx'

export * from '../../registry/builder/usualParts.tsx'
export { ReadOnlyBody } from './AcceptedAnswers.tsx'

export const BuilderHeader = createABQuestionHeader(ShortAnswerHeader, { showScore: false })

export function BuilderBody(props: BuilderProps) {
  return <AcceptedAnswers of={props} field="plain" />
}

function ShortAnswerHeader(props: BuilderProps) {
  return (
    <>
      <OVABQuestionHeaderCaseSensitive {...props} />
      <OVABQuestionHeaderMaxChars {...props} />
    </>
  )
}
