/*
 * Shows a user as a background picture, taken from the record or drawn as an SVG with the
 * initials. Rendering and `getCachedAvatarPath` both go through `findRecord`, so either of them
 * fills the map of records that all avatars on the page share. A record stays until a picture of
 * the person's own replaces it or `clearCache` empties the map.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { mayLoadByItself } from '#foundation/richText/addresses.ts'
import { joinInitials } from '#foundation/users/userNames.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { readableOn } from '#foundation/utils/readableOn.ts'
import { colorOf } from './avatarColors.ts'
import { firstCharacter } from './UserAvatar.tsx'

/** What the avatar reads of a user record. */
export interface AvatarUser {
  globalId?: string
  id?: string
  avatarPath?: string
  firstName?: string
  lastName?: string
}

/**
 * A person's own picture has only the path; colour and letters come with a drawn one.
 */
interface AvatarRecord {
  avatarPath: string
  color?: string
  letters?: string
}

export interface InitialsAvatarProps extends BaseProps {
  user?: AvatarUser
  /** A size class, such as "large" or "small". */
  size?: string
  wrapperCls?: string
}

/** Stands for a person without a name. */
const PERSON = '\ue619'

const records = new Map<string, AvatarRecord>()

/** Always a picture: the person's own, or one drawn from the initials and kept as long as the page. */
export class InitialsAvatar extends BaseComponent<InitialsAvatarProps> {
  static override readonly defaultProps: InitialsAvatarProps = {
    ...BaseComponent.defaultProps,
    user: {},
    size: '',
    wrapperCls: '',
  }

  /**
   * Avatars already on the page keep their picture until they render again.
   */
  static clearCache(): void {
    records.clear()
  }

  /**
   * Not a mere lookup: for a person not met before it draws the picture and stores it.
   */
  static getCachedAvatarPath(user?: AvatarUser): string {
    return findRecord(user).avatarPath
  }

  override render(): ReactNode {
    const { user, size, wrapperCls } = this.props
    const { avatarPath, color, letters } = findRecord(user)
    const picture = avatarPath && {
      backgroundImage: cssUrl(avatarPath),
      backgroundSize: 'cover',
      backgroundRepeat: 'no-repeat',
    }
    return (
      <span
        className={clsx('avatar', size, wrapperCls)}
        style={{ ...picture, backgroundColor: color, backgroundPosition: '50% 50%' }}
      >
        {!avatarPath && letters}
      </span>
    )
  }
}

/** A picture that was known once is kept when a later record of the same person lacks it. */
function findRecord(user: AvatarUser = {}): AvatarRecord {
  const id = user.globalId || user.id
  // An address that `mayLoadByItself` refuses counts as no picture, and the kept or drawn one is
  // used.
  const own = user.avatarPath && mayLoadByItself(user.avatarPath) ? { avatarPath: user.avatarPath } : undefined
  // Nothing is stored without an id, or all such people would share one record.
  if (!id) return own ?? draw('', user)
  // The order matters: a new picture replaces the kept record, and a kept record spares a new
  // drawing, even if the name has changed since.
  const record = own ?? records.get(id) ?? draw(id, user)
  records.set(id, record)
  return record
}

function draw(id: string, { firstName, lastName }: AvatarUser): AvatarRecord {
  // The colour follows the id, not the name: 'ab' adds up to 97 + 98 = 195, and 195 % 17 = 8 picks
  // '#37a581'.
  const color = colorOf(id)
  const ink = readableOn(color)
  const isNamed = Boolean(firstName || lastName)
  // One known name is enough here; the other's place is taken by '#'.
  const letters = isNamed ? joinInitials(initialOf(firstName), initialOf(lastName)) : PERSON
  // A name may begin with '<' or '&', which would break the SVG unescaped. The baseline at about
  // 341 lies a third of the font size below the middle, 256, so that capitals look centred. The
  // nameless figure is 24 units wide, scaled to 288, which leaves 112 on either side.
  const drawing = isNamed
    ? `<text x="256" y="${512 / 1.5}" text-anchor="middle" font-family="Arial, sans-serif" font-size="256" font-weight="bold" fill="${ink}">${escapeHtml(letters)}</text>`
    : `<g transform="translate(112 112) scale(12)" fill="none" stroke="${ink}" stroke-width="2" stroke-linecap="round"><path d="M19 21v-2a4 4 0 0 0-4-4H9a4 4 0 0 0-4 4v2"/><circle cx="12" cy="7" r="4"/></g>`
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512"><path fill="${color}" d="M0 0h512v512H0z"/>${drawing}</svg>`
  // Unencoded, the '#' of the first colour would end the address and cut off the picture.
  return { color, letters, avatarPath: `data:image/svg+xml,${encodeURIComponent(svg)}` }
}

/**
 * The page's language decides the capital: Turkish turns 'i' into 'İ'. An empty name must not
 * reach `firstCharacter`, which needs at least one character.
 */
const initialOf = (name?: string) => (name ? firstCharacter(name).toLocaleUpperCase(formatLocale()) : '#')
