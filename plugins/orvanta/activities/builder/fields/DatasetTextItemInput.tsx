/*
 * Edits a cell's text on one line and defines the props that the multi-line field shares. Input
 * passes through the optional character filter, then through cutText, and only the result reaches
 * onChange.
 */
import clsx from 'clsx'
import type { KeyboardEventHandler } from 'react'
import { cutText } from './cutText.ts'
import { WarningMark } from './WarningMark.tsx'

export interface DatasetTextProps {
  /**
   * Null and undefined both show as an empty field.
   */
  value?: string | null
  label: string
  placeholder?: string
  valid?: boolean
  warningTooltip?: string
  characterLimit?: number | null
  /**
   * Hides the field but keeps it mounted; left out, the field is shown.
   */
  displayMode?: 'NONE'
  onChange: (text: string) => void
}

export interface DatasetTextItemInputProps extends DatasetTextProps {
  /** The small letters that it takes, in either case. */
  charset?: string | null
  onKeyUp?: KeyboardEventHandler
}

/** The text of a cell, on one line. */
export function DatasetTextItemInput(props: DatasetTextItemInputProps) {
  const { value, label, placeholder, valid = true, charset, characterLimit, displayMode, onChange, onKeyUp } = props
  const handleChange = (typed: string) => {
    // Letters are compared in lower case but keep the case they were typed in: with the charset
    // "abc", "Ab1" becomes "Ab". Filtering before the cut keeps refused characters from using up
    // the limit. A null or empty charset lets everything through.
    const allowed = charset ? [...typed].filter((letter) => charset.includes(letter.toLowerCase())).join('') : typed
    onChange(cutText(allowed, characterLimit, value ?? ''))
  }
  return (
    <div className="dataset-text-item" hidden={displayMode === 'NONE'}>
      <input
        className={clsx('form-control dataset-text-item-input', !valid && 'invalid')}
        dir="auto"
        aria-label={label}
        aria-invalid={!valid}
        value={value ?? ''}
        {...{ placeholder, onKeyUp }}
        onChange={({ target }) => handleChange(target.value)}
      />
      {!valid && <WarningMark tooltip={props.warningTooltip} />}
    </div>
  )
}
