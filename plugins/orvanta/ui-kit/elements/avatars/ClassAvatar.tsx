/*
 * Looks up a picture by the subject's id and gives it to `Avatar`, in a frame whose width and
 * height are also its minimum and maximum, so that a flex layout can't stretch or squeeze it.
 */
import clsx from 'clsx'
import { memo } from 'react'
import { Avatar } from './Avatar.tsx'
import { getAvatar } from './getAvatar.ts'

export interface ClassAvatarProps {
  subjectId?: string
  dimensionBase?: number
  wrapperCls?: string
}

/** A class by the picture of its subject. */
export const ClassAvatar = memo(function ClassAvatar({
  subjectId,
  dimensionBase = 100,
  wrapperCls = '',
}: ClassAvatarProps) {
  const size = dimensionBase
  return (
    <span
      className={clsx('ov-avatar--class', wrapperCls)}
      style={{ width: size, height: size, minWidth: size, minHeight: size, maxWidth: size, maxHeight: size }}
    >
      <Avatar dimensionBase={size} avatarImg={getAvatar(subjectId)} id={subjectId} />
    </span>
  )
})
