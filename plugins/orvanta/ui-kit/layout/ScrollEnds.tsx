import './scroll-ends.css'
import { useLayoutEffect, useRef, useState } from 'react'
import { isRightToLeft } from '../elements/readingDirection.ts'

const NO_ENDS = { before: false, after: false }

/**
 * Stands in a row that scrolls sideways, and gives it a button at each end behind which there is more. The wheel moves
 * such a row, too. The keyboard needs no buttons: what it reaches comes into sight by itself.
 */
export function ScrollEnds() {
  const mark = useRef<HTMLSpanElement>(null)
  const [{ before, after }, setMore] = useState(NO_ENDS)

  useLayoutEffect(() => {
    const row = mark.current!.parentElement!
    const measure = () => {
      const way = Math.abs(row.scrollLeft)
      const next = { before: way > 1, after: way + row.clientWidth < row.scrollWidth - 1 }
      setMore((last) => (last.before === next.before && last.after === next.after ? last : next))
    }
    const handleWheel = ({ target, deltaX, deltaY }: WheelEvent) => {
      const isInMenu = (target as Element).closest('[popover]')
      if (!deltaX && !isInMenu) row.scrollBy({ left: isRightToLeft(row) ? -deltaY : deltaY })
    }
    const sizes = new ResizeObserver(measure)
    const observeSizes = () => {
      sizes.disconnect()
      for (const element of [row, ...row.children]) sizes.observe(element)
    }
    const tools = new MutationObserver(observeSizes)
    const listening = new AbortController()
    observeSizes()
    tools.observe(row, { childList: true })
    row.addEventListener('scroll', measure, listening)
    row.addEventListener('wheel', handleWheel, { passive: true, signal: listening.signal })
    return () => {
      sizes.disconnect()
      tools.disconnect()
      listening.abort()
    }
  }, [])

  const scroll = (direction: 1 | -1) => {
    const row = mark.current!.parentElement!
    const step = direction * 0.7 * row.clientWidth
    row.scrollBy({ left: isRightToLeft(row) ? -step : step, behavior: 'smooth' })
  }
  const end = (icon: string, direction: 1 | -1) => (
    <button
      type="button"
      className={icon}
      tabIndex={-1}
      aria-hidden
      data-repeats
      // The text that is being written keeps the focus.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => scroll(direction)}
    />
  )
  return (
    <>
      <span ref={mark} className="ov-scroll-end mod-before">
        {before && end('p-icon-caret-left', -1)}
      </span>
      <span className="ov-scroll-end">{after && end('p-icon-caret-right', 1)}</span>
    </>
  )
}
