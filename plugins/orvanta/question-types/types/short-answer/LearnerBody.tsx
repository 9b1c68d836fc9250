import clsx from 'clsx'
import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { typingProps } from '../../registry/learner/typingProps.ts'
import type { LearnerProps } from '../../registry/parts.ts'

export default function LearnerBody(props: LearnerProps) {
  const { questionData, currentAnswer, allowAnswer, onAnswerChange } = props
  const { labels } = lang.activitylib
  const countId = useId()
  const text = currentAnswer.answer ?? ''
  const left = questionData.maxChars ? questionData.maxChars - text.length : undefined
  const isTooLong = left !== undefined && left < 0
  return (
    <AnswerArea of={props} hint={labels.enterYourAnswer}>
      {left !== undefined && (
        <p id={countId} className={clsx('characters-remaining help-block ov-num', isTooLong && 'error')}>
          {labels.charactersRemaining.generic} {left}
        </p>
      )}
      <input
        className="form-control ov-typed-answer"
        {...typingProps(props)}
        aria-label={labels.yourAnswerLbl}
        aria-describedby={left === undefined ? undefined : countId}
        aria-invalid={isTooLong}
        placeholder={allowAnswer ? lang.assessmentQuestionShortAnswer.studentResponsePlaceholder : ''}
        value={text}
        onChange={({ target }) => onAnswerChange({ answer: target.value })}
      />
    </AnswerArea>
  )
}
