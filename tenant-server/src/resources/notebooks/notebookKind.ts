/*
 * Tells the drive how to show, copy, list and remove the notes that belong to a notebook entry.
 * Notes are rows of their own, so each of these has to reach them by the entry's id.
 */
import { findUser } from '../../auth/users.ts'
import { withoutOutsideMedia } from '../../richText/outsideMedia.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import type { Kind } from '../drive/core/Kind.ts'
import { withDate } from '../saves/lastSaves.ts'
import { listNotes, type Note, noteToWire, writeNote } from './records.ts'

export const notebookKind: Kind = {
  describe: (reader, entry) => ({
    notes: readNotes(reader, entry).map((note) => withDate(reader.db, noteToWire(note))),
  }),
  // `listNotes` gives each section before its pages, so `sectionId` holds the new id of the
  // section whose pages follow. In any other order pages would land in the wrong section.
  copy({ db, newId }, original, copy) {
    let sectionId: string | null = null
    for (const note of listNotes(db, original)) {
      const id = newId()
      writeNote(db, copy, { ...note, id, sectionId: note.sectionId && sectionId })
      if (!note.sectionId) sectionId = id
    }
  },
  // The condition is 0 for a section and 1 for a page, so sections come first.
  rows: ({ id }) => [['note', 'entry_id = ? ORDER BY section_id IS NOT NULL', id]],
  remove: ({ db }, entry) => void db.run('DELETE FROM note WHERE entry_id = ?', entry.id),
}

/** Students paste into their notes what they like. Whoever else reads them gets no pictures from outside the school. */
function readNotes({ db, user }: Reader, entry: Entry): Note[] {
  // Unchanged for the author, and where the author is missing or no student.
  const notes = listNotes(db, entry)
  const { authorId } = entry
  if (!authorId || authorId === user?.id || findUser(db, authorId)?.type !== 'STUDENT') return notes
  const toShown = ({ blob, ...component }: Note['components'][number]) => ({
    ...component,
    blob: { ...blob, content: withoutOutsideMedia(blob.content) },
  })
  return notes.map((note) => ({ ...note, components: note.components.map(toShown) }))
}
