interface Ahead {
  place: HTMLElement
  label: string
  /** What was typed even before. */
  typed: string
  /** Enter came behind the next score, and then perhaps this. */
  onEnter: (typed: string) => void
}

/**
 * Until the next score field takes the focus, one out of sight has it, and hands on what is typed meanwhile. So nobody waits
 * for a slow line, and a tablet's keyboard stays open.
 */
export function typeAhead({ place, label, typed, onEnter }: Ahead): HTMLElement {
  const left = document.activeElement
  const ahead = document.createElement('textarea')
  Object.assign(ahead, { className: 'ov-hidden-label', inputMode: 'decimal', ariaLabel: label, value: typed })
  place.append(ahead)
  ahead.focus({ preventScroll: true })
  const handOn = (next: EventTarget | null) => {
    ahead.remove()
    // A score that couldn't be saved is corrected first.
    if (!ahead.value || next === left || !(next instanceof HTMLInputElement)) return
    const [score, ...more] = ahead.value.split('\n')
    next.setRangeText(score!, 0, next.value.length, 'end')
    next.dispatchEvent(new InputEvent('input', { bubbles: true }))
    if (more.length > 0) onEnter(more.join('\n'))
  }
  // Whoever gives the focus away may still be drawing the next field.
  ahead.addEventListener('blur', ({ relatedTarget }) => queueMicrotask(() => handOn(relatedTarget)), { once: true })
  return ahead
}
