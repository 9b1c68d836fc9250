/*
 * Sets up what depends on the signed-in user: the older user context and session, the ways to ask
 * for a new sign-in or a replacement, and the header's items. Only the items are waited for; the
 * rest runs beside them or once the first page is there, and its failures are logged.
 */
import { firstPage } from '#foundation/boot/firstPage.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import type { User } from '#foundation/records/UserSchema.ts'
import { LaterSaves } from '#foundation/rest/laterSaves.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { prefetch } from '#foundation/routing/Bundle.tsx'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { dropOldDrafts } from '#foundation/utils/TabDrafts.ts'
import { HeaderNavigation } from './header/HeaderNavigation.tsx'
import { headerParts } from './header/headerParts.ts'
import { MastHeadItems } from './header/MastHeadItems.ts'

/** Tells the older screens who is signed in, and makes the header's items. */
export async function prepareUser(user: User): Promise<void> {
  // Started before the wait for the headers below, so the code loads in the meantime.
  prefetch(headerParts.userCenter)
  prefetch(headerParts.badgeButton)
  // It goes on to ask for the profile, which no page has to wait for.
  UserContext.init(user).catch((error: unknown) => ErrorLog.error('UserContext -> init', error))
  UserSessionService.initialize(user)
  // In the desktop app the user is renewed only after a successful sign-in; without a login
  // service the answer is false.
  PageUser.askToSignIn = DesktopBridge.isDesktopApp()
    ? async () => Boolean(await DesktopBridge.loginService?.signInAgain?.()) && UserStore.renew()
    : async () => (await import('#accounts/sign-in/signInAgain.ts')).signInAgain()
  LaterSaves.askToReplace = async (later) => (await import('#ui-kit/modals/askToReplace.ts')).askToReplace(later)
  // Keeps the very `user` object, since `LandingHeader` compares by identity and would make the
  // items anew for a copy.
  MastHeadItems.init(await HeaderNavigation.getHeaders(user), user)
  // The first look into the browser's storage holds the page up.
  firstPage
    .then(() => {
      dropOldDrafts()
      return storeLeftNotes(user)
    })
    .catch((error: unknown) => ErrorLog.warn('prepareUser -> storeLeftNotes', error))
}

async function storeLeftNotes({ userId }: User): Promise<void> {
  // The slash ends the id, so user 1 doesn't match the notes of user 12.
  const isLeft = (key: string) => key.startsWith(`${CONSTANTS.STORAGE.LEFT_NOTES}${userId}/`)
  // The notebook's code is fetched only if there is something to store.
  if (!Object.keys(localStorage).some(isLeft)) return
  await (await import('#classes/ui-notebook/editor/waitingNotes.ts')).storeWaitingNotes()
}
