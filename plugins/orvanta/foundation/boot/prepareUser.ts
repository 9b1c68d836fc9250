import type { User } from '../records/UserSchema.ts'
import { HeaderNavigation } from '../routing/HeaderNavigation.tsx'
import { MastHeadItems } from '../routing/MastHeadItems.ts'
import { UserContext } from '../users/UserContext.ts'
import { UserSessionService } from '../users/UserSessionService.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'

/** Tells the older screens who is signed in, and makes the header's items. */
export async function prepareUser(user: User): Promise<void> {
  // It goes on to ask for the profile, which no page has to wait for.
  UserContext.init(user).catch((error: unknown) => ErrorLog.error('UserContext -> init', error))
  UserSessionService.initialize(user)
  MastHeadItems.init(await HeaderNavigation.getHeaders(user), user)
}
