/*
 * Draws AvatarChooser as a dialog alone, because onClose is passed, with the camera and stock
 * pictures on offer. The stored value, empty after a removal, goes to
 * UserDisplayRefresher.forceUpdate.
 */
import type { AvatarUser } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { AvatarChooser } from './AvatarChooser.tsx'
import { UserDisplayRefresher } from './UserDisplayRefresher.ts'

/** The user menu's way to another picture. */
export default function AvatarDialog({ user, onClose }: { user: AvatarUser; onClose: () => unknown }) {
  return (
    <AvatarChooser
      profile={user}
      useCamera
      useStock
      onChange={({ value }) => UserDisplayRefresher.forceUpdate(value)}
      onClose={onClose}
    />
  )
}
