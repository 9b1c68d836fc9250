// Kept for its names: nothing in the product uses this file.

import { memo, type ReactNode, useRef } from 'react'
import { useInView } from './useInView.ts'

export interface LazyRowProps {
  rowRenderer: () => ReactNode
  /** What scrolls the list; the row notices by itself when it comes into view. */
  scrollContainer?: Element | null
  minHeight?: number
}

/** Keeps a row's place until the row comes into view for the first time. */
export const LazyRow = memo(function LazyRow({ rowRenderer, minHeight = 100 }: LazyRowProps) {
  const placeholder = useRef<HTMLDivElement>(null)
  const hasBeenInView = useInView(placeholder, true)
  return hasBeenInView ? rowRenderer() : <div ref={placeholder} style={{ height: minHeight }} />
})
