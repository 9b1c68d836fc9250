import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { showSessionFailure } from '../sessionFailures.ts'
import { ClassSessionStore } from './ClassSessionStore.ts'
import { makeWay } from './presentWithClass.ts'
import { type DeliveredItem, SessionStoreService } from './SessionStoreService.ts'

/** Presents something to the class that is connected, unless the teacher lets go on what else runs there. */
export async function openPresenter(item: DeliveredItem, classId?: string): Promise<void> {
  try {
    await makeWay(ClassSessionStore, item)
    AppRouter.navigate((await SessionStoreService.deliver(item, classId)).route)
  } catch (reason) {
    if (reason) showSessionFailure(reason)
  }
}
