/**
 * Gives a tap its click when the browser sends none. A touch is remembered when it starts and
 * loses its target when it moves too far or a click arrives; if the target is still there 200 ms
 * after the touch ends, `press` acts on it.
 */
const tapRange = 16
const clickDelay = 200
const toggles = ['file', 'checkbox', 'radio']

interface ActiveTouch {
  x: number
  y: number
  /** Gone when the touch is no tap, or when the page has answered it with a click. */
  target: Element | undefined
}

const touches = new Map<number, ActiveTouch>()

// Capturing on the document sees these events even where an element below stops them.
document.addEventListener('touchstart', handleTouchStart, { capture: true, passive: true })
document.addEventListener('touchmove', handleTouchMove, { capture: true, passive: true })
document.addEventListener('touchend', handleTouchEnd, { capture: true, passive: true })
document.addEventListener('click', handleClick, true)

function handleTouchStart(event: TouchEvent): void {
  // Never remembered, so its moves and its end find no entry and do nothing.
  if (event.target instanceof Element && event.target.closest('.ignore-touch')) return
  for (const { identifier, clientX, clientY, target } of event.changedTouches) {
    touches.set(identifier, { x: clientX, y: clientY, target: target instanceof Element ? target : undefined })
  }
}

function handleTouchMove(event: TouchEvent): void {
  for (const touch of event.changedTouches) followTouch(touch)
}

function handleTouchEnd(event: TouchEvent): void {
  for (const touch of event.changedTouches) {
    const active = followTouch(touch)
    if (!active) continue
    setTimeout(() => {
      if (active.target) press(active.target)
      // A new touch may have taken the same identifier during the delay; its entry must stay.
      if (touches.get(touch.identifier) === active) touches.delete(touch.identifier)
    }, clickDelay)
  }
}

function followTouch({ identifier, clientX, clientY }: Touch): ActiveTouch | undefined {
  const active = touches.get(identifier)
  if (!active) return undefined
  // The target is not given back when the finger returns.
  if (Math.abs(clientX - active.x) > tapRange || Math.abs(clientY - active.y) > tapRange) active.target = undefined
  return active
}

function handleClick(event: MouseEvent): void {
  const clicked = event.target as Node
  for (const touch of touches.values()) {
    // The click may land on a child of the tapped element or on one around it; both count as the
    // answer.
    if (touch.target?.contains(clicked) || clicked.contains(touch.target ?? null)) touch.target = undefined
  }
}

/** Does what the click would have done that the page never got. */
function press(element: Element): void {
  // Text fields need the cursor rather than a click. SVG elements have no `click()`, so they get
  // an event.
  if (element instanceof HTMLInputElement && !toggles.includes(element.type.toLowerCase())) element.focus()
  else if (element instanceof HTMLElement) element.click()
  else element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
}
