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
