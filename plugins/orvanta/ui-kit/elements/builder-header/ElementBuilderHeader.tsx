/*
 * Lays out a header as three parts in a row: actions, a title and more actions.
 * `ElementBuilderHeader` places whatever nodes it is given, and the two containers only add the
 * classes that position and group the buttons inside those ends. Nothing here keeps state.
 */
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'

export interface ElementBuilderHeaderProps {
  wrapperCls?: string
  /** The name of the document, or an `EditableTitle`. */
  title?: ReactNode
  /** Usually a `BuilderHeaderContainer` with actions; the same at the other end. */
  leftActions?: ReactNode
  rightActions?: ReactNode
}

/** The header of builders and players: actions, the title, and more actions. */
export const ElementBuilderHeader = memo(function ElementBuilderHeader({
  wrapperCls,
  title,
  leftActions,
  rightActions,
}: ElementBuilderHeaderProps) {
  // A plain string gets its own `h1`, with a `title` that shows the whole text on hover. Any other
  // node is placed as it is and has to bring its own heading, as `EditableTitle` does.
  return (
    <header className={clsx('builder-header', wrapperCls)}>
      {leftActions}
      <div className="builder-header__title">{typeof title === 'string' ? <h1 title={title}>{title}</h1> : title}</div>
      {rightActions}
    </header>
  )
})

const SIDES: Record<string, string> = {
  left: 'builder-header__left-container-inner',
  right: 'builder-header__right-container-inner',
}

export interface BuilderHeaderContainerProps {
  position?: 'left' | 'right'
  wrapperCls?: string
  children?: ReactNode
}

export const BuilderHeaderContainer = memo(function BuilderHeaderContainer({
  position = 'right',
  wrapperCls = '',
  children,
}: BuilderHeaderContainerProps) {
  // The side only picks a class; it doesn't move the container to the other slot of the header.
  return <div className={clsx(SIDES[position], wrapperCls)}>{children}</div>
})

export interface BuilderHeaderActionsContainerProps {
  wrapperCls?: string
  children?: ReactNode
}

export const BuilderHeaderActionsContainer = memo(function BuilderHeaderActionsContainer({
  wrapperCls = '',
  children,
}: BuilderHeaderActionsContainerProps) {
  return <div className={clsx('builder-header__actions-container', wrapperCls)}>{children}</div>
})
