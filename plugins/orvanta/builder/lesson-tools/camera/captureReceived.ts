/*
 * Stores a picture and then adds it to the card as a component. Where it is stored depends on the
 * poll flag first and on being signed in second. The whole run is handed to `comingEdits` as one
 * promise, and failures end inside `addPhoto`, so callers may leave the result unawaited.
 */
import { PollUploadService } from '#drive/uploads/PollUploadService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LessonActiveCardStore, LessonEditStore } from '#lesson/commands/lessonToolStores.ts'
import type { EditHandler } from '#lesson/commands/sendEdit.ts'
import { ToolEvents } from '#lesson/commands/ToolEvents.ts'
import { comingEdits } from '#lesson/editing/comingEdits.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { photoAddress, photoAt, photoComponent } from '../../bar/card/photoComponent.ts'

/** Puts a picture on the card that is active now, however long storing it takes. */
export async function captureReceived(picture: string, onComponentEvent: EditHandler, isPoll = false): Promise<void> {
  // An empty string means that no picture was chosen, and then nothing is noted or stored.
  if (picture) await comingEdits.note(addPhoto(picture, onComponentEvent, isPoll))
}

async function addPhoto(picture: string, onComponentEvent: EditHandler, isPoll: boolean): Promise<void> {
  // Read before the wait, since another card may be active by the time the photo is stored.
  const { card } = LessonActiveCardStore
  try {
    const component = await store(photoAddress(picture), isPoll, card)
    // No component means there is nothing to add, which is not treated as a failure.
    if (component) ToolEvents.createComponent(onComponentEvent, component, card?.id)
  } catch (failure) {
    ErrorLog.error('ToolCamera -> captureReceived', failure)
    showNotice({ type: 'error', text: explain(failure, lang.core.captureImage.notUploaded), timeout: 0 })
  }
}

/** A guest has no files at the school: their photo stays inside the card. */
async function store(photo: string, isPoll: boolean, card?: Card): Promise<NewComponent | undefined> {
  // Asked before the sign-in, so a poll's photo takes this way for guests and signed-in users
  // alike.
  if (isPoll)
    return photoAt(await PollUploadService.pollResourceUpload(LessonEditStore.lesson?.id ?? '', photo), photo, card)
  return UserStore.isAuthenticated() ? photoComponent(photo, card) : photoAt(photo, photo, card)
}
