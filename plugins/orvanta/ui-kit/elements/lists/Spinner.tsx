import clsx from 'clsx'
import { memo } from 'react'

/** Covers its block while it loads. */
export const Spinner = memo(function Spinner({ isFullHeight = false }: { isFullHeight?: boolean }) {
  return <div className={clsx('loading type-spinner', isFullHeight && 'full-height')} />
})
