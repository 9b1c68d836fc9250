/*
 * Draws a warning icon above a title and a text that the caller supplies.
 */
import clsx from 'clsx'
import type { CSSProperties } from 'react'

interface LearnerUnsupportedStateProps {
  errorTitle?: string
  errorSubText?: string
  /**
   * Counts as true when left out. With false the element stays in the page, hidden by both a class
   * and the `hidden` attribute, which keeps it from screen readers too.
   */
  isVisible?: boolean
  wrapperCls?: string
  contextInlineStyles?: CSSProperties
}

/** Stands in for what this device can't show. */
export function LearnerUnsupportedState(props: LearnerUnsupportedStateProps) {
  const { errorTitle, errorSubText, isVisible = true, wrapperCls, contextInlineStyles } = props
  return (
    <div
      className={clsx(wrapperCls, !isVisible && 'hide', 'unsupported-state empty-state error')}
      style={contextInlineStyles}
      hidden={!isVisible}
    >
      <div className="icon-container">
        <span className="p-icon-warning" aria-hidden="true" />
      </div>
      <h2>{errorTitle}</h2>
      <p>{errorSubText}</p>
    </div>
  )
}
