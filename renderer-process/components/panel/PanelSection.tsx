/*
 * Lays out one block of a panel: an optional heading and a body for the content.
 */
import clsx from 'clsx'
import type { CSSProperties, ReactNode } from 'react'

export interface PanelSectionProps {
  /**
   * An empty title leaves out the whole header, not just its text.
   */
  title?: string
  fullHeight?: boolean
  /**
   * Applies to the body around the children, not to the outer block.
   */
  style?: CSSProperties
  children?: ReactNode
  wrapperCls?: string
}

/** A block of a panel, with a heading when it has a title. */
export function PanelSection({ title = '', fullHeight = false, style, children, wrapperCls = '' }: PanelSectionProps) {
  return (
    <div className={clsx('panel-section', { 'mod-full': fullHeight }, wrapperCls)}>
      {title && (
        <header className="panel-section-header">
          <h2>{title}</h2>
        </header>
      )}
      <div className="panel-section-body" style={style}>
        {children}
      </div>
    </div>
  )
}
