/*
 * Draws a row of two parts and, while swipeout is set, lowers the first part's minimum width by
 * the measured width of the second.
 */
import clsx from 'clsx'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'

interface SwipeoutProps {
  wrapperCls?: string
  swipeout?: boolean
  primary?: ReactNode
  secondary?: ReactNode
}

/** A row that makes room at its end for a second part. */
export function OVOCMSwipeout({ wrapperCls, swipeout = false, primary, secondary }: SwipeoutProps) {
  const measured = useRef<HTMLSpanElement>(null)
  const [width, setWidth] = useState(0)
  // Measures on mount, before the browser paints. With 80 measured, the first part of a 300 pixel
  // row keeps at least 220.
  useLayoutEffect(() => setWidth(measured.current?.offsetWidth ?? 0), [])
  return (
    <span className={clsx('ov-ocm-swipeout', swipeout && 'mod-swipeout', wrapperCls)}>
      <span className="ov-ocm-swipeout__primary" style={swipeout ? { minWidth: `calc(100% - ${width}px)` } : undefined}>
        {primary}
      </span>
      <span className="ov-ocm-swipeout__secondary">
        <span ref={measured}>{secondary}</span>
      </span>
    </span>
  )
}
