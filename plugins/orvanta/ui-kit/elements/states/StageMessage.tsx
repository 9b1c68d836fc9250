/*
 * Draws a message from optional parts: an icon or a picture on top, then a title, a text and a
 * link, each of which is left out when its text is empty. An icon wins over the picture, whatever
 * the type is.
 */
import clsx from 'clsx'
import { memo } from 'react'
import commentPicture from './pictures/comment.svg?url'
import imagePicture from './pictures/image.svg?url'

export interface StageMessageProps {
  /** Which picture; any other value shows none. */
  type?: 'image' | 'comment' | 'custom' | ''
  /** The picture's address for the type "custom". */
  imgSrc?: string
  /** An icon in place of the picture. */
  icon?: string
  title?: string
  bodyText?: string
  linkText?: string
  /**
   * Called without the click event. The button depends on linkText alone, so without this callback
   * it is drawn but does nothing.
   */
  onLinkClick?: () => unknown
  /**
   * Off by default, which adds the class "mod-no-animation"; true only leaves that class out.
   */
  animate?: boolean
  small?: boolean
  wrapperCls?: string
  presetIconCls?: string
}

/** Says in a place without content what belongs there. */
export const StageMessage = memo(function StageMessage({
  type = '',
  imgSrc,
  icon = '',
  title = '',
  bodyText = '',
  linkText = '',
  onLinkClick,
  animate = false,
  small = false,
  wrapperCls = '',
  presetIconCls = '',
}: StageMessageProps) {
  // A type without an entry, such as the empty one, gives undefined, and so does "custom" without
  // imgSrc.
  const pictures: Record<string, string | undefined> = { image: imagePicture, comment: commentPicture, custom: imgSrc }
  return (
    <div className={clsx('empty-state', !animate && 'mod-no-animation', small && 'small', wrapperCls, presetIconCls)}>
      {icon ? (
        <div className="icon-container">
          <span className={icon} />
        </div>
      ) : (
        <div className="image-container">
          <img src={pictures[type]} alt="Stage Message" width={175} />
        </div>
      )}
      {title && <h2>{title}</h2>}
      {bodyText && <p>{bodyText}</p>}
      {linkText && (
        <button type="button" className="mod-link-styles" onClick={() => onLinkClick?.()}>
          {linkText}
        </button>
      )}
    </div>
  )
})
