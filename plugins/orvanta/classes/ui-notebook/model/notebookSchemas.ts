import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { build, IdSchema, type RecordOf } from '#foundation/records/Schema.ts'
import { ContentItemSchema } from '#foundation/records/SharedSchemas.ts'

export const NoteBlobSchema = build({ content: String }, 'ui-notebook.noteBlobSchema')

export const NoteComponentSchema = build(
  { id: String, blob: NoteBlobSchema, type: { type: String, default: 'TEXT' } },
  'ui-notebook.noteComponentSchema',
)

/** A page. Its text is in its first component, and `segment` is its section. */
export const NoteSchema = build(
  {
    id: String,
    lastUpdatedOn: Number,
    ordinal: Number,
    components: [NoteComponentSchema],
    segment: IdSchema,
    name: String,
    type: { type: String, default: OBJECT_TYPES.NOTE },
  },
  'ui-notebook.noteSchema',
)

export const NoteSectionSchema = build(
  { id: String, ordinal: Number, name: String, type: { type: String, default: OBJECT_TYPES.NOTE_SECTION } },
  'ui-notebook.sectionSchema',
)

/** `notes` holds sections and pages in one list; `sections` are the notebook's classes. */
export const NotebookSchema = build(
  ContentItemSchema.extend({ notes: [NoteSchema], sections: [IdSchema] }),
  'ui-notebook.notebookSchema',
)

export type WireNote = RecordOf<typeof NoteSchema>
export type WireNotebook = RecordOf<typeof NotebookSchema>
