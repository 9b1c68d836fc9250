/*
 * Draws the options of a question as a list to read, not to answer. The flags decide whether the
 * right options are marked and whether the others are left out.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import type { QuestionOption } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { ReadOnlyFlags } from '../parts.ts'
import { OptionText } from '../QuestionText.tsx'

interface ReadOnlyOptionsProps extends Pick<ReadOnlyFlags, 'showAnswerKeys' | 'hideNonAnswerKeys'> {
  options: readonly QuestionOption[]
  /** What stands before an option; without it, an empty circle. */
  labelOf?: (index: number) => ReactNode
  placeholder?: string
  /** Side by side, as far as there is room. */
  isInline?: boolean
}

export function ReadOnlyOptions({
  options,
  labelOf,
  placeholder,
  isInline,
  showAnswerKeys,
  hideNonAnswerKeys,
}: ReadOnlyOptionsProps) {
  return (
    <ol className={clsx('ov-read-only-options', isInline && 'mod-inline')}>
      {options.map((option, index) => {
        // Without `showAnswerKeys` no option counts as a key, so nothing in the list gives the
        // answer away.
        const isKey = showAnswerKeys && option.correct
        // Hiding needs both flags. With `hideNonAnswerKeys` alone the whole list stays. `index`
        // still counts the hidden options: if only the third of three is right, `labelOf` gets 2
        // for it, not 0.
        if (showAnswerKeys && hideNonAnswerKeys && !isKey) return null
        const label = labelOf ? labelOf(index) : <i className={clsx('ov-radio-mark', isKey && 'mod-on')} />
        return (
          <li key={option.id} className={clsx('ov-assessment-answer-option readonly', isKey && 'mod-correct')}>
            {label && <b>{label}</b>}
            <OptionText option={option} placeholder={placeholder} />
            {isKey && <KeyMark />}
          </li>
        )
      })}
    </ol>
  )
}

/**
 * The check is drawn by a class and has no text, so the role and the label are what a screen
 * reader gets.
 */
export function KeyMark() {
  return <span className="ov-key-mark p-icon-check" role="img" aria-label={lang.assessmentQuestion.correct} />
}

/** The room for an answer that isn't given here. */
export function AnswerSpace({ children }: { children?: ReactNode }) {
  return <div className="ov-answer-space">{children}</div>
}
