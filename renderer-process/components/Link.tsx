import clsx from 'clsx'
import type { MouseEvent } from 'react'
import { pressByKey } from './pressByKey.ts'

export interface LinkProps {
  text?: string
  icon?: string
  /** Opened in a window of its own, which learns nothing of this one. */
  url?: string
  action?: () => unknown
  wrapperCls?: string
}

export function Link({ text = '', icon = '', url, action, wrapperCls = '' }: LinkProps) {
  const className = clsx('shell-link', wrapperCls)
  const content = (
    <>
      <i className={icon} aria-hidden="true" />
      <bdi>{text}</bdi>
    </>
  )
  if (url) {
    return (
      <a className={className} href={url} target="_blank" rel="noopener noreferrer" onClick={() => action?.()}>
        {content}
      </a>
    )
  }
  const handleClick = (event: MouseEvent) => {
    // The box whose label it may stand in is none of its business.
    event.preventDefault()
    action?.()
  }
  return (
    // Any address, "#" too, would open in a new window with a middle click.
    // biome-ignore lint/a11y/useSemanticElements: a button doesn't break within a sentence
    <span role="button" tabIndex={0} className={className} onClick={handleClick} onKeyDown={pressByKey}>
      {content}
    </span>
  )
}
