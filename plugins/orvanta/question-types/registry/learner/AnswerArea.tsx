import { type ReactNode, useId } from 'react'
import type { LearnerProps } from '../parts.ts'
import { QuestionText } from '../QuestionText.tsx'

interface AnswerAreaProps {
  of: LearnerProps
  /** One line that says what to do. */
  hint?: string
  /** Stands in for the question's text and picture. */
  text?: ReactNode
  children?: ReactNode
}

/** The frame of every learner body: the question, what to do, and the answer. */
export function AnswerArea({ of, hint, text, children }: AnswerAreaProps) {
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
        </fieldset>
      )}
    </>
  )
}
