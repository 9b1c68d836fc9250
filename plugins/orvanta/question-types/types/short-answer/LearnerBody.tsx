/*
 * Lets a learner type a short answer into a textarea that grows with its text but holds no line
 * breaks. The text lives in `currentAnswer`: each change is joined to one line and reported, and
 * comes back as a prop to be counted and measured.
 */
import clsx from 'clsx'
import { type KeyboardEvent, useId, useLayoutEffect, useRef } from 'react'
import { joinLines } from '#foundation/formulas/joinLines.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { typingProps } from '../../registry/learner/typingProps.ts'
import type { LearnerProps } from '../../registry/parts.ts'

/** An answer is one line of text, however many lines of the screen it takes. */
export default function LearnerBody(props: LearnerProps) {
  const { questionData, currentAnswer, allowAnswer, onAnswerChange } = props
  const field = useRef<HTMLTextAreaElement>(null)
  const { labels } = lang.activitylib
  const countId = useId()
  const text = currentAnswer.answer ?? ''
  // A limit of 0 or none gives no counter. With a limit of 20 and 23 characters typed, `left` is
  // -3: the text is marked as too long but not cut.
  const left = questionData.maxChars ? questionData.maxChars - text.length : undefined
  const isTooLong = left !== undefined && left < 0
  const typing = typingProps(props)
  // This handler replaces the one spread from `typing`, so it has to pass the event on.
  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Enter') event.preventDefault()
    typing.onKeyDown(event)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is as high as the text needs
  useLayoutEffect(() => {
    // Where the browser can size the field by its content, no height is set by hand.
    if (globalThis.CSS?.supports('field-sizing', 'content')) return
    const { style, offsetHeight, clientHeight } = field.current!
    // The old height has to go first: `scrollHeight` is never less than the visible height, so the
    // field would grow but not shrink. The borders are added back, so 60 of content with 42
    // outside and 40 inside gives 62px.
    style.height = ''
    style.height = `${field.current!.scrollHeight + offsetHeight - clientHeight}px`
  }, [text])
  return (
    <AnswerArea of={props} hint={labels.enterYourAnswer} typed={text}>
      {left !== undefined && (
        <p id={countId} className={clsx('characters-remaining help-block ov-num', isTooLong && 'error')}>
          {labels.charactersRemaining.generic} {left}
        </p>
      )}
      <textarea
        ref={field}
        rows={1}
        className="form-control ov-typed-answer mod-one-line"
        {...typing}
        onKeyDown={handleKeyDown}
        aria-label={labels.yourAnswerLbl}
        aria-describedby={left === undefined ? undefined : countId}
        aria-invalid={isTooLong}
        placeholder={allowAnswer ? lang.assessmentQuestionShortAnswer.studentResponsePlaceholder : ''}
        value={text}
        onChange={({ target }) => onAnswerChange({ answer: joinLines(target.value) })}
      />
    </AnswerArea>
  )
}
