const TAB_STOPS =
  ':is(a[href], button, input, select, textarea, [contenteditable="true"], [tabindex="0"]):not(:disabled, [tabindex="-1"])'

type Key = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'target' | 'defaultPrevented' | 'preventDefault'>

/** Lets Tab go round in a panel that covers the page: from the last control on to the first, and back. */
export function turnAround(event: Key, panel: HTMLElement): void {
  if (event.key !== 'Tab' || event.defaultPrevented) return
  const stops = [...panel.querySelectorAll<HTMLElement>(TAB_STOPS)].filter((stop) => stop.getClientRects().length > 0)
  const [end, goal] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  // The panel itself has the focus at first.
  const isLeaving = event.target === end || (event.shiftKey && (event.target as Element).contains(end!))
  if (!goal || !isLeaving) return
  event.preventDefault()
  goal.focus()
}
