const DOUBLE_PRESS = { time: 500, distance: 40 }

interface Press {
  timeStamp: number
  clientX: number
  clientY: number
}

let previous: Press | undefined
let latest: Press | undefined

globalThis.document?.addEventListener(
  'click',
  (event) => {
    previous = latest
    latest = event
  },
  true,
)

/**
 * Whether the press that is under way is the second of a double one whose first was at what lay there before something
 * new has opened under the finger.
 */
export function wasMeantForEarlier(openedAt: number): boolean {
  // A key's press has no place.
  if (!previous || !latest || (!latest.clientX && !latest.clientY)) return false
  const distance = Math.hypot(latest.clientX - previous.clientX, latest.clientY - previous.clientY)
  const isDouble = latest.timeStamp - previous.timeStamp < DOUBLE_PRESS.time && distance < DOUBLE_PRESS.distance
  return isDouble && previous.timeStamp < openedAt
}

/** Keeps the second press of a double one from what lies under the dialog that the first has closed. */
export function catchSecondPress(): void {
  // A key's press has no place.
  if (!latest || (!latest.clientX && !latest.clientY)) return
  if (performance.now() - latest.timeStamp > DOUBLE_PRESS.time) return
  const catcher = document.createElement('div')
  catcher.className = 'ov-press-catcher'
  // Windows that close by a press beside them take no notice of it.
  catcher.dataset.reactAriaTopLayer = 'true'
  // The focus has just gone back to where it was.
  catcher.addEventListener('mousedown', (event) => event.preventDefault())
  const { time, distance } = DOUBLE_PRESS
  const [left, top] = [latest.clientX - distance, latest.clientY - distance]
  Object.assign(catcher.style, {
    left: `${left}px`,
    top: `${top}px`,
    width: `${2 * distance}px`,
    height: `${2 * distance}px`,
  })
  document.body.append(catcher)
  setTimeout(() => catcher.remove(), time)
}
