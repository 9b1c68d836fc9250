import { type FocusEvent, type KeyboardEvent, type RefObject, useEffect, useRef } from 'react'
import { isRightToLeft } from '../elements/readingDirection.ts'

/**
 * The keyboard of a table whose cells are buttons, or of a list of buttons: arrows, Home and End go from one to the next,
 * and Tab goes past them all. Each of these buttons has this class, and `tabIndex={-1}`.
 */
export function useCellKeys<Holder extends HTMLTableElement | HTMLUListElement>(cellClass: string) {
  const table: RefObject<Holder | null> = useRef(null)
  const cell = `button.${cellClass}`
  const stop = `${cell}[tabindex="0"]`
  useEffect(() => {
    // The row with the one that Tab comes to may have gone.
    if (!table.current?.querySelector(stop)) table.current?.querySelector(cell)?.setAttribute('tabindex', '0')
  })
  const onFocus = ({ target }: FocusEvent) => {
    if (!target.matches(cell)) return
    for (const other of table.current!.querySelectorAll(stop)) other.setAttribute('tabindex', '-1')
    target.setAttribute('tabindex', '0')
  }
  const onKeyDown = (event: KeyboardEvent) => {
    const holder = table.current!
    const lines = 'rows' in holder ? holder.rows : holder.children
    const rows = Array.from(lines, (line) => placesIn(line, cell))
    const goal = findGoal(
      rows.filter((row) => row.length > 0),
      event,
    )
    if (!goal) return
    event.preventDefault()
    goal.focus({ preventScroll: true })
    goal.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  }
  return { ref: table, onFocus, onKeyDown }
}

/** Cells that wait to be drawn lie behind an empty one, which a key brings into view: the next press then finds them. */
function placesIn(line: Element, cell: string): HTMLElement[] {
  const places = line.querySelectorAll<HTMLElement>(`${cell}, td[colspan]:empty`)
  return [...places].flatMap((place) => Array(place instanceof HTMLTableCellElement ? place.colSpan : 1).fill(place))
}

function findGoal(rows: HTMLElement[][], { key, target, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent) {
  const row = rows.findIndex((cells) => cells.includes(target as HTMLElement))
  if (row < 0 || metaKey || altKey || shiftKey) return undefined
  const cells = rows[row]!
  const column = cells.indexOf(target as HTMLElement)
  // A row of headings lacks the first cell.
  const inRow = (other: number) => rows[other]?.at(column - cells.length)
  const before = isRightToLeft(target as HTMLElement) ? 1 : -1
  if (key === 'ArrowUp') return inRow(row - 1)
  if (key === 'ArrowDown') return inRow(row + 1)
  if (key === 'ArrowLeft') return cells[column + before]
  if (key === 'ArrowRight') return cells[column - before]
  const goesFar = ctrlKey || cells.length === 1
  if (key === 'Home') return (goesFar ? rows[0] : cells)?.[0]
  return key === 'End' ? (goesFar ? rows.at(-1) : cells)?.at(-1) : undefined
}
