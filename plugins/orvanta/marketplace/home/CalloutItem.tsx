import clsx from 'clsx'
import type { ReactNode } from 'react'

export interface CalloutItemProps {
  wrapperCls?: string
  title?: string
  description?: string
  /** The route that a link of text opens. */
  link?: string
  imgPath?: string
  /** The link's text, or what stands in its place. */
  linkElement?: ReactNode
  onClick?: (link: string) => unknown
  /** Advertises one of our programs. */
  isMarketing?: boolean
}

/** A card that tells of something and leads there. */
export function CalloutItem({
  wrapperCls,
  title = '',
  description = '',
  link = '#',
  imgPath,
  linkElement = '',
  onClick,
  isMarketing = false,
}: CalloutItemProps) {
  const isText = typeof linkElement === 'string'
  return (
    <li
      className={clsx('ov-card ov-callout-item', isText && 'mod-text-link', isMarketing && 'mod-marketing', wrapperCls)}
    >
      {imgPath && <img src={imgPath} alt={description} loading="lazy" />}
      <h3>{title}</h3>
      <p>{description}</p>
      {isText ? (
        <a
          className={clsx('ov-callout-item__link button button-secondary', isMarketing && 'p-icon-download')}
          href={link === '#' ? '#!/' : `#!${link}`}
          onClick={() => onClick?.(link)}
        >
          {linkElement}
        </a>
      ) : (
        linkElement
      )}
    </li>
  )
}
