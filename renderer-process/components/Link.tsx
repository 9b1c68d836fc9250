import clsx from 'clsx'
import type { MouseEvent } from 'react'

export interface LinkProps {
  text?: string
  icon?: string
  /** Opened in a window of its own, which learns nothing of this one. */
  url?: string
  action?: () => unknown
  wrapperCls?: string
}

export function Link({ text = '', icon = '', url, action, wrapperCls = '' }: LinkProps) {
  const handleClick = (event: MouseEvent) => {
    if (!url) event.preventDefault()
    action?.()
  }
  return (
    <a
      className={clsx('shell-link', wrapperCls)}
      href={url ?? '#'}
      target="_blank"
      rel="noopener noreferrer"
      onClick={handleClick}
    >
      <i className={icon} aria-hidden="true" />
      {text}
    </a>
  )
}
