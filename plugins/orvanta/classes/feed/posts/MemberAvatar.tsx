/*
 * Draws a person's picture at the given size, from whatever parts of the name and ids are known.
 */
import { Environment } from '#foundation/rest/Environment.ts'
import { REST_ROOT } from '#tenant-server/contract/paths.ts'
import { UserAvatar } from '#ui-kit/elements/avatars/UserAvatar.tsx'

export interface Person {
  id?: string
  globalId?: string
  firstName?: string
  lastName?: string
  namesakeLogin?: string | null
  avatarPath?: string
}

/** It stands beside the name, so screen readers skip it. */
export function MemberAvatar({ member, size }: { member: Person; size: number }) {
  // An empty globalId also gives way to id. A picture's path under REST_ROOT is turned into a full
  // address by Environment, any other is used as it is.
  const { id, globalId, firstName, lastName, avatarPath } = member
  return (
    <span className="ov-member-avatar" aria-hidden>
      <UserAvatar
        id={globalId || id}
        firstName={firstName}
        lastName={lastName}
        avatarImg={avatarPath?.startsWith(REST_ROOT) ? Environment.getMappedURL(avatarPath) : avatarPath}
        dimensionBase={size}
      />
    </span>
  )
}
