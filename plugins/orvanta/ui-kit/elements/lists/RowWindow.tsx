import { type ReactNode, useEffect, useRef, useState } from 'react'

interface RowWindowProps<Item> {
  items: readonly Item[]
  renderRow: (item: Item, index: number) => ReactNode
}

interface RowRange {
  start: number
  end: number
}

/** Shorter lists are drawn whole. */
const LONG_LIST = 200
/** Rows come and go in steps that keep lists of one, two, three, four, six or eight columns in line. */
const STEP = 24

/** The rows of a list. Of a long one, only those within a screen's height of what is seen are in the page. */
export function RowWindow<Item>({ items, renderRow }: RowWindowProps<Item>) {
  const before = useRef<HTMLLIElement>(null)
  const after = useRef<HTMLLIElement>(null)
  const [range, setRange] = useState<RowRange>({ start: 0, end: 2 * STEP })
  const [rowHeight, setRowHeight] = useState(0)
  const isLong = items.length > LONG_LIST

  useEffect(() => {
    if (!isLong) return
    const follow = () => {
      // A list that is out of sight at first can be measured only later.
      if (!rowHeight) return setRowHeight(averageHeight(before.current!, after.current!))
      const next = rowsInView(before.current!.getBoundingClientRect().top, rowHeight, window.innerHeight)
      setRange((shown) => (shown.start === next.start && shown.end === next.end ? shown : next))
    }
    follow()
    const forget = () => setRowHeight(0)
    // Scrolling doesn't bubble: this way the list needn't know which element scrolls it.
    document.addEventListener('scroll', follow, { capture: true, passive: true })
    window.addEventListener('resize', forget)
    return () => {
      document.removeEventListener('scroll', follow, { capture: true })
      window.removeEventListener('resize', forget)
    }
  }, [isLong, rowHeight])

  if (!isLong) return items.map(renderRow)
  const end = Math.min(range.end, items.length)
  const start = Math.min(range.start, end)
  return (
    <>
      <li ref={before} className="ov-list__gap" aria-hidden style={{ height: start * rowHeight }} />
      {items.slice(start, end).map((item, index) => renderRow(item, start + index))}
      <li ref={after} className="ov-list__gap" aria-hidden style={{ height: (items.length - end) * rowHeight }} />
    </>
  )
}

/** What is seen, and as much again above and below it. */
export function rowsInView(listTop: number, rowHeight: number, viewHeight: number): RowRange {
  const rowAt = (y: number) => Math.max(0, (y - listTop) / rowHeight)
  return {
    start: Math.floor(rowAt(-viewHeight) / STEP) * STEP,
    end: Math.ceil((rowAt(2 * viewHeight) + 1) / STEP) * STEP,
  }
}

/** Height that a row adds to the list; where several stand side by side, each adds its part. */
function averageHeight(before: Element, after: Element): number {
  const siblings = [...before.parentElement!.children]
  const count = siblings.indexOf(after) - siblings.indexOf(before) - 1
  return (after.getBoundingClientRect().top - before.getBoundingClientRect().bottom) / count
}
