import clsx from 'clsx'
import { type KeyboardEvent, type MouseEvent, memo, useEffect, useRef, useState } from 'react'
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
  /** It has the focus at first: what is typed becomes the name. */
  startsSelected?: boolean
  /** After the new title has been told. */
  onEnter?: () => void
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
  startsSelected = false,
  onEnter,
  isPart = false,
  maxLength = 255,
}: EditableTitleProps) {
  const [given, setGiven] = useState(title)
  const [newTitle, setNewTitle] = useState(title)
  const [inputFocused, setInputFocused] = useState(false)
  const isCancelled = useRef(false)
  const input = useRef<HTMLInputElement>(null)
  useEffect(() => {
    if (startsSelected) input.current?.focus()
  }, [startsSelected])
  if (given !== title) {
    setGiven(title)
    // A name that comes from elsewhere replaces none that is being typed.
    if (!inputFocused || newTitle === given) setNewTitle(title)
  }

  const handleKeyUp = ({ key, currentTarget }: KeyboardEvent<HTMLInputElement>) => {
    if (key !== 'Enter' && key !== 'Escape') return
    isCancelled.current = key === 'Escape'
    currentTarget.blur()
    if (key === 'Enter') onEnter?.()
  }
  /** The first press selects the old name as a whole; the next one places the caret. */
  const handleMouseDown = (event: MouseEvent<HTMLInputElement>) => {
    if (document.activeElement === event.currentTarget) return
    event.preventDefault()
    event.currentTarget.focus()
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
          ref={input}
          type="text"
          className="editable-title__title-input"
          value={newTitle}
          size={Math.max(1, newTitle.length)}
          aria-label={lang.elementBuilderHeader.rename}
          data-tooltip={lang.elementBuilderHeader.rename}
          placeholder={placeholderTxt}
          maxLength={maxLength}
          onMouseDown={handleMouseDown}
          onFocus={(event) => {
            event.currentTarget.select()
            setInputFocused(true)
          }}
          onChange={(event) => setNewTitle(event.target.value)}
          onKeyUp={handleKeyUp}
          onBlur={handleBlur}
        />
      )}
    </div>
  )
})
