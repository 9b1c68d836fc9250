/*
 * Draws two signs of loading, a spinner and a bar around its content. Neither has state or timing
 * of its own: the class names follow from the props, and the style sheet does the rest.
 */
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'

export const LoadingSpinner = memo(function LoadingSpinner({ wrapperCls = '' }: { wrapperCls?: string }) {
  return <div className={clsx(wrapperCls, 'ov-loading mod-spinner')} />
})

interface LoadingBarProps {
  /**
   * Independent of isLoaded: each adds its own class, and both can be set together.
   */
  isDoneLoading?: boolean
  isLoaded?: boolean
  children?: ReactNode
}

export function LoadingBar({ isDoneLoading = false, isLoaded = false, children }: LoadingBarProps) {
  return (
    <div className={clsx('ov-loading-bar', isDoneLoading && 'mod-done-loading', isLoaded && 'mod-loaded')}>
      <div className="ov-loading-bar__content">{children}</div>
    </div>
  )
}
