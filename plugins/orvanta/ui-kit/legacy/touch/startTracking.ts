import { BrowserInfo } from '#foundation/components/BrowserInfo.ts'

/** A finger that has moved further than this, in pixels, scrolls or drags. */
const TAP_SLACK = 16
const MOBILE_DELAY = 400
const DELAY = 150
/** A touch of more milliseconds is a long press. */
const LONGEST_TAP = 500
/** What scrolled so few milliseconds before a touch was still moving. */
const SCROLL_PAUSE = 100

const CLICKED_INPUTS = ['file', 'checkbox', 'radio']

interface TrackedTouch {
  x: number
  y: number
  since: number
  /** Gone once the touch is no tap or has made its click. */
  target?: Element
}

/**
 * Some boards and tablets tap without clicking. Watches all touches of the page, and clicks what was tapped if the
 * browser doesn't. An element of the class "ignore-touch" is left alone.
 */
export function startTracking(): void {
  const { body } = document
  if (!body) return
  const touches = new Map<number, TrackedTouch>()
  const listen = (type: string, handle: (event: TouchEvent) => void) =>
    body.addEventListener(type, handle as EventListener, { capture: true, passive: true })

  let scrolled: { area: Node; at: number } | undefined
  const noteScroll = ({ target }: Event) => {
    scrolled = { area: target as Node, at: performance.now() }
  }
  document.addEventListener('scroll', noteScroll, { capture: true, passive: true })

  listen('touchstart', ({ target, changedTouches, touches: fingers }) => {
    const since = performance.now()
    const pressed = target as Element
    const stopsScroll = scrolled && since - scrolled.at < SCROLL_PAUSE && scrolled.area.contains(pressed)
    // While one hand writes on the card, another may press a button, for which the browser makes no click.
    const all = fingers.length > 1 ? Array.from(fingers) : []
    const surface = all.length > 1 ? surfaceOf(pressed) : undefined
    const joined = all.filter((finger) => surfaceOf(finger.target) === surface)
    const isGesture = joined.length > 1
    if (isGesture) for (const { identifier } of joined) touches.delete(identifier)
    if (isGesture || surface || stopsScroll || pressed.closest('.ignore-touch')) return
    for (const { identifier, clientX, clientY, target } of changedTouches) {
      touches.set(identifier, { x: clientX, y: clientY, since, target: target as Element })
    }
  })
  const forgetMoved = ({ changedTouches }: TouchEvent) => {
    for (const { identifier, clientX, clientY } of changedTouches) {
      const touch = touches.get(identifier)
      if (touch && Math.max(Math.abs(clientX - touch.x), Math.abs(clientY - touch.y)) > TAP_SLACK) {
        touch.target = undefined
      }
    }
  }
  listen('touchmove', forgetMoved)
  listen('touchcancel', ({ changedTouches }) => {
    for (const { identifier } of changedTouches) touches.delete(identifier)
  })
  listen('touchend', (event) => {
    forgetMoved(event)
    for (const { identifier } of event.changedTouches) {
      const touch = touches.get(identifier)
      if (!touch) continue
      if (performance.now() - touch.since > LONGEST_TAP) touch.target = undefined
      setTimeout(
        () => {
          if (touch.target) tap(touch.target)
          // The finger may be down again by now.
          if (touches.get(identifier) === touch) touches.delete(identifier)
        },
        BrowserInfo.isMobile ? MOBILE_DELAY : DELAY,
      )
    }
  })
  listen('click', ({ target }) => {
    const clicked = target as Element
    for (const touch of touches.values()) {
      if (touch.target?.contains(clicked) || clicked.contains(touch.target ?? null)) touch.target = undefined
    }
  })
}

/** What takes its touches itself, and so has no part in the browser's gestures. A finger may also be on the bare document. */
function surfaceOf(pressed: EventTarget): Element | undefined {
  for (let element = pressed instanceof Element ? pressed : null; element; element = element.parentElement)
    if (getComputedStyle(element).touchAction === 'none') return element
  return undefined
}

function tap(target: Element): void {
  if (target instanceof HTMLInputElement && !CLICKED_INPUTS.includes(target.type)) target.focus()
  else if (target instanceof HTMLElement) target.click()
  else target.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
}
