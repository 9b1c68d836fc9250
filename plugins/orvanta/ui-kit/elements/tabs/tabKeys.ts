/*
 * Finds the tab that a key leads to, then focuses and clicks it, so that a tab set needs only its
 * click handler to choose.
 */
import type { KeyboardEvent } from 'react'
import { sidewardKeys } from '../readingDirection.ts'

/** The keyboard of a row of tabs: arrows, Home and End choose another tab, as does the first letter of its `data-letters`. */
export function handleTabKey(event: KeyboardEvent<HTMLElement>): void {
  const tabs = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')].filter(
    (tab) => !tab.matches('.hidden, [hidden]'),
  )
  // Keys pressed in something inside a tab give -1 and are left alone.
  const current = tabs.indexOf(event.target as HTMLElement)
  if (current < 0 || event.ctrlKey || event.altKey || event.metaKey) return
  const goal = findGoal(tabs, current, event.key)
  if (!goal) return
  event.preventDefault()
  goal.focus()
  goal.click()
}

function findGoal(tabs: HTMLElement[], current: number, key: string): HTMLElement | undefined {
  const [forward, back] = sidewardKeys(tabs[current]!)
  if (key === 'Enter' || key === ' ') return tabs[current]
  if (key === forward || key === 'ArrowDown') return tabs[(current + 1) % tabs.length]
  // From the first tab this is `at(-1)`, the last one.
  if (key === back || key === 'ArrowUp') return tabs.at(current - 1)
  if (key === 'Home') return tabs[0]
  if (key === 'End') return tabs.at(-1)
  if (key.length !== 1) return undefined
  const letter = key.toLocaleLowerCase()
  // The search begins after the current tab and wraps: at 1 of four it tries 2, 3, 0.
  const after = [...tabs.slice(current + 1), ...tabs.slice(0, current)]
  return after.find((tab) => tab.dataset.letters?.toLocaleLowerCase().startsWith(letter))
}
