import { build, type RecordOf } from '#foundation/records/Schema.ts'
import { NoteComponentSchema, NoteSchema, type WireNote } from './notebookSchemas.ts'

type Page = Partial<WireNote> & { noteContent?: string }

function toSchema(this: Page): WireNote {
  const [first = NoteComponentSchema(), ...further] = this.components ?? []
  this.components = [{ ...first, blob: { content: this.noteContent ?? '' } }, ...further]
  return NoteSchema(this)
}

const Model = build(
  NoteSchema.extend({ noteContent: { type: String, default: '' }, toSchema }),
  'ui-notebook/model/noteModel',
)

/** A page as screens hold it: without what is empty, and with its text as `noteContent`. */
export type Note = Partial<Omit<RecordOf<typeof Model>, 'components' | 'toSchema'>>

function fromSchema(page: Page): Note {
  const [first] = page.components ?? []
  if (first) first.type = 'TEXT'
  const { components: _, ...note } = Model.optimize({ noteContent: first?.blob?.content ?? '', ...page })
  return note
}

/** To send a page, build it again: `NoteModel(note).toSchema()`. */
export const NoteModel = Object.assign(Model, { fromSchema })
