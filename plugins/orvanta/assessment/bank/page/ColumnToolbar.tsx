/*
 * Lays out a bar with an optional back button, one group of buttons at the start and another at
 * the end. The groups come in as ready nodes, and the labelled button exported beside the bar
 * serves both the callers and the bar's own way back.
 */
import clsx from 'clsx'
import type { ComponentProps, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'

export interface ColumnToolbarProps {
  leftButtons?: ReactNode
  rightButtons?: ReactNode
  /** On a small screen it offers the way back to the column before. */
  columnNavigation?: boolean
  onColumnNavigationClick?: () => unknown
}

/** The bar on top of a column. */
export function ColumnToolbar({ leftButtons, rightButtons, ...props }: ColumnToolbarProps) {
  // A missing group leaves no wrapper behind, since `buttons &&` then gives back the empty value
  // itself.
  const group = (className: string, buttons: ReactNode) =>
    buttons && (
      <div className={className}>
        <div className="toolbar-button-group">{buttons}</div>
      </div>
    )
  return (
    <div className="ov-toolbar horizontal">
      {props.columnNavigation && (
        <div className="toolbar-navigation">
          <ToolbarButton
            className="previous"
            icon="p-icon-angle-left"
            text={lang.core.header.backTo}
            onClick={props.onColumnNavigationClick}
          />
        </div>
      )}
      <div className="toolbar-inner">
        {group('toolbar-start', leftButtons)}
        {group('toolbar-end', rightButtons)}
      </div>
    </div>
  )
}

export function ToolbarButton({
  icon,
  text,
  className,
  ...button
}: ComponentProps<'button'> & { icon: string; text: string }) {
  // The spread comes last, so a caller's `onClick`, `disabled` or even `type` wins over what
  // stands before it; `className` is taken out first and merged.
  return (
    <button type="button" className={clsx('toolbar-button', className)} {...button}>
      <span className={icon} aria-hidden />
      <span className="ov-cut">{text}</span>
    </button>
  )
}
