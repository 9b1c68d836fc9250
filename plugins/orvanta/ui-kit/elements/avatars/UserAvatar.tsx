import clsx from 'clsx'
import { memo } from 'react'
import { joinInitials } from '#foundation/users/userNames.ts'
import { Avatar } from './Avatar.tsx'

export interface UserAvatarProps {
  firstName?: string
  lastName?: string
  id?: string
  avatarImg?: string
  dimensionBase?: number
  textDivisor?: number
  randomizeBGColor?: boolean
  wrapperCls?: string
}

/** A person's picture, else the initials. */
export const UserAvatar = memo(function UserAvatar({
  firstName = '',
  lastName = '',
  id = '',
  avatarImg = '',
  dimensionBase = 100,
  textDivisor = 2.5,
  randomizeBGColor = true,
  wrapperCls = '',
}: UserAvatarProps) {
  return (
    <span className={clsx('ov-avatar--user', wrapperCls)} style={{ width: dimensionBase, height: dimensionBase }}>
      <Avatar
        text={getInitials(firstName, lastName)}
        dimensionBase={dimensionBase}
        textDivisor={textDivisor}
        id={id}
        randomizeBGColor={randomizeBGColor}
        avatarImg={avatarImg}
      />
    </span>
  )
})

/** As the names write them; none unless both names are known. */
export function getInitials(firstName: string, lastName: string): string | undefined {
  return firstName && lastName ? joinInitials(firstCharacter(firstName), firstCharacter(lastName)) : undefined
}

/** Some characters take two code units, which mustn't be parted. */
export const firstCharacter = (text: string): string => String.fromCodePoint(text.codePointAt(0)!)
