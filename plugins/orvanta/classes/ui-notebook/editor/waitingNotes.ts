import { showSuccess } from '#drive/notices.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LegacyStorageHelper } from '#foundation/utils/StorageHelper.ts'
import type { SavedPage } from '../model/NotebookService.ts'
import { type LessonNote, storeNote } from './LessonNote.ts'

const startOfKeys = () => `${CONSTANTS.STORAGE.LEFT_NOTES}${UserStore.user?.userId}/`
const underWay = new Set<string>()

/** Stores a text of a lesson that is over. Until it has arrived the browser keeps it, also when the tab is closed. */
export function storeForSure(note: LessonNote): Promise<void> {
  const key = startOfKeys() + generateHouseId()
  LegacyStorageHelper.setValue(key, note)
  return store(key, note)
}

/** Stores what an earlier page couldn't. Arriving twice, a text still counts once. */
export async function storeWaitingNotes(): Promise<void> {
  const keys = Object.keys(localStorage).filter((key) => key.startsWith(startOfKeys()) && !underWay.has(key))
  await Promise.all(keys.map((key) => store(key, LegacyStorageHelper.getValue<LessonNote>(key))))
}

async function store(key: string, note?: LessonNote): Promise<void> {
  if (!note) return
  underWay.add(key)
  try {
    const saved = await storeNote(note).catch((failure) => {
      if (errorKeysOf(failure).length === 0) throw failure
      // Its notebook may be gone, or the class no more the student's.
      return storeNote({ ...note, activeNotebook: undefined, sectionId: null })
    })
    LegacyStorageHelper.removeValue(key)
    tellStored(saved)
  } catch (error) {
    ErrorLog.warn('waitingNotes -> store', error)
    showError(lang.notebook.builder.saveItem.error)
    addEventListener('online', storeWaitingNotes, { once: true })
  } finally {
    underWay.delete(key)
  }
}

export function tellStored({ isNewNotebook, noteBookName }: SavedPage): void {
  const { success, updateSuccess } = lang.notebook.builder.saveItem
  showSuccess(stringFormat(isNewNotebook ? success : updateSuccess, noteBookName))
}
