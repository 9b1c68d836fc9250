import type { Kind } from '../drive/core/Kind.ts'
import { withDate } from '../saves/lastSaves.ts'
import { listNotes, noteToWire, writeNote } from './records.ts'

export const notebookKind: Kind = {
  describe: ({ db }, entry) => ({ notes: listNotes(db, entry).map((note) => withDate(db, noteToWire(note))) }),
  copy({ db, newId }, original, copy) {
    let sectionId: string | null = null
    for (const note of listNotes(db, original)) {
      const id = newId()
      writeNote(db, copy, { ...note, id, sectionId: note.sectionId && sectionId })
      if (!note.sectionId) sectionId = id
    }
  },
  rows: ({ id }) => [['note', 'entry_id = ? ORDER BY section_id IS NOT NULL', id]],
  remove: ({ db }, entry) => void db.run('DELETE FROM note WHERE entry_id = ?', entry.id),
}
