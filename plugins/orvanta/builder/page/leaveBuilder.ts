import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { lang } from '#foundation/locale/lang.ts'
import { leavePage } from '#foundation/routing/leavePage.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { isSure } from '#ui-kit/modals/isSure.ts'
import type { BuilderStore } from './BuilderStore.ts'

/** Goes back, or to the drive where there is no way back. */
export function leaveBuilder(): void {
  leavePage(`/${ROUTES.DRIVE_PAGE}`)
}

/** Whether everything is saved, or the teacher wants to go all the same. */
export async function mayLeave(store: BuilderStore): Promise<boolean> {
  if (ConnectionManager.isSignedOut) await ConnectionManager.signInAgain()
  if (await store.saveAll({ isLeaving: true })) return true
  const { title, msg: body, yesText: act, noText: stay } = lang.builder.save
  return isSure({ title, body, act, stay, isFinal: true })
}
