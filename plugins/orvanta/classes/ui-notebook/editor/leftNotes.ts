import { lang } from '#foundation/locale/lang.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { datesAs } from '#foundation/utils/datesAs.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { isSameName } from '../model/isSameName.ts'
import { LearnerStorage } from './LearnerStorage.ts'
import { hasUnsavedText, isReplaced, type LessonNote } from './LessonNote.ts'
import { storeForSure } from './waitingNotes.ts'

const startOfKeys = () => `note ${UserStore.user?.userId} `
const keyOf = (sectionId: string | null) => startOfKeys() + sectionId

let endGuard: (() => void) | undefined

/** A text without a place is lost with the tab alone: whoever leaves the lesson finds it in a notebook. */
function guardTab(hasText: boolean): void {
  if (hasText)
    endGuard ??= guardLeaving(
      () => true,
      async () => true,
      askToDiscard,
    )
  else {
    endGuard?.()
    endGuard = undefined
  }
}

/** What the notes form of a class holds. It goes on from there after it was folded away or the page was reloaded. */
export const leftNotes = {
  read: (sectionId: string | null) => LearnerStorage.getStorage().get<LessonNote>(keyOf(sectionId)),
  /** Of all classes. */
  readAll: () => {
    const { keys, get } = LearnerStorage.getStorage()
    return keys()
      .filter((key) => key.startsWith(startOfKeys()))
      .map((key) => get<LessonNote>(key)!)
  },
  keep(note: LessonNote): void {
    LearnerStorage.getStorage().set(keyOf(note.sectionId), note)
    guardTab(hasUnsavedText(note))
  },
  remove(sectionId: string | null): void {
    LearnerStorage.getStorage().remove(keyOf(sectionId))
    guardTab(false)
  },
}

/**
 * Puts what isn't in a notebook yet into one, as the tab has left its lesson: without names into that of the class, by
 * today's date.
 */
export async function storeLeftNotes(className?: string): Promise<void> {
  await Promise.all(leftNotes.readAll().map((note) => storeLeft(note, className)))
}

async function storeLeft(note: LessonNote, className = lang.notebook.builder.headerLbl): Promise<void> {
  const notebookName = finishName(note.notebookName, note.activeNotebook?.name) || className
  const pageName =
    finishName(note.pageName, note.cleanNote.name) || datesAs({ dateStyle: 'long' }, 'LL').format(schoolNow())
  // Nobody has said that the new text is to take the place of the page's own, so that both stay.
  const cleanNote = isReplaced(note) ? {} : note.cleanNote
  const isWorthwhile = hasUnsavedText(note) && hasContent(note.noteContent)
  const stored = isWorthwhile && storeForSure({ ...note, cleanNote, notebookName, pageName })
  leftNotes.remove(note.sectionId)
  await stored
}

/** The lesson may have ended while somebody was typing the name that the page has. */
function finishName(typed: string, own = ''): string {
  return isSameName(typed, own.slice(0, typed.trim().length)) ? own : typed.trim()
}
