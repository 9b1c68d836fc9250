import type { KeyboardEvent } from 'react'

/** Lets the keyboard press what is a button in all but its element. */
export function pressByKey(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Enter' && event.key !== ' ') return
  event.preventDefault()
  event.currentTarget.click()
}
