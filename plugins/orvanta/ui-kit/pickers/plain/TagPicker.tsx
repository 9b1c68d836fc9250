import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { roomForTags } from '#foundation/records/tagBounds.ts'
import { Multiselect, type MultiselectProps } from '../../elements/choices/Multiselect.tsx'
import { plainMessages } from './plainMessages.ts'

export interface TagPickerProps extends Omit<MultiselectProps, 'value' | 'onChange' | 'onCreate' | 'data'> {
  /** A list, or a text with commas between the tags. */
  value?: string | string[] | null
  onChange?: (tags: string[]) => unknown
}

/** Free tags of one word each. It keeps its own list until its owner gives another value. */
export function TagPicker({ value, onChange, ...props }: TagPickerProps) {
  const [held, setHeld] = useState({ value, tags: readTags(value) })
  if (held.value !== value) setHeld({ value, tags: readTags(value) })

  const report = (tags: string[]) => {
    setHeld({ value, tags })
    onChange?.(tags)
  }
  return (
    <Multiselect
      messages={{ ...plainMessages(), createNew: lang.elementPropertiesComponents.tagsMultiselect.createNew }}
      createOnBlur
      maxLength={roomForTags(String(held.tags))}
      {...props}
      value={held.tags}
      onChange={(tags) => report(tags as string[])}
      onCreate={(text) => report(addTag(held.tags, text))}
    />
  )
}

/** Several words become one entry with commas, which is several tags once it has been stored and read again. */
export function addTag(tags: string[], typed: string): string[] {
  const tag = typed
    .replace(/^[, ]+|[, ]+$/g, '')
    .trim()
    .replace(/[, ]+/g, ',')
  return tag && !tags.includes(tag) ? [...tags, tag] : tags
}

function readTags(value: TagPickerProps['value']): string[] {
  if (!value) return []
  return typeof value === 'string' ? value.split(',') : value
}
