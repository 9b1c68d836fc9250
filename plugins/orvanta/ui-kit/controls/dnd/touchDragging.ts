import { scrollAtEdge } from './scrollAtEdge.ts'

/** How long a finger rests on a thing before it picks it up; a finger that moves earlier scrolls. */
const HOLD_MS = 300
const HOLD_SLACK = 10
/** By these a thing is picked up as soon as the finger moves. */
const GRIPS = '.move-handle, .ov-grip'
/** On these something can be dropped. */
const GOALS = '[data-drop-target-for-element]'
/** So many pixels beside one a thing still falls onto it: whoever holds it sees neither the finger's tip nor the place. */
const REACH = [24, 48]

let users = 0
let stop: (() => void) | undefined

/**
 * Lets a grip or a long press drag where the browser offers dragging to the mouse alone: the finger's way becomes
 * the same drag events. One watch serves the whole page; gives back the function that gives it up.
 */
export function enableTouchDragging(): () => void {
  if (users++ === 0) stop = watchTouches()
  return () => {
    if (--users === 0) stop?.()
  }
}

interface TouchDrag {
  source: HTMLElement
  data: DataTransfer
  picture: HTMLElement
  offset: { x: number; y: number }
  over: Element | null
  touch: Touch
  /** The frame in which a list under the finger scrolls next. */
  frame: number
}

function watchTouches(): () => void {
  let holding: { timer: ReturnType<typeof setTimeout>; touch: Touch; gripped?: HTMLElement } | undefined
  let drag: TouchDrag | undefined
  const watch = new AbortController()
  const listen = (types: string, listener: (event: TouchEvent) => void) => {
    const options = { capture: true, passive: false, signal: watch.signal }
    for (const type of types.split(' ')) window.addEventListener(type, listener as (event: Event) => void, options)
  }
  const letGo = () => {
    clearTimeout(holding?.timer)
    holding = undefined
  }

  listen('touchstart', ({ target, touches }) => {
    letGo()
    const source = (target as Element).closest<HTMLElement>('[draggable="true"]')
    const touch = touches[0]!
    if (!source || drag || touches.length > 1) return
    const timer = setTimeout(() => {
      drag = pickUp(source, touch)
    }, HOLD_MS)
    holding = { timer, touch, gripped: (target as Element).closest(GRIPS) ? source : undefined }
  })
  listen('touchmove', (event) => {
    const touch = event.touches[0]!
    if (!drag && holding?.gripped) {
      drag = pickUp(holding.gripped, holding.touch)
      letGo()
    }
    if (drag) {
      if (event.cancelable) event.preventDefault()
      move(drag, touch)
    } else if (holding && distance(touch, holding.touch) > HOLD_SLACK) letGo()
  })
  listen('touchend touchcancel', (event) => {
    letGo()
    if (!drag) return
    // Keeps the browser from making a click of it.
    if (event.cancelable) event.preventDefault()
    putDown(drag, event.changedTouches[0]!, event.type === 'touchend')
    drag = undefined
  })
  // The finger's other events would end the drag, open a menu or start the browser's own drag beside this one.
  listen('pointermove contextmenu dragstart', (event) => {
    if (!drag || !event.isTrusted) return
    event.stopImmediatePropagation()
    event.preventDefault()
  })
  return () => {
    letGo()
    if (drag) putDown(drag, drag.touch, false)
    watch.abort()
  }
}

const distance = (a: Touch, b: Touch) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY)

function pickUp(source: HTMLElement, touch: Touch): TouchDrag | undefined {
  const data = new DataTransfer()
  if (!send('dragstart', source, touch, data)) return undefined
  const { left, top, width } = source.getBoundingClientRect()
  const picture = source.cloneNode(true) as HTMLElement
  picture.classList.add('ov-touch-drag-picture')
  picture.style.width = `${width}px`
  document.body.append(picture)
  const offset = { x: left - touch.clientX, y: top - touch.clientY }
  const drag = { source, data, picture, offset, over: null, touch, frame: 0 }
  move(drag, touch)
  keepScrolling(drag, touch, performance.now())
  return drag
}

/** A finger that rests at an edge sends no events. One that has only just picked its thing up there scrolls nothing. */
function keepScrolling(drag: TouchDrag, start: Touch, since: number): void {
  drag.frame = requestAnimationFrame(() => {
    const now = performance.now()
    const { touch, over, source } = drag
    const seconds = Math.min(now - since, 50) / 1000
    // Its own list scrolls on while the thing is held over a bar beside it.
    const scrolls = (list: Element | null) => scrollAtEdge(list, touch.clientX, touch.clientY, seconds)
    if (distance(touch, start) > HOLD_SLACK && (scrolls(over) || scrolls(source))) move(drag, touch)
    keepScrolling(drag, start, now)
  })
}

function move(drag: TouchDrag, touch: Touch): void {
  drag.touch = touch
  drag.picture.style.translate = `${touch.clientX + drag.offset.x}px ${touch.clientY + drag.offset.y}px`
  const over = findGoal(drag.source, touch.clientX, touch.clientY)
  if (over !== drag.over) {
    if (over) send('dragenter', over, touch, drag.data, drag.over)
    if (drag.over) send('dragleave', drag.over, touch, drag.data, over)
    drag.over = over
  }
  if (over) send('dragover', over, touch, drag.data)
}

/** What lies under the finger, or else a goal close to it. */
function findGoal(source: HTMLElement, x: number, y: number): Element | null {
  const under = document.elementFromPoint(x, y)
  if (under?.closest(GOALS)) return under
  const near = REACH.flatMap((reach) => [
    document.elementFromPoint(x, y - reach),
    document.elementFromPoint(x, y + reach),
    document.elementFromPoint(x - reach, y),
    document.elementFromPoint(x + reach, y),
  ])
  return near.find((element) => element?.closest(GOALS) && !source.contains(element)) ?? under
}

function putDown(drag: TouchDrag, touch: Touch, isDropped: boolean): void {
  cancelAnimationFrame(drag.frame)
  drag.picture.remove()
  if (isDropped && drag.over) send('drop', drag.over, touch, drag.data)
  send('dragend', drag.source, touch, drag.data)
}

function send(type: string, target: Element, touch: Touch, dataTransfer: DataTransfer, relatedTarget?: Element | null) {
  const { clientX, clientY } = touch
  const event = { bubbles: true, cancelable: true, composed: true, clientX, clientY, dataTransfer, relatedTarget }
  return target.dispatchEvent(new DragEvent(type, event))
}
