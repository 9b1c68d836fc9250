import type { Store } from '../../store/Store.ts'
import type { Entry } from '../drive/core/Entry.ts'

export interface NoteComponent {
  id: string
  type: string
  blob: { content: string }
}

/** A section, or a page in one. */
export interface Note {
  id: string
  /** None for a section. */
  sectionId: string | null
  /** Among its siblings, from 1. */
  position: number
  name: string
  components: NoteComponent[]
}

/** Each section, followed by its pages. */
export function listNotes(db: Store, notebook: Entry): Note[] {
  return db
    .all<Omit<Note, 'components'> & { components: string }>(
      `SELECT note.id, note.section_id AS sectionId, note.position, note.name, note.components
       FROM note LEFT JOIN note section ON section.id = note.section_id WHERE note.entry_id = ?
       ORDER BY coalesce(section.position, note.position), note.section_id IS NOT NULL, note.position`,
      notebook.linkTo ?? notebook.id,
    )
    .map((row) => ({ ...row, components: JSON.parse(row.components) }))
}

/** Of all pages in the notebooks among these entries, whose ids are a JSON list. */
export function countNoteBytes(db: Store, entryIds: string): number {
  const sql = `SELECT total(octet_length(components)) FROM note
    WHERE entry_id IN (SELECT value FROM json_each(?))`
  return db.value<number>(sql, entryIds)!
}

/** What a page or section counts beside its text: each change of a notebook goes through all of them. */
const LETTERS_OF_NOTE = 400

/** In characters, so that notes in Chinese have as much room as any. */
export function countLetters(db: Store, { id }: Entry): number {
  const sql = 'SELECT total(length(components) + ?) FROM note WHERE entry_id = ?'
  return db.value<number>(sql, LETTERS_OF_NOTE, id)!
}

export function writeNote(db: Store, notebook: Entry, { id, sectionId, position, name, components }: Note): void {
  db.run(
    `INSERT INTO note (id, entry_id, section_id, position, name, components) VALUES (?, ?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET name = excluded.name, components = excluded.components`,
    ...[id, notebook.id, sectionId, position, name, JSON.stringify(components)],
  )
}

/** Makes these the pages of a section, or without one the sections, in this order. */
export function arrange(db: Store, sectionId: string | null, notes: readonly Note[]): void {
  for (const [index, { id }] of notes.entries()) {
    db.run('UPDATE note SET section_id = ?, position = ? WHERE id = ?', sectionId, index + 1, id)
  }
}

export function childrenOf(notes: readonly Note[], sectionId: string | null): Note[] {
  return notes.filter((note) => note.sectionId === sectionId)
}

export function noteToWire({ id, sectionId, position: ordinal, name, components }: Note) {
  if (!sectionId) return { id, ordinal, name, type: 'NOTE_SECTION' }
  return { id, ordinal, name, type: 'NOTE', segment: { id: sectionId }, components }
}
