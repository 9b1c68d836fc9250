/*
 * Stands in for the builder of a question whose type isn't supported. The same warning serves as
 * the editing and the read-only body, and nothing here changes the question.
 */
import '../../registry/builder/builder.css'
import { Unsupported } from '#assessment/model/QuestionTypes.ts'
import { QuestionMenu } from '../../registry/builder/GenericQuestionFooter.tsx'
import type { FooterProps } from '../../registry/parts.ts'

export { default as BuilderBody, default as ReadOnlyBody } from './LearnerBody.tsx'

/**
 * The usual parts aren't re-exported here, so the two texts are set to null by name.
 */
export const BuilderText = null
export const ReadOnlyText = null

export function BuilderHeader() {
  return (
    <div className="ovab-question-header">
      <b>{Unsupported.name}</b>
    </div>
  )
}

/** The question can still be moved and deleted. */
export function BuilderFooter({ actions, renderAction }: FooterProps) {
  return (
    <div className="ovab-question-footer">
      {actions}
      <QuestionMenu renderAction={renderAction} />
    </div>
  )
}
