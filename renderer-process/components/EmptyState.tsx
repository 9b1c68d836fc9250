import clsx from 'clsx'
import { Link } from './Link.tsx'

export interface EmptyStateProps {
  /** Icon class. */
  icon: string
  headingText: string
  bodyText?: string
  linkText?: string
  linkAction?: () => unknown
  /** Class of the icon's animation, for example "zoomIn". */
  animation?: string
  smallIcon?: boolean
  wrapperCls?: string
}

/** Says what is missing, in place of a panel's content. */
export function EmptyState({
  icon = '',
  headingText = 'Empty State Header',
  bodyText = '',
  linkText = '',
  linkAction,
  animation = '',
  smallIcon = false,
  wrapperCls = '',
}: EmptyStateProps) {
  return (
    <div className={clsx('empty-state', { 'mod-small': smallIcon }, wrapperCls)}>
      <div className={clsx('icon-container', animation)}>
        <span className={clsx('icon', icon)} aria-hidden="true" />
      </div>
      <h2>{headingText}</h2>
      {bodyText && <p>{bodyText}</p>}
      {linkText && <Link text={linkText} action={linkAction} />}
    </div>
  )
}
