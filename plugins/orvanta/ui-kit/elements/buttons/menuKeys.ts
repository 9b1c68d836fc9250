const ENTRIES = [
  '[role^="menuitem"]:not([aria-disabled="true"])',
  '.AriaMenuButton-menuItem__link:not(.mod-disabled)',
  '.AriaMenuButton-menu > li > button:not(:disabled)',
].join()

/** The keyboard of an open menu: arrows, Home and End, first letters, Enter and Space. Tells whether the key was its own. */
export function handleMenuKey(menu: HTMLElement, event: KeyboardEvent): boolean {
  const entries = [...menu.querySelectorAll<HTMLElement>(ENTRIES)]
  const current = entries.indexOf(document.activeElement as HTMLElement)
  if (event.key === 'Enter' || event.key === ' ') {
    entries[current]?.click()
    return current >= 0
  }
  const goal = findGoal(entries, current, event)
  goal?.focus()
  return goal !== undefined
}

export function focusFirstEntry(menu: HTMLElement): void {
  menu.querySelector<HTMLElement>(ENTRIES)?.focus()
}

function findGoal(entries: HTMLElement[], current: number, event: KeyboardEvent): HTMLElement | undefined {
  if (event.key === 'ArrowDown') return entries[(current + 1) % entries.length]
  if (event.key === 'ArrowUp') return entries.at(current <= 0 ? -1 : current - 1)
  // The other keys belong to whatever else has the focus, such as a field of the page.
  if (current < 0) return undefined
  if (event.key === 'Home') return entries[0]
  if (event.key === 'End') return entries.at(-1)
  if (event.key.length !== 1 || event.ctrlKey || event.metaKey || event.altKey) return undefined
  const letter = event.key.toLocaleLowerCase()
  const after = [...entries.slice(current + 1), ...entries.slice(0, current + 1)]
  return after.find((entry) => entry.textContent?.trim().toLocaleLowerCase().startsWith(letter))
}
