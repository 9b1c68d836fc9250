import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import { plainText } from '#question-types/rules/plainText.ts'
import { isSameName } from '../model/isSameName.ts'
import { NotebookService, type SavedPage } from '../model/NotebookService.ts'
import { type Note, NoteModel } from '../model/NoteModel.ts'

export interface Listed {
  id: string
  name: string
}

/** What a student writes in a lesson, and where it belongs. */
export interface LessonNote {
  /** The class of its notebook, if the student is enrolled there. */
  sectionId: string | null
  activeNotebook?: Listed
  /** The page from whose text this one was made. */
  cleanNote: Note
  notebookName: string
  pageName: string
  noteContent: string
}

export function hasUnsavedText({ noteContent, cleanNote }: LessonNote): boolean {
  return noteContent !== (cleanNote.noteContent ?? '')
}

/** Whether something else now stands in the place of the page's text. It may yet get a name of its own. */
export function isReplaced({ noteContent, cleanNote }: LessonNote): boolean {
  const wordsOf = (html = '') => plainText(html).match(/\p{Ideographic}|[\p{L}\p{M}\p{N}]+/gu) ?? []
  const words = new Set(wordsOf(noteContent))
  const before = wordsOf(cleanNote.noteContent)
  return before.filter((word) => words.has(word)).length * 2 < before.length
}

/** Whether the text goes to the page from which it was made: another name means another page. */
export function isForOwnPage({ activeNotebook, cleanNote, notebookName, pageName }: LessonNote): boolean {
  return isSameName(notebookName, activeNotebook?.name) && isSameName(pageName, cleanNote.name)
}

export function storeNote(note: LessonNote, ordinal?: number): Promise<SavedPage> {
  const { activeNotebook, notebookName, pageName, noteContent, sectionId } = note
  const notebookId = isSameName(notebookName, activeNotebook?.name) ? activeNotebook?.id : undefined
  const own = isForOwnPage(note) ? note.cleanNote : undefined
  const page = NoteModel({ ...own, name: toName(pageName), noteContent, ordinal }).toSchema()
  const name = toName(notebookName)
  return outliveDeletion(notebookId, () =>
    NotebookService.quickCreateNotebook(name, sectionId, page, notebookId, own?.noteContent),
  )
}

/** The school takes no longer ones. */
const toName = (typed: string) => typed.trim().slice(0, 255)
