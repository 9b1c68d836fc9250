import { useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { registerPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { type Collaborator, othersAmong } from '../carousel/CollaboratorAvatarList.tsx'
import { NotesField } from './NotesField.tsx'
import { Panel } from './Panel.tsx'

interface CardNotesPanelProps {
  card: Card
  /** Who holds the card's notes. */
  holder?: Collaborator
  /** This page doesn't hold them, or not yet. */
  readOnly: boolean
  isLocalApp: boolean
  /** With the notes from which these were made: a co-editor who was away may have changed the card's meanwhile. */
  onChange: (cardId: string, notes: string, seen: string) => unknown
  onCancel: () => unknown
}

/** The teacher's notes on the selected card, saved as they are typed. */
export default function CardNotesPanel({
  card,
  holder,
  readOnly,
  isLocalApp,
  onChange,
  onCancel,
}: CardNotesPanelProps) {
  const title = lang.lesson.builder.header.cardNotes
  const texts = lang.lesson.builder.notes
  const [other] = othersAmong(holder && [holder])
  const field = useRef<RichTextField>(null)
  const { id } = card
  const notes = card.notes ?? ''
  const seen = useRef({ id, notes })
  useEffect(() => {
    const isTaken = seen.current.id !== id || field.current?.getData() === notes
    if (isTaken) seen.current = { id, notes }
  }, [id, notes])
  const handleChange = (written: string) => {
    const { notes: before } = seen.current
    seen.current = { id, notes: written }
    onChange(id, written, before)
  }
  // What was typed last also goes out when the page is left.
  useEffect(() => registerPendingChanges(() => field.current?.reportWaiting()), [])
  return (
    <Panel title={title} onCancel={onCancel}>
      {other && (
        <p className="alert alert-warning p-icon-lock">{stringFormat(texts.heldBy, formatUserFullname(other))}</p>
      )}
      {readOnly ? (
        <SanitizedHtml isBlock text={card.notes ?? ''} />
      ) : (
        <NotesField
          ref={field}
          key={card.id}
          aria-label={title}
          placeholder={texts.placeholder}
          value={card.notes}
          // The shell may ask at any moment whether all is saved, and nobody else has to hear of each letter.
          changeTimeout={isLocalApp ? 0 : 400}
          disableAddResources={isLocalApp}
          onChange={(event) => handleChange(event.getData())}
        />
      )}
    </Panel>
  )
}
