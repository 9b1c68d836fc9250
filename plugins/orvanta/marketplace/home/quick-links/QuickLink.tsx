import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'

export interface QuickLinkProps {
  wrapperCls?: string
  /** Ends the name of the tile's own style class. */
  variantCls?: string
  iconCls?: string
  text?: string
  /** The route that the tile opens; "#" stays on the page. */
  linkHREF?: string
  rel?: string
  /** Width and height in pixels. */
  sizeBase?: number
  disabled?: boolean
  onClick?: () => unknown
  children?: ReactNode
}

/** Below this size two lines of text need smaller letters. */
const ROOMY = 140

/** A square tile that opens one of the teaching tools. */
export function QuickLink({
  wrapperCls,
  variantCls = '',
  iconCls,
  text,
  linkHREF = '#',
  rel,
  sizeBase = 160,
  disabled = false,
  onClick,
  children,
}: QuickLinkProps) {
  const handleClick = (event: MouseEvent) => {
    if (disabled) event.preventDefault()
    else onClick?.()
  }
  return (
    <a
      className={clsx(
        'ov-quicklink',
        variantCls && `ov-quicklink${variantCls}`,
        sizeBase < ROOMY && 'mod-small',
        wrapperCls,
      )}
      href={linkHREF === '#' ? '#!/' : `#!${linkHREF}`}
      title={text}
      rel={rel}
      style={{ width: sizeBase, height: sizeBase }}
      onClick={handleClick}
      {...(disabled && { disabled, 'aria-disabled': true, tabIndex: -1 })}
    >
      <span className="ov-quicklink__content">
        {iconCls && <span className={clsx('ov-quicklink__icon', iconCls)} aria-hidden="true" />}{' '}
        {text && <span className="ov-quicklink__text">{text}</span>}
        {children}
      </span>
    </a>
  )
}
