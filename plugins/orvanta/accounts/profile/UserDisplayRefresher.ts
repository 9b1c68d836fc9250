import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { nameOrLogin } from '#foundation/users/userNames.ts'
import { type AvatarUser, InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'

/** Makes all that shows the signed-in user take a new name or picture, without a reload. */
export const UserDisplayRefresher = {
  /** They get the picture, where that is what has changed. */
  listeners: new Set<(avatarPath: string | undefined) => void>(),

  forceNameUpdate(firstName = '', lastName = ''): void {
    if (UserStore.user) Object.assign(UserStore.user, { firstName, lastName })
    refresh({ firstName, lastName, fullName: nameOrLogin({ ...UserStore.user, firstName, lastName }) })
  },

  /** The empty text: there is none any more. */
  forceUpdate(avatarPath: string): void {
    refresh({ avatarPath })
  },
}

function refresh(change: AvatarUser & { fullName?: string }): void {
  Object.assign(UserContext.user() ?? {}, change)
  // It keeps the picture, or the initials, that it has drawn for a person.
  InitialsAvatar.clearCache()
  for (const listener of UserDisplayRefresher.listeners) listener(change.avatarPath)
}
