import './fill-blank.css'
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { getOptionPrefix } from '../../registry/labels.ts'

interface BlankViewProps {
  index: number
  text: string
  isSelected?: boolean
  isFaulty?: boolean
  /** Without it the blank is only shown. */
  onBlankSelect?: (index: number) => void
}

/** A blank as the teacher sees it in the text: its letter and its words. */
export function BlankView({ index, text, isSelected, isFaulty, onBlankSelect }: BlankViewProps) {
  const letter = getOptionPrefix(index)
  const className = clsx('ov-blank-view', !text && 'mod-empty', isFaulty && 'mod-faulty')
  const content = (
    <>
      <b>{letter}</b> {text}
    </>
  )
  if (!onBlankSelect) return <span className={className}>{content}</span>
  const name = stringFormat(lang.assessmentQuestionFillBlank.blank, letter)
  return (
    <button
      type="button"
      className={className}
      aria-label={`${name} ${text}`}
      aria-pressed={isSelected}
      onClick={() => onBlankSelect(index)}
    >
      {content}
    </button>
  )
}
