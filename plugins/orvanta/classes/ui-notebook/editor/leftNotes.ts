import { showSuccess } from '#drive/notices.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { datesAs } from '#foundation/utils/datesAs.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { SavedPage } from '../model/NotebookService.ts'
import { LearnerStorage } from './LearnerStorage.ts'
import { hasUnsavedText, isReplaced, type LessonNote, storeNote } from './LessonNote.ts'

const keyOf = (sectionId: string | null) => `note ${UserStore.user?.userId} ${sectionId}`

let endGuard: (() => void) | undefined

/** A text without a place is lost with the tab alone: whoever leaves the lesson finds it in a notebook. */
function guardTab(hasText: boolean): void {
  if (hasText)
    endGuard ??= guardLeaving(
      () => true,
      async () => true,
    )
  else {
    endGuard?.()
    endGuard = undefined
  }
}

/** What the notes form of a class holds. It goes on from there after it was folded away or the page was reloaded. */
export const leftNotes = {
  read: (sectionId: string | null) => LearnerStorage.getStorage().get<LessonNote>(keyOf(sectionId)),
  keep(sectionId: string | null, note: LessonNote): void {
    LearnerStorage.getStorage().set(keyOf(sectionId), note)
    guardTab(hasUnsavedText(note))
  },
  remove(sectionId: string | null): void {
    LearnerStorage.getStorage().remove(keyOf(sectionId))
    guardTab(false)
  },
}

/** Puts what isn't in a notebook yet into one, as the lesson is over: without names into that of the class, by today's date. */
export async function storeLeftNotes(sectionId: string | null, className?: string): Promise<void> {
  const note = leftNotes.read(sectionId)
  leftNotes.remove(sectionId)
  if (!note || !hasUnsavedText(note) || !hasContent(note.noteContent)) return
  const notebookName = note.notebookName.trim() || className || lang.notebook.builder.headerLbl
  const pageName = note.pageName.trim() || datesAs({ dateStyle: 'long' }, 'LL').format(Date.now())
  // Nobody has said that the new text is to take the place of the page's own, so that both stay.
  const cleanNote = isReplaced(note) ? {} : note.cleanNote
  const named = { ...note, cleanNote, notebookName, pageName }
  try {
    // Its notebook may be gone, or the class no more the student's.
    const saved = await storeNote(named, sectionId).catch(() =>
      storeNote({ ...named, activeNotebook: undefined }, null),
    )
    tellStored(saved)
  } catch (error) {
    ErrorLog.warn('leftNotes -> storeLeftNotes', error)
    leftNotes.keep(sectionId, note)
    showError(lang.notebook.builder.saveItem.error)
  }
}

export function tellStored({ isNewNotebook, noteBookName }: SavedPage): void {
  const { success, updateSuccess } = lang.notebook.builder.saveItem
  showSuccess(stringFormat(isNewNotebook ? success : updateSuccess, noteBookName))
}
