// Kept for its names: nothing in the product uses this file.

import { useCallback } from 'react'
import { LazyRow } from '../states/LazyRow.tsx'
import { SimpleList, type SimpleListProps, type SimpleListRow } from './SimpleList.tsx'

export interface LazyListProps<Item extends object> extends SimpleListProps<Item> {
  /** Height that a row takes before it is drawn, in pixels. */
  rowMinHeight?: number
}

/** A list whose rows are drawn only once they come into view. */
export function LazyList<Item extends object>({ rowMinHeight, rowRenderer, ...list }: LazyListProps<Item>) {
  const renderLazily = useCallback(
    (row: SimpleListRow<Item>) => (
      <LazyRow minHeight={rowMinHeight} scrollContainer={row.scrollContainer} rowRenderer={() => rowRenderer(row)} />
    ),
    [rowMinHeight, rowRenderer],
  )
  return <SimpleList {...list} rowRenderer={renderLazily} />
}
