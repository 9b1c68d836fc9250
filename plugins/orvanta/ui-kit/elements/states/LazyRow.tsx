import { memo, type ReactNode, useRef } from 'react'
import { useHasBeenInView } from './useHasBeenInView.ts'

export interface LazyRowProps {
  rowRenderer: () => ReactNode
  /** The element that scrolls the list. */
  scrollContainer: Element | null | undefined
  minHeight?: number
}

/** Keeps a row's place until the row comes into view for the first time. */
export const LazyRow = memo(function LazyRow({ rowRenderer, scrollContainer, minHeight = 100 }: LazyRowProps) {
  const placeholder = useRef<HTMLDivElement>(null)
  const hasBeenInView = useHasBeenInView(placeholder, scrollContainer)
  return hasBeenInView ? rowRenderer() : <div ref={placeholder} style={{ height: minHeight }} />
})
