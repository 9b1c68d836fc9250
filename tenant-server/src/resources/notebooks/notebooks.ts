/*
 * Serves the notebook routes: opening, listing, creating and renaming notebooks, and writing,
 * copying, moving and deleting their notes. Each route that names a notebook gets it from
 * `requireNotebook`, which checks the right and the kind of entry; lists come from
 * `findOwnNotebooks`. The four routes that change single notes run through `change`, which answers
 * with the whole notebook. Routes that take text clean it first and return a function that stores
 * it, so that no waiting falls between looking up and writing.
 */
import { z } from 'zod'
import { isSameName } from '#classes/ui-notebook/model/isSameName.ts'
import { id, line, loadedOn } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import { resource } from '../../http/resource.ts'
import { cleanAhead } from '../../richText/cleanAhead.ts'
import { denied, requireOwn } from '../classes/rights.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { realEntry } from '../drive/core/findEntry.ts'
import { PROPERTY_FIELDS, readProperties } from '../drive/core/properties.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { describeEntry } from '../drive/core/toWire.ts'
import { ancestorsOf, type Ways } from '../drive/core/tree.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { entryName } from '../drive/fields.ts'
import { toRow } from '../drive/listEntries.ts'
import { withDate } from '../saves/lastSaves.ts'
import {
  addNotebook,
  copyPage,
  deleteNote,
  moveNote,
  NOTE_IN_NOTEBOOK,
  SENT_NOTE,
  saveNote,
  sentText,
} from './changeNotes.ts'
import { noteToWire } from './records.ts'
import { writeInLesson } from './writeInLesson.ts'

const { sections, tags } = PROPERTY_FIELDS

/** A notebook goes by the id of its object. What rearranges one answers with all of it. */
export const notebooks = resource({
  'POST /notebook/fetchNotebookDetail': {
    access: 'signed-in',
    body: { id },
    answer: (call) => describeEntry(call, requireNotebook(call, call.body.id, 'read')),
  },
  'POST /notebook/findNotebooks': {
    access: 'signed-in',
    body: { sectionId: id.optional() },
    answer: (call) => findOwnNotebooks(call, call.body.sectionId).map(({ objectId, name }) => ({ id: objectId, name })),
  },
  'POST /class/getNotebooks': {
    access: 'signed-in',
    body: { ...pageQuery, classId: id },
    // Only the caller's own notebooks in this class, so a teacher doesn't see those of students
    // here.
    answer: (call) => {
      const ways: Ways = new Map()
      return slicePage(findOwnNotebooks(call, requireOwn(call, call.body.classId).id), call.body, {
        toWire: (entry) => toRow(call, entry, { above: ancestorsOf(call.db, entry, ways) }),
      })
    },
  },

  /**
   * Saves a page; without `notebookId` into the one of that name, or a new one whose section is called `sectionName`.
   * `loaded` is the text from which the page's new one was made.
   */
  'POST /notebook/quickCreateNotebook': {
    access: 'signed-in',
    body: {
      name: entryName,
      sectionName: entryName,
      sectionId: id.optional(),
      note: SENT_NOTE,
      notebookId: line.optional(),
      loaded: z.string().optional(),
    },
    answer: async (call) => {
      const { name, sectionName, sectionId, note, notebookId, loaded } = call.body
      // The text it was made from is cleaned too, as what is stored has been cleaned and the two
      // are compared.
      const storeCleaned = await cleanAhead([sentText(note) ?? '', loaded ?? ''])
      const store = () => {
        // With a `notebookId` the name and class play no part in the search. Without one the
        // caller's notebooks are searched, only those of the class if one is given, and of several
        // with the same name the last changed is taken. Both ways pass through `asWriter`, so the
        // notebook created below needs no further check.
        const known = notebookId
          ? requireNotebook(call, notebookId, 'edit')
          : findOwnNotebooks(asWriter(call), sectionId).find((one) => isSameName(one.name, name))
        const notebook =
          known ?? addNotebook(call, { name, properties: { sections: sectionId ? [sectionId] : [] } }, sectionName)
        const { page, isJoined } = writeInLesson(call, notebook, note, loaded)
        const place = { noteBookId: notebook.objectId, noteBookName: notebook.name, isNewNotebook: !known }
        return { ...withDate(call.db, noteToWire(page)), ...place, isJoined }
      }
      // Creating and writing belong together: if the page is refused, for instance as too long, no
      // new notebook with an empty section is left behind.
      return () => storeCleaned(() => call.db.together(store))
    },
  },
  'POST /notebook/createNotebook': {
    access: 'signed-in',
    body: { name: entryName, sections, tags, folderId: line.optional(), sectionName: entryName, pageName: entryName },
    answer: (call) =>
      call.db.together(() => {
        const { name, folderId, sectionName, pageName } = call.body
        const notebook = addNotebook(
          asWriter(call),
          { name, folderId, properties: readProperties(call.body) },
          sectionName,
        )
        // Sent without a segment, the page goes into the last section, which is the one just
        // created.
        saveNote(call, notebook, { type: 'NOTE', name: pageName, components: [] })
        return describeEntry(call, notebook)
      }),
  },
  'POST /notebook/updateNotebook': {
    access: 'signed-in',
    body: { id, name: entryName.optional(), sections, tags },
    answer: (call) => {
      const changes = { name: call.body.name, properties: readProperties(call.body) }
      return describeEntry(call, updateEntry(call, requireNotebook(call, call.body.id, 'edit'), changes))
    },
  },
  'POST /notebook/saveNote': {
    access: 'signed-in',
    body: { notebookId: id, note: SENT_NOTE },
    answer: async (call) => {
      // The empty text is only for the cleaning. `saveNote` gets the note as it was sent, and
      // keeps the old text if there was none.
      const storeCleaned = await cleanAhead([sentText(call.body.note) ?? ''])
      return () => storeCleaned(() => change(call, (notebook) => saveNote(call, notebook, call.body.note).id))
    },
  },
  'POST /notebook/copyNote': {
    access: 'signed-in',
    body: { ...NOTE_IN_NOTEBOOK, name: entryName },
    answer: (call) => change(call, (notebook) => copyPage(call, notebook, call.body.id, call.body.name).id),
  },
  'POST /notebook/moveNote': {
    access: 'signed-in',
    body: { ...NOTE_IN_NOTEBOOK, direction: z.enum(['UP', 'DOWN']) },
    answer: (call) =>
      change(call, (notebook) => moveNote(call, notebook, call.body.id, call.body.direction === 'UP' ? -1 : 1)),
  },
  /** `notes` are the page, or the section and its pages, as the sender has them. */
  'POST /notebook/deleteNote': {
    access: 'signed-in',
    body: { ...NOTE_IN_NOTEBOOK, notes: z.array(z.object({ id, lastUpdatedOn: loadedOn })).optional() },
    // Without `notes` nothing is compared and the note is deleted whatever has been written since.
    // One that is already gone is no error.
    answer: (call) => change(call, (notebook) => deleteNote(call, notebook, call.body.id, call.body.notes)),
  },
})

