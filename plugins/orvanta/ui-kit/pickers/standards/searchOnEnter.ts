import type { KeyboardEvent } from 'react'

/**
 * For the capturing `keydown` around a search's fields: Enter in one of them searches, and neither submits a form
 * around them nor answers a dialog. In an open list it chooses, as ever.
 */
export function searchOnEnter(event: KeyboardEvent, search: () => void): void {
  const { target } = event
  if (event.key !== 'Enter' || !(target instanceof HTMLInputElement)) return
  event.preventDefault()
  if (target.getAttribute('aria-expanded') === 'true') return
  event.stopPropagation()
  search()
}
