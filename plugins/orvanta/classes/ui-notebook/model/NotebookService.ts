import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { post } from '#foundation/rest/post.ts'
import { NotebookSchema, type WireNote, type WireNotebook } from './notebookSchemas.ts'

export interface NotebookProperties {
  name?: string
  tags?: string
  /** Its classes. */
  sections?: { id: string }[]
}

/** The notebook as it is after a change, and the section or page that the change has stored. */
export interface NotebookChange {
  notebook: WireNotebook
  noteId?: string
}

export interface SavedPage extends WireNote {
  noteBookId: string
  noteBookName: string
  isNewNotebook: boolean
  /** The page had got something else meanwhile, which now stands beside the text that was sent. */
  isJoined: boolean
}

const ask = <Data>(operation: string, body: object) => post<Data>(`/notebook/${operation}`, body)

async function change(operation: string, body: object): Promise<NotebookChange> {
  const { notebook, noteId } = await ask<NotebookChange>(operation, body)
  return { notebook: NotebookSchema(notebook), noteId }
}

/** What the first section and the first page are called, in the user's language. */
function firstNames() {
  const { section, page } = lang.notebook.builder
  return { sectionName: stringFormat(section.untitled, 1), pageName: stringFormat(page.untitled, 1) }
}

/** Sections and pages are stored one by one, so that no save overwrites what was written elsewhere. */
export const NotebookService = {
  fetchNotebookDetail: async (id: string) => NotebookSchema(await ask('fetchNotebookDetail', { id })),

  /** The user's own, of one class or of any. */
  findNotebooks: (sectionId: string | null) => ask<{ id: string; name: string }[]>('findNotebooks', { sectionId }),

  /** Saves a page; without a notebook's id into the one of that name. `loaded` is the text that was changed. */
  quickCreateNotebook: (name: string, sectionId: string | null, note: WireNote, notebookId?: string, loaded?: string) =>
    ask<SavedPage>('quickCreateNotebook', { ...firstNames(), name, sectionId, note, notebookId, loaded }),

  createNotebook: async ({ name, tags, sections }: NotebookProperties, folderId?: string) =>
    NotebookSchema(await ask('createNotebook', { ...firstNames(), name, tags, sections, folderId })),
  updateNotebook: (id: string, { name, tags, sections }: NotebookProperties) =>
    ask('updateNotebook', { id, name, tags, sections }),

  /** A page without components keeps its text. */
  saveNote: (notebookId: string, note: Partial<WireNote>) => change('saveNote', { notebookId, note }),
  copyNote: (notebookId: string, id: string, name: string) => change('copyNote', { notebookId, id, name }),
  moveNote: (notebookId: string, id: string, direction: 'UP' | 'DOWN') =>
    change('moveNote', { notebookId, id, direction }),
  /** `notes` are the page, or the section and its pages, as they are shown. */
  deleteNote: (notebookId: string, id: string, notes: { id: string; lastUpdatedOn?: number }[]) =>
    change('deleteNote', { notebookId, id, notes }),
}
