/*
 * Turns typed text into a list of tags, shown as chips before the field and reported as one string
 * with commas. The tags are read anew from that string at each drawing; only the unfinished text
 * has a state of its own. Commas, Enter and leaving the field all go through end, which adds what
 * is accepted and leaves the rest in the field.
 */
import { type KeyboardEvent, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { roomForTags } from '#foundation/records/tagBounds.ts'
import { ChoiceChip } from '../../elements/choices/ChoiceChip.tsx'
import type { PickerProps } from './createOlderPicker.tsx'

export interface TagInputProps extends Omit<PickerProps, 'value' | 'onChange' | 'defaultRegion'> {
  /** The tags with commas between them. */
  value?: string | null
  /**
   * Gets the whole list after each change, not just the tag that was added or removed.
   */
  onChange?: (tags: string) => unknown
  /** Whether a typed text may become a tag; one that may not stays in the field. */
  accepts?: (tag: string) => boolean
}

/** Free tags, which may hold blanks. A comma, Enter or leaving the field ends one. */
export function TagInput({ ref, value, onChange, accepts = () => true, ...props }: TagInputProps) {
  const { placeholder = lang.drive.details.form.tagsPlaceholder, disabled, readOnly } = props
  const input = useRef<HTMLInputElement>(null)
  // Counts only while no value is given. A value of null is a given one and means no tags.
  const [own, setOwn] = useState('')
  const [typed, setTyped] = useState('')
  const tags = readTags((value === undefined ? own : value) ?? '')

  const report = (next: string[]) => {
    setOwn(next.join(','))
    onChange?.(next.join(','))
  }
  // Adds the accepted tags that are new and puts refused ones back into the field, before the
  // rest. A tag that is already there just leaves the field, without a report.
  const end = (text: string, rest = '') => {
    const ended = readTags(text)
    const added = ended.filter((tag) => accepts(tag) && !tags.includes(tag))
    setTyped([...ended.filter((tag) => !accepts(tag)), rest].join(' ').trim())
    if (added.length) report([...tags, ...added])
  }
  const handleInput = (text: string) => {
    // Everything before the last comma is finished, as in pasted text: 'a,b,c' ends a and b and
    // leaves c in the field.
    const comma = text.lastIndexOf(',')
    if (comma < 0) setTyped(text.trimStart())
    else end(text.slice(0, comma), text.slice(comma + 1))
  }
  const handleKeyDown = (event: KeyboardEvent) => {
    // In an empty field Backspace takes away the last tag.
    if (event.key === 'Backspace' && !typed && tags.length && !readOnly) report(tags.slice(0, -1))
    // Enter in an empty field passes on to whatever surrounds it. With text it is used up here, so
    // that ending a tag does not also submit a form.
    if (event.key !== 'Enter' || !typed) return
    event.preventDefault()
    event.stopPropagation()
    end(typed)
  }
  const remove = (tag: string) => {
    report(tags.filter((other) => other !== tag))
    // The removed chip takes its button along, so the focus goes back to the field.
    input.current?.focus()
  }
  return (
    <div
      ref={ref}
      className="ov-choice mod-multiple mod-tags"
      data-disabled={disabled || undefined}
      data-readonly={readOnly || undefined}
    >
      <div className="form-control ov-choice__field">
        {tags.map((tag) => (
          <ChoiceChip key={tag} text={tag} disabled={disabled || readOnly} onRemove={() => remove(tag)} />
        ))}
        <input
          {...props}
          ref={input}
          className="ov-choice__input"
          autoComplete="off"
          enterKeyHint="enter"
          placeholder={tags.length ? undefined : placeholder}
          maxLength={roomForTags(String(tags))}
          value={typed}
          onChange={({ target }) => handleInput(target.value)}
          onKeyDown={handleKeyDown}
          onBlur={() => end(typed)}
        />
      </div>
    </div>
  )
}

function readTags(text: string): string[] {
  // Trimmed before the Set, so 'a, a' is one tag. The first of equal tags keeps its place, and
  // empty parts drop out.
  return [...new Set(text.split(',').map((tag) => tag.trim()))].filter(Boolean)
}
