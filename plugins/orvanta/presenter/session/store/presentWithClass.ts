/*
 * Brings an item of the drive to the connected class: what else runs there is stopped with the
 * teacher's consent, then the app navigates to the item's presenter page. makeWay() does the
 * stopping and can be used without the navigation. It relies on the store's record and status,
 * which it refreshes first, and it signals a refusal by rejecting without a reason.
 */
import { Compression } from '#foundation/compression/Compression.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { CLASS_SESSION_CONSTANTS } from '../CLASS_SESSION_CONSTANTS.ts'
import { ClassroomSessionService } from '../ClassroomSessionService.ts'
import { PollMessageFactory } from '../messages/PollMessageFactory.ts'
import type { ClassSessionStore } from './ClassSessionStore.ts'
import { SessionInProgressConfirmation } from './SessionInProgressConfirmation.ts'
import { type DeliveredItem, SessionStoreService } from './SessionStoreService.ts'

const { TYPES } = SessionInProgressConfirmation

export async function presentWithClass(
  store: ClassSessionStore,
  item: DeliveredItem,
  fromMarketplace: boolean,
  onComplete?: () => unknown,
): Promise<void> {
  if (DesktopBridge.isEmbeddedInsideDesktop()) {
    // This confirmation is a mere notice and rejects even when it is answered, hence the catch.
    // onComplete is not called on this path.
    await SessionInProgressConfirmation.showConfirmation(TYPES.NO_DELIVERY).catch(() => undefined)
    return
  }
  await makeWay(store, item)
  // The class is read after makeWay(), whose refresh may have put another session into the store.
  const { route } = await SessionStoreService.deliver(item, store.sessionState.sectionId, fromMarketplace)
  onComplete?.()
  AppRouter.navigate(route)
}

/** Stops what else runs in the session. Rejects without a reason when the teacher lets it go on. */
export async function makeWay(store: ClassSessionStore, { objectId }: DeliveredItem): Promise<void> {
  await store.refreshSession()
  // Comes second, since the status is asked with the user token that joining the session provides.
  await store.getUserSessionState()
  const { isLBA, bluePrintLessonId, tempLessonId } = store.sessionState
  const { assessmentId, assessmentToken = '', assessmentTokenStatus } = store.userAssessmentState
  if (assessmentId && assessmentTokenStatus !== CLASS_SESSION_CONSTANTS.TOKEN_STATUS.ENDED) {
    // Its presenter goes on with it.
    if (objectId === (isLBA ? bluePrintLessonId : assessmentId)) return
    // A refusal rejects here, so the assessment is not stopped and the caller does not navigate.
    await SessionInProgressConfirmation.showConfirmation(TYPES.ASSESSMENT)
    await SessionStoreService.stopAssessment(assessmentToken)
  } else if (store.compressedPollData) {
    const poll: { id: string; lessonId?: string } = JSON.parse(await Compression.uncompress(store.compressedPollData))
    // A colleague's lesson is polled on its copy.
    if (objectId === (poll.lessonId === tempLessonId ? bluePrintLessonId : poll.lessonId)) return
    await SessionInProgressConfirmation.showConfirmation(TYPES.POLL)
    // By its id: another page may have started it.
    const stop = await PollMessageFactory.pollStop({ id: poll.id, sessionToken: store.sessionState.sessionToken })
    await ClassroomSessionService.sendMessageToServer(stop)
  }
}
