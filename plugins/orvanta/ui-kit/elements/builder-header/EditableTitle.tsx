import clsx from 'clsx'
import { type KeyboardEvent, memo, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { useHeld } from '../inputs/useHeld.ts'

export interface EditableTitleProps {
  title?: string
  /** Told of the new title; it holds once the owner passes it back. */
  onTitleDidChange?: (title: string) => unknown
  placeholderTxt?: string
  canEditTitle?: boolean
  /** An emptied title becomes the placeholder's text. */
  usePlaceholderWhenEmpty?: boolean
  /** Of a part of the document. */
  isPart?: boolean
  /** By default what every kind of record can keep. */
  maxLength?: number
}

/** A document's title, which can be changed in its place. */
export const EditableTitle = memo(function EditableTitle({
  title = '',
  onTitleDidChange,
  placeholderTxt = lang.core.header.untitled,
  canEditTitle = false,
  usePlaceholderWhenEmpty = false,
  isPart = false,
  maxLength = 255,
}: EditableTitleProps) {
  const [given, setGiven] = useState(title)
  const [newTitle, setNewTitle] = useState(title)
  const [inputFocused, setInputFocused] = useState(false)
  const isCancelled = useRef(false)
  if (given !== title) {
    setGiven(title)
    // A name that comes from elsewhere replaces none that is being typed.
    if (!inputFocused || newTitle === given) setNewTitle(title)
  }

  const handleKeyUp = ({ key, currentTarget }: KeyboardEvent<HTMLInputElement>) => {
    if (key !== 'Enter' && key !== 'Escape') return
    isCancelled.current = key === 'Escape'
    currentTarget.blur()
  }
  const handleBlur = () => {
    setInputFocused(false)
    if (isCancelled.current) setNewTitle(title)
    else if (newTitle !== title) commit()
    isCancelled.current = false
  }
  const commit = () => {
    const isReplaced = usePlaceholderWhenEmpty && !newTitle.trim()
    const text = isReplaced ? placeholderTxt : newTitle
    if (isReplaced) setNewTitle(text)
    if (text !== title) onTitleDidChange?.(text)
  }
  useHeld(inputFocused && newTitle !== title, commit)

  const Heading = isPart ? 'h2' : 'h1'
  return (
    <div className="editable-title">
      <Heading
        className={clsx(
          'editable-title__doc-title',
          !newTitle && 'editable-title__doc-title--untitled',
          inputFocused && 'editable-title__doc-title--hidden',
          !canEditTitle && 'editable-title__doc-title--inline',
        )}
      >
        {newTitle || title || placeholderTxt}
      </Heading>
      {canEditTitle && (
        <input
          type="text"
          className="editable-title__title-input"
          value={newTitle}
          size={Math.max(1, newTitle.length)}
          aria-label={lang.elementBuilderHeader.rename}
          data-tooltip={lang.elementBuilderHeader.rename}
          placeholder={placeholderTxt}
          maxLength={maxLength}
          onFocus={() => setInputFocused(true)}
          onChange={(event) => setNewTitle(event.target.value)}
          onKeyUp={handleKeyUp}
          onBlur={handleBlur}
        />
      )}
    </div>
  )
})
