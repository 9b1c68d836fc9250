import { type Focusable, FocusPlace, focused } from './FocusPlace.ts'

/** The keys by which something on the page opens or goes away. */
const ACTING_KEYS = ['Enter', ' ', 'Escape', 'Delete', 'Backspace']
/** In milliseconds. What has opened may first have to load, and a dialog gives the focus back itself. */
const STEP = 100
const PATIENCE = 5000

/** Where the keyboard was at the last such key, or has been since. */
let place: FocusPlace | undefined
/** Has the focus in the place of what had it. */
let standIn: Focusable | undefined
let timer: ReturnType<typeof setInterval> | undefined
let stepsLeft = 0
let isLost = false

/**
 * Keeps the place of whoever works by keyboard. When what had the focus is gone after a key, the focus goes to what stands
 * there now, and not to the top of the page; to a button that was only busy it comes back.
 */
export function keepFocus(): void {
  document.addEventListener('keydown', handleKeyDown, true)
  // Whoever points at something has a new place.
  document.addEventListener('pointerdown', forget, true)
}

/** What has the focus, or had it when the key was pressed that has just hidden it. */
export function currentPlace(): FocusPlace | undefined {
  const holder = focused()
  return holder && holder !== standIn ? new FocusPlace(holder, place) : place
}

function handleKeyDown({ key }: KeyboardEvent): void {
  if (!ACTING_KEYS.includes(key)) return
  note()
  stepsLeft = PATIENCE / STEP
  timer ??= setInterval(check, STEP)
}

function note(holder = focused()): void {
  if (!holder || holder === standIn) return
  if (holder !== place?.element) place = new FocusPlace(holder, place)
  standIn = undefined
  isLost = false
}

function check(): void {
  const holder = focused()
  note(holder)
  // Whoever thinks for long about a question goes on below it afterwards.
  if (place?.below && holder === place.element) return
  if (!place || stepsLeft-- <= 0) forget()
  else if (holder && holder !== standIn) return
  else if (!isLost) {
    isLost = true
    if (place.isOpenField) forget()
  } else if (place.focus()) standIn = undefined
  else if (!holder) standIn = place.focusNeighbour()
}

function forget(): void {
  clearInterval(timer)
  timer = place = standIn = undefined
}
