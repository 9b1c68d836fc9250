/*
 * Shows the people who share a document as a short row of faces, and puts those who don't fit
 * behind a "+N" button. `CollabUsers` splits the list, keeping its order, and hands the rest to
 * `OtherUsers`, which opens a menu with their faces and full names. Both draw a person through
 * `Face`, so the row and the menu look alike. The open state of the menu lives in the inherited
 * `DropdownButton`, not in the row.
 */
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { Avatar } from '../avatars/Avatar.tsx'
import { UserAvatar } from '../avatars/UserAvatar.tsx'
import { DropdownButton } from '../buttons/DropdownButton.tsx'

export interface CollabUser {
  id: string
  firstName?: string
  lastName?: string
  avatarImage?: string
}

export interface CollabUsersProps {
  collabUsers?: CollabUser[]
  alignLeft?: boolean
}

/**
 * The most places in the row, counting the "+N" button as one.
 */
const MOST_FACES = 3
const SIZE = 30

/** The faces of those who edit the same document. */
export const CollabUsers = memo(function CollabUsers({ collabUsers = [], alignLeft = false }: CollabUsersProps) {
  // The button takes the place of a face: three users give three faces, four give two faces and
  // "+2", five give two and "+3". So "+1" never appears, as that one face would have fitted.
  const shown = collabUsers.length > MOST_FACES ? MOST_FACES - 1 : MOST_FACES
  // Empty for up to three users, since `slice` past the end gives no items, and then no button is
  // drawn.
  const others = collabUsers.slice(shown)
  return (
    <div className="collab-users">
      {collabUsers.slice(0, shown).map((user) => (
        <Face key={user.id} user={user} />
      ))}
      {others.length > 0 && <OtherUsers users={others} alignLeft={alignLeft} disposedOnSelect={false} />}
    </div>
  )
})

function Face({ user }: { user: CollabUser }) {
  const { id, firstName, lastName, avatarImage } = user
  return <UserAvatar dimensionBase={SIZE} id={id} firstName={firstName} lastName={lastName} avatarImg={avatarImage} />
}

class OtherUsers extends DropdownButton<{ users: CollabUser[]; alignLeft: boolean }> {
  /**
   * Replaces the usual button by an avatar with the count, but keeps the inherited click handler,
   * state and `renderDropdown`, which the menu depends on.
   */
  override render(): ReactNode {
    const { users } = this.props
    return (
      <div className="collab-users__overflow">
        <button
          type="button"
          className="collab-users__overflow__button"
          aria-expanded={this.state.showDropdown}
          onClick={this.handleButtonDidClick}
        >
          <Avatar dimensionBase={SIZE} text={`+${users.length}`} />
        </button>
        {this.renderDropdown()}
      </div>
    )
  }

  override renderDropdownContent(): ReactNode {
    const { users, alignLeft } = this.props
    return (
      <div className={clsx('collab-users__overflow__menu', alignLeft && 'mod-align-left')}>
        <div className="collab-users__overflow__menu__container">
          <h3>{lang.collab.heading}</h3>
          <ul className="collab-users__overflow__menu__list">
            {users.map((user) => (
              <li key={user.id} className="collab-users__overflow__menu__list__user">
                <Face user={user} />
                <span className="collab-users__overflow__menu__list__user__name">{formatUserFullname(user)}</span>
              </li>
            ))}
          </ul>
        </div>
      </div>
    )
  }
}
