import { showSessionFailure } from '#presenter/session/sessionFailures.ts'
import { connectSession } from '#presenter/session/store/connectSession.ts'
import { openPresenter } from '#presenter/session/store/openPresenter.ts'
import type { DeliveredItem } from '#presenter/session/store/SessionStoreService.ts'

/** Goes to the presenter of a lesson or an assessment, once the teacher's session is the class's. */
export async function presentToClass(item: DeliveredItem, classId: string): Promise<void> {
  try {
    if (await connectSession(classId)) await openPresenter(item, classId)
  } catch (failure) {
    showSessionFailure(failure)
  }
}
