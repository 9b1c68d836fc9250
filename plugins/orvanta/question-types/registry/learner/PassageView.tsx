import './passage.css'
import { useState } from 'react'
import type { Passage } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'

interface PassageViewProps {
  passage: Passage
  /** Left out, it starts open and follows its own button. */
  isOpen?: boolean
  onToggle?: () => unknown
}

/** The text to read for a question, under a title that opens and closes it. */
export function PassageView({ passage, isOpen, onToggle }: PassageViewProps) {
  const [isOwnOpen, setOwnOpen] = useState(true)
  const isShown = isOpen ?? isOwnOpen
  const handleClick = () => {
    setOwnOpen(!isShown)
    onToggle?.()
  }
  return (
    <div className="ov-question-passage">
      <button type="button" className="ov-question-passage__title" aria-expanded={isShown} onClick={handleClick}>
        <span className="ov-grow">{passage.title || lang.assessmentQuestion.passage}</span>
        <span className={isShown ? 'p-icon-caret-up' : 'p-icon-caret-down'} aria-hidden="true" />
      </button>
      {isShown && <SanitizedHtml isBlock wrapperCls="ov-question-passage__text" text={passage.passageText} />}
    </div>
  )
}
