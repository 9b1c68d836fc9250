/*
 * Draws a user's card from fields that may all be missing; the full name is put together only when
 * there is no displayName.
 */
import clsx from 'clsx'
import { joinInitials } from '#foundation/users/userNames.ts'
import { displayTenant } from '../utils/displayTenant.ts'

export interface AvatarUser {
  firstName?: string
  lastName?: string
  displayName?: string
  userName?: string
  /** The address of the user's school. */
  tenant?: string
}

/** The card of a user: initials, names, and the school. */
export function Avatar({ user, wrapperCls = '' }: { user: AvatarUser; wrapperCls?: string }) {
  const { firstName = '', lastName = '', displayName, userName, tenant = '' } = user
  return (
    <div className={clsx('user-card', wrapperCls)}>
      <div className="avatar mod-l" aria-hidden="true">
        {joinInitials(firstCharacter(firstName), firstCharacter(lastName))}
      </div>
      <strong>{displayName || `${firstName} ${lastName}`}</strong>
      <span>{userName}</span>
      <span>{displayTenant(tenant)}</span>
    </div>
  )
}

/**
 * Spreading splits by code point, so a character made of two UTF-16 units stays whole, where
 * text[0] would cut it; an empty name gives ''.
 */
const firstCharacter = (text: string) => [...text][0] ?? ''
