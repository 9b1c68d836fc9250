/*
 * Edits a cell's text in a textarea that starts at one row and grows with its content. Typed text
 * is flattened to one paragraph and cut to the limit before it reaches onChange, and the owner's
 * new value then sets the height.
 */
import clsx from 'clsx'
import { useLayoutEffect, useRef } from 'react'
import { cutText } from './cutText.ts'
import type { DatasetTextProps } from './DatasetTextItemInput.tsx'
import { WarningMark } from './WarningMark.tsx'

/** The text of a cell: one paragraph, in a field that grows with it. */
export function DatasetTextArea(props: DatasetTextProps & { onBlur?: () => void }) {
  const { value, label, placeholder, valid = true, characterLimit, displayMode, onChange, onBlur } = props
  const area = useRef<HTMLTextAreaElement>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the text decides the height
  useLayoutEffect(() => {
    // Where CSS can size the field by its content, the script leaves the height alone.
    if (!area.current || CSS.supports('field-sizing', 'content')) return
    const { style } = area.current
    // scrollHeight is never less than the field's present height, so without this reset the field
    // could grow but not shrink.
    style.height = 'auto'
    style.height = `${area.current.scrollHeight + 2}px`
  }, [value])

  // A line break or a run of white space becomes one space: "red\n\nblue" gives "red blue". This
  // comes before the cut, so that dropped characters don't count towards the limit.
  const handleChange = (typed: string) => {
    // The words of pasted lines stay apart.
    onChange(cutText(typed.replace(/\s{2,}|\n/g, ' '), characterLimit, value ?? ''))
  }
  return (
    <div className="dataset-text-item" hidden={displayMode === 'NONE'}>
      <textarea
        ref={area}
        className={clsx('form-control dataset-text-area-input', !valid && 'invalid')}
        rows={1}
        dir="auto"
        aria-label={label}
        aria-invalid={!valid}
        value={value ?? ''}
        {...{ placeholder, onBlur }}
        onChange={({ target }) => handleChange(target.value)}
      />
      {!valid && <WarningMark tooltip={props.warningTooltip} />}
    </div>
  )
}
