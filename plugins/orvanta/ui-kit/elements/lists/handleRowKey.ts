import type { KeyboardEvent } from 'react'

/**
 * The keyboard of a row that can be pressed as a whole: arrows, Home and End lead to the others, Enter and Space press it.
 * Keys pressed on the buttons inside are theirs.
 */
export function handleRowKey(event: KeyboardEvent<HTMLElement>): void {
  const { currentTarget: row, target, key, altKey, metaKey } = event
  if (target !== row || altKey || metaKey) return
  const rows = [...row.parentElement!.querySelectorAll<HTMLElement>(':scope > [tabindex]')]
  const index = rows.indexOf(row)
  const goals: Record<string, HTMLElement | undefined> = {
    ArrowDown: rows[index + 1],
    ArrowUp: rows[index - 1],
    Home: rows[0],
    End: rows.at(-1),
  }
  if (key === 'Enter' || key === ' ') row.click()
  else if (goals[key]) goals[key].focus()
  else return
  event.preventDefault()
}
