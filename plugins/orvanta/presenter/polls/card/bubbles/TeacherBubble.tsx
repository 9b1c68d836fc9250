/*
 * Shows a teacher's note, or the field in which it is being written. The text in the field comes
 * from the bubble and each change goes to the canvas state, which hands back a new bubble; nothing
 * is kept here. Leaving the field stores the words, while Escape closes the note.
 */
import clsx from 'clsx'
import { type KeyboardEvent, useLayoutEffect, useRef } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { FittedCard } from '../../FittedCard.tsx'
import { IconButton } from '../../IconButton.tsx'
import { hasPicture } from '../model/BubbleRecord.ts'
import { DRAWING_SIZE } from './answerKinds.tsx'
import type { BubbleProps } from './Bubble.tsx'
import { BubbleNames, BubblePicture, BubbleText } from './parts.tsx'

/** A teacher's note: words, a picture or a drawing. */
export function TeacherBubble(props: BubbleProps) {
  // The editor takes the place of the whole bubble, so the teacher's name is not drawn under it.
  if (props.displayMode === 'edit') return <NoteEditor {...props} />
  return (
    <>
      <NoteContent {...props} />
      {props.showNames && <BubbleNames names={[lang.pollingCard.teacher]} />}
    </>
  )
}

function NoteContent({ bubble, canvas }: BubbleProps) {
  const { value, card } = bubble
  // A picture comes before a card, and a card is drawn only where the note has no words.
  if (hasPicture(bubble)) return <BubblePicture value={value} />
  if (card && !value?.text) return <FittedCard card={card} {...DRAWING_SIZE} />
  return <BubbleText text={value?.text ?? ''} onShowMore={() => canvas.openPanel('preview', bubble)} />
}

function NoteEditor({ bubble, canvas }: BubbleProps) {
  const field = useRef<HTMLTextAreaElement>(null)
  const text = bubble.value?.text ?? ''
  const { editTextPlaceholder } = lang.pollingCard
  // Runs once, when the editor appears. Moving the start of the selection to the end of the text
  // puts the cursor behind the last character.
  useLayoutEffect(() => {
    const element = field.current!
    element.focus({ preventScroll: true })
    element.selectionStart = element.value.length
  }, [])
  // Without a dependency list this runs after every render, so the height follows the text.
  useLayoutEffect(() => {
    const element = field.current!
    // scrollHeight is not less than the element's own height, so without this reset the field
    // could grow but not shrink.
    element.style.height = ''
    // An even height with 2 to spare: a scrollHeight of 45 gives 2 * 23 + 2 = 48.
    element.style.height = `${2 * Math.round(element.scrollHeight / 2) + 2}px`
  })
  const handleKeyDown = ({ key }: KeyboardEvent) => key === 'Escape' && canvas.closeNote()
  return (
    <div className={clsx('bubble-edit-area', text && 'hasText')}>
      {!text && !DesktopBridge.isDesktopApp() && (
        <IconButton
          look="select-file p-icon-photo"
          label={lang.pollingCard.bubble.searchForImages}
          onClick={() => canvas.openPanel('attachment', bubble)}
        />
      )}
      <textarea
        ref={field}
        className="bubble-textarea"
        rows={1}
        dir="auto"
        aria-label={editTextPlaceholder}
        placeholder={editTextPlaceholder}
        value={text}
        onChange={({ target }) => canvas.onBubbleInputChange(target.value)}
        onKeyDown={handleKeyDown}
        onBlur={canvas.saveNote}
      />
      {!text && (
        <IconButton
          look="scribble-button p-icon-pen-scribble"
          label={lang.presenter.pollCanvas.draw}
          onClick={() => canvas.openPanel('scribble', bubble)}
        />
      )}
    </div>
  )
}
