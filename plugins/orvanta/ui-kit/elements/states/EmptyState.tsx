/*
 * Wraps EmptyBlock for places without results, with general texts where the caller gives none and
 * the caller's children below them.
 */
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { EmptyBlock } from './EmptyBlock.tsx'

export interface EmptyStateProps {
  wrapperCls?: string
  title?: string
  description?: string
  children?: ReactNode
}

/** A search or list without results. */
export const EmptyState = memo(function EmptyState({
  wrapperCls = '',
  title = lang.elementEmptyState.genericTitle,
  description = lang.elementEmptyState.genericDescription,
  children,
}: EmptyStateProps) {
  // The class "empty-state" is set in any case; wrapperCls only adds to it, unlike in
  // EmptyContainer, where it replaces it.
  return (
    <EmptyBlock className={clsx('empty-state', wrapperCls)} title={title} description={description}>
      {children}
    </EmptyBlock>
  )
})
