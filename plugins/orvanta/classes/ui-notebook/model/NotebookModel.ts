/*
 * Turns a stored notebook, with sections and pages in one list, into sections that each hold their
 * own pages. The schemas fill in defaults first, and fromSchema then sorts by type and by section
 * id.
 */
import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { build, type RecordOf } from '#foundation/records/Schema.ts'
import { type Note, NoteModel } from './NoteModel.ts'
import { NotebookSchema, NoteSectionSchema, type WireNotebook } from './notebookSchemas.ts'

export const NoteSectionModel = build(NoteSectionSchema.extend({ notes: [NoteModel] }))

const Model = build(
  NotebookSchema.extend({ objectType: { type: String, default: OBJECT_TYPES.NOTEBOOK }, sections: [NoteSectionModel] }),
  'ui-notebook/model/notebookModel',
)

export type NoteSection = RecordOf<typeof NoteSectionSchema> & { notes: Note[] }
export type Notebook = Omit<RecordOf<typeof Model>, 'notes'> & { sectionNotes: NoteSection[] }

/** Sorts the one list into sections with their pages. A page of no section is left out. */
function fromSchema(wire: Partial<WireNotebook>): Notebook {
  // A wire without notes gives a notebook without sections.
  const entries = wire.notes ?? []
  const pagesOf = (sectionId: string) =>
    entries.filter(({ type, segment }) => type === OBJECT_TYPES.NOTE && segment?.id === sectionId)
  const sectionNotes = entries
    .filter(({ type }) => type === OBJECT_TYPES.NOTE_SECTION)
    .map((section) => ({ ...NoteSectionModel(section), notes: pagesOf(section.id).map(NoteModel.fromSchema) }))
  // The flat list is dropped, so that a page has just one place, under its section.
  const { notes: _, ...notebook } = Model(wire)
  return { ...notebook, sectionNotes }
}

export const NotebookModel = Object.assign(Model, { fromSchema })
