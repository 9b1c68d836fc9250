import { z } from 'zod'
import { id, loadedOn } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import { isGone } from '../../store/isGone.ts'
import { denied } from '../classes/rights.ts'
import { addEntry, type NewEntry } from '../drive/core/addEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { entryName } from '../drive/fields.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { noteSave, refuseUnseen, type Seen, withDate } from '../saves/lastSaves.ts'
import { arrange, childrenOf, countLetters, listNotes, type Note, writeNote } from './records.ts'

/** Characters of a student's notebook. Each answer has all of it, and keeps others waiting. */
const LONGEST_OF_STUDENT = 2_000_000

const anyId = z.string().max(100).optional()

export const SENT_NOTE = z.object({
  id: anyId,
  lastUpdatedOn: loadedOn,
  name: entryName,
  type: z.enum(['NOTE', 'NOTE_SECTION']).default('NOTE'),
  segment: z.object({ id: anyId }).optional(),
  /** Only the text of the first is taken. Without any the page keeps its text. */
  components: z
    .array(z.object({ blob: z.object({ content: z.string().max(500_000).optional() }).optional() }))
    .max(100)
    .default([]),
})

export type SentNote = z.infer<typeof SENT_NOTE>

export const sentText = ({ components }: SentNote): string | undefined => components[0]?.blob?.content

export const NOTE_IN_NOTEBOOK = { notebookId: id, id }

export function addNotebook(actor: Actor, start: Omit<NewEntry, 'objectType'>, sectionName: string): Entry {
  const notebook = addEntry(actor, { ...start, objectType: 'NOTEBOOK', objectId: actor.newId() })
  saveNote(actor, notebook, { type: 'NOTE_SECTION', name: sectionName, components: [] })
  return notebook
}

/**
 * Stores one section or page, and touches no other. A known one keeps its place and its further components; any other,
 * also one that was deleted meanwhile, goes to the end of its section, or of the last.
 */
export function saveNote(actor: Actor, notebook: Entry, sent: SentNote, clean = cleanRichText): Note {
  const { db, newId } = actor
  const notes = listNotes(db, notebook)
  const sections = childrenOf(notes, null)
  const section =
    sent.type === 'NOTE' ? (sections.find(({ id }) => id === sent.segment?.id) ?? sections.at(-1)) : undefined
  const sectionId = section?.id ?? null
  const position = childrenOf(notes, sectionId).length + 1
  const before = notes.find(({ id }) => id === sent.id) ?? { id: newId(), sectionId, position, components: [] }
  const [first = { id: newId(), type: 'TEXT', blob: { content: '' } }, ...further] = before.components
  const written = sentText(sent)
  const content = written === undefined ? first.blob.content : clean(written)
  const components = before.sectionId ? [{ ...first, blob: { content } }, ...further] : []
  const note = { ...before, name: sent.name, components }
  db.together(() => {
    noteSave(actor, note.id, sent.lastUpdatedOn)
    const before = countLetters(db, notebook)
    writeNote(db, notebook, note)
    checkLength(actor, notebook, before)
    nameFiles(actor, notebook, findFileIds(content), { keep: true })
    updateEntry(actor, notebook)
  })
  return note
}

/** The copy follows its original. */
export function copyPage(actor: Actor, notebook: Entry, pageId: string, name: string): Note {
  return rearrange(actor, notebook, pageId, (page, siblings) => {
    if (!page.sectionId) throw denied()
    const copy = { ...page, id: actor.newId(), position: page.position + 1, name }
    writeNote(actor.db, notebook, copy)
    checkLength(actor, notebook)
    arrange(actor.db, page.sectionId, siblings.toSpliced(siblings.indexOf(page) + 1, 0, copy))
    return copy
  })
}

/** By one place. A page that is moved past its section's edge lands at the near end of the neighbour. */
export function moveNote(actor: Actor, notebook: Entry, noteId: string, step: 1 | -1): void {
  const { db } = actor
  rearrange(actor, notebook, noteId, (note, siblings, notes) => {
    const others = siblings.filter((sibling) => sibling !== note)
    const place = siblings.indexOf(note) + step
    if (siblings[place]) return arrange(db, note.sectionId, others.toSpliced(place, 0, note))
    const sections = childrenOf(notes, null)
    const neighbour = note.sectionId && sections[sections.findIndex(({ id }) => id === note.sectionId) + step]
    if (!neighbour) return
    const pages = childrenOf(notes, neighbour.id)
    arrange(db, note.sectionId, others)
    arrange(db, neighbour.id, step > 0 ? [note, ...pages] : [...pages, note])
  })
}

/** A section takes its pages along. The last one stays, and so does what has been written since it was `seen`. */
export function deleteNote(actor: Actor, notebook: Entry, noteId: string, seen?: readonly Seen[]): void {
  if (isGone(actor.db, 'note', noteId)) return
  const taken = listNotes(actor.db, notebook).filter(({ id, sectionId }) => id === noteId || sectionId === noteId)
  const dated = taken.map((note) => withDate(actor.db, note))
  if (seen) refuseUnseen(dated, seen)
  rearrange(actor, notebook, noteId, (note, siblings) => {
    const others = siblings.filter((sibling) => sibling !== note)
    if (!note.sectionId && others.length === 0) throw refusal(409, 'error.invalid.request')
    actor.db.run('DELETE FROM note WHERE id = ?', note.id)
    arrange(actor.db, note.sectionId, others)
  })
}

/** A longer one, such as a copy of a teacher's, may still be shortened. */
function checkLength({ db, user }: Actor, notebook: Entry, before = 0): void {
  const longest = Math.max(LONGEST_OF_STUDENT, before)
  if (user.type === 'STUDENT' && countLetters(db, notebook) > longest) throw refusal(409, 'error.request.too.large')
}

function rearrange<Result>(
  actor: Actor,
  notebook: Entry,
  noteId: string,
  change: (note: Note, siblings: Note[], notes: Note[]) => Result,
): Result {
  const notes = listNotes(actor.db, notebook)
  const note = notes.find(({ id }) => id === noteId)
  if (!note) throw denied()
  return actor.db.together(() => {
    updateEntry(actor, notebook)
    return change(note, childrenOf(notes, note.sectionId), notes)
  })
}
