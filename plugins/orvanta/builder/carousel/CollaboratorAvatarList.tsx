/*
 * Shows who else has the lesson open as a stack of avatars that unfolds into a list of names.
 * `othersAmong` first takes out the own session, and both the stack and the list are drawn from
 * what is left. The carousel uses the same filter to tell whether others are on a card.
 */
import clsx from 'clsx'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { ownSessionId } from '#lesson/editing/Presence.ts'
import { type AvatarUser, InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { FloatingMenu } from './FloatingMenu.tsx'

/** Somebody who has the lesson open. */
export interface Collaborator extends AvatarUser {
  collaborationSessionId?: string
  cardId?: string
}

/**
 * Compares sessions rather than people: an entry of the same user under another session id stays
 * in. No list counts as an empty one.
 */
export function othersAmong<User extends Collaborator>(users: readonly User[] = []): User[] {
  return users.filter((user) => user.collaborationSessionId !== ownSessionId())
}

interface CollaboratorAvatarListProps {
  users?: readonly Collaborator[]
  wrapperCls?: string
  /**
   * How many faces are drawn before the rest becomes a number: with five others and a limit of 3,
   * the button shows +2 and three faces.
   */
  maxShown?: number
  orientation?: 'horizontal' | 'vertical'
  avatarSize?: string
}

/** The faces of the co-editors among the users; a press lists them all by name. */
export function CollaboratorAvatarList({
  users,
  wrapperCls,
  maxShown = 3,
  orientation = 'horizontal',
  avatarSize,
}: CollaboratorAvatarListProps) {
  const [opener, setOpener] = useState<HTMLElement>()
  const others = othersAmong(users)
  // Leaves only after `useState`, as hooks must run in the same order on every render.
  if (others.length === 0) return null
  return (
    <div className={clsx('avatar-collab-list', wrapperCls, orientation)}>
      <button
        type="button"
        className="show-avatar-list"
        title={others.map(formatUserFullname).join(', ')}
        aria-expanded={Boolean(opener)}
        onClick={({ currentTarget }) => setOpener(opener ? undefined : currentTarget)}
      >
        {others.length > maxShown && <span className={clsx('avatar', avatarSize)}>+{others.length - maxShown}</span>}
        {others.slice(0, maxShown).map((user) => (
          <InitialsAvatar key={user.collaborationSessionId} user={user} size={avatarSize} />
        ))}
      </button>
      {opener && (
        <FloatingMenu target={opener} onClose={() => setOpener(undefined)}>
          <div className="dropdown-menu-list">
            <div className="dropdown-header">{lang.collab.userHeader}</div>
            <ul className="user-list">
              {others.map((user) => (
                <li key={user.collaborationSessionId} className="list-item item-user">
                  <InitialsAvatar user={user} size="small" />
                  {formatUserFullname(user)}
                </li>
              ))}
            </ul>
          </div>
        </FloatingMenu>
      )}
    </div>
  )
}
