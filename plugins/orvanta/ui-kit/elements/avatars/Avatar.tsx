import clsx from 'clsx'
import { memo } from 'react'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import { readableOn } from '#foundation/utils/readableOn.ts'
import { colorOf } from './avatarColors.ts'

export interface AvatarProps {
  /** Address of a picture; it comes before the icon, and the icon before the text. */
  avatarImg?: string
  iconCls?: string
  /** Usually initials. */
  text?: string
  /** What the background colour follows, with `randomizeBGColor`. */
  id?: string
  randomizeBGColor?: boolean
  /** Width and height in pixels. */
  dimensionBase?: number
  textDivisor?: number
  iconDivisor?: number
  wrapperCls?: string
}

/** A badge that stands for a person or a class. */
export const Avatar = memo(function Avatar({
  avatarImg,
  iconCls,
  text,
  id,
  randomizeBGColor = false,
  dimensionBase = 100,
  textDivisor = 2.5,
  iconDivisor = 2,
  wrapperCls = '',
}: AvatarProps) {
  const color = randomizeBGColor && id ? colorOf(id) : undefined
  return (
    <span
      className={clsx('ov-avatar', wrapperCls)}
      style={{
        width: dimensionBase,
        height: dimensionBase,
        backgroundColor: avatarImg ? 'transparent' : color,
        color: color && !avatarImg ? readableOn(color) : undefined,
      }}
    >
      {avatarImg?.trim() ? (
        <span className="ov-avatar__image" style={{ backgroundImage: cssUrl(avatarImg) }} />
      ) : iconCls?.trim() ? (
        <span className="ov-avatar__icon-container">
          <span
            className={clsx('ov-avatar__icon', iconCls)}
            style={{ fontSize: Math.round(dimensionBase / iconDivisor) }}
          />
        </span>
      ) : (
        text && (
          <span className="ov-avatar__text-container">
            <span className="ov-avatar__text" style={{ fontSize: Math.round(dimensionBase / textDivisor) }}>
              {text}
            </span>
          </span>
        )
      )}
    </span>
  )
})