/** The notebook after the change, and the note that it has stored. */
function change(call: Actor & { body: { notebookId: string } }, work: (notebook: Entry) => unknown) {
  // The description is made after the work, so it shows the new state. `noteId` is undefined after
  // moving and deleting, whose functions return nothing.
  const notebook = requireNotebook(call, call.body.notebookId, 'edit')
  const noteId = work(notebook)
  return { noteId, notebook: describeEntry(call, notebook) }
}

/**
 * A student without the permission is stopped before the entry is looked up, but only for "edit".
 * The last step matters for links: `listNotes` follows `linkTo`, while `writeNote` and
 * `countLetters` go by the entry's own id, so a link passed on would be read from one entry and
 * written under another.
 */
function requireNotebook(actor: Actor, notebookId: string, right: 'read' | 'edit'): Entry {
  const entry = requireRight(right === 'edit' ? asWriter(actor) : actor, notebookId, right)
  if (entry.objectType !== 'NOTEBOOK') throw denied()
  return realEntry(actor.db, entry)
}

/** A school may keep its students from taking notes. */
function asWriter(actor: Actor): Actor {
  // Asked of students only; other users pass whatever their permissions say.
  if (actor.user.type === 'STUDENT' && !actor.user.permissions.includes('NOTES_ACCESS')) throw denied()
  return actor
}

/** The last changed first. */
function findOwnNotebooks({ db, user }: Actor, classId?: string): Entry[] {
  // Own means lying in a drive of the user's account, at any depth. Deleted entries and links to
  // notebooks are left out.
  const own = `entry.root_id IN (SELECT root_id FROM drive WHERE account_id = ?) AND entry.deleted = 0
    AND entry.object_type = 'NOTEBOOK' AND entry.link_to IS NULL ORDER BY entry.updated_at DESC`
  // Without a class all are kept; with one, a notebook filed under no class drops out.
  return selectEntries(db, own, user.id).filter(({ properties }) => !classId || properties.sections?.includes(classId))
}
