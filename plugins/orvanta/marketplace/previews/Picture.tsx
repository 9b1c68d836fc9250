import clsx from 'clsx'
import { cssUrl } from '#foundation/utils/cssUrl.ts'

export interface PictureProps {
  className: string
  /** An empty address draws an empty picture. */
  src?: string | null
  onError?: () => void
}

/** A thumbnail's picture in its frame. */
export function Picture({ className, src, onError }: PictureProps) {
  return (
    <div className={clsx('list-preview', className)}>
      <img src={src || undefined} alt="" onError={onError} />
    </div>
  )
}

/** A frame that its picture fills. */
export function BackgroundPicture({ className, src, onError }: PictureProps) {
  return (
    <div className={clsx('list-preview', className)} style={{ backgroundImage: toBackground(src) }}>
      {/* A background doesn't tell when it can't be had. */}
      {src && onError && <img hidden src={src} alt="" onError={onError} />}
    </div>
  )
}

export const toBackground = (address?: string | null) => (address ? cssUrl(address) : undefined)
