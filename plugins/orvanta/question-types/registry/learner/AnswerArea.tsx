import { type ReactNode, useId } from 'react'
import { explainNumber } from '#foundation/locale/readNumber.ts'
import type { LearnerProps } from '../parts.ts'
import { QuestionText } from '../QuestionText.tsx'

interface AnswerAreaProps {
  of: LearnerProps
  /** One line that says what to do. */
  hint?: string
  /** Stands in for the question's text and picture. */
  text?: ReactNode
  /** An answer that is typed, in which a number may be meant otherwise than the page reads it. */
  typed?: string
  children?: ReactNode
}

/** The frame of every learner body: the question, what to do, and the answer. */
export function AnswerArea({ of, hint, text, typed, children }: AnswerAreaProps) {
  const { questionData, allowAnswer, aboveAnswer, renderOptions = true } = of
  const hintId = useId()
  return (
    <>
      {text === undefined ? <QuestionText question={questionData} /> : text}
      {aboveAnswer}
      {renderOptions && (
        <fieldset className="question-response" aria-labelledby={hint && hintId}>
          {hint && (
            <p id={hintId} className="ov-muted" hidden={!allowAnswer}>
              {hint}
            </p>
          )}
          {children}
          {typed !== undefined && (
            <p className="help-block ov-num" role="status">
              {allowAnswer && explainNumber(typed)}
            </p>
          )}
        </fieldset>
      )}
    </>
  )
}
