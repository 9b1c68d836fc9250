import { PRINT_FRAME } from '#foundation/constants/PRINT_FRAME.ts'

/** So many come at once, as in an ordinary text. */
const AT_ONCE = 10
/** Pixels of one that is drawn in no time. */
const LIGHT = 100_000

const known = new WeakSet<HTMLImageElement>()
const hidden = new Map<HTMLImageElement, Animation>()
/** Of the hidden ones, those that have come. */
const waiting = new Set<HTMLImageElement>()
let places = AT_ONCE
let isRunning = false

/**
 * To be called before the browser draws a text. The page waits until all pictures that are new are decoded, which takes half a
 * minute for some hundred large ones, of few bytes. So these come one by one, and stay drawn.
 */
export function drawPicturesInTurn(text: Element | null): void {
  // What is printed isn't drawn before.
  if (!text || window.name === PRINT_FRAME) return
  for (const picture of text.querySelectorAll('img')) {
    if (known.has(picture)) continue
    known.add(picture)
    if (places > 0) places--
    else hide(picture)
    run()
  }
}

function hide(picture: HTMLImageElement): void {
  addEventListener('beforeprint', showAll)
  // Editors read their text back from the page, with its styles.
  hidden.set(picture, picture.animate({ visibility: 'hidden' }, { fill: 'forwards' }))
  const settle = () => {
    if (picture.naturalWidth * picture.naturalHeight <= LIGHT) show(picture)
    else if (hidden.has(picture)) waiting.add(picture)
    run()
  }
  if (picture.complete) settle()
  else for (const end of ['load', 'error']) picture.addEventListener(end, settle, { once: true })
}

function show(picture: HTMLImageElement): void {
  hidden.get(picture)?.cancel()
  hidden.delete(picture)
  waiting.delete(picture)
}

function run(): void {
  if (isRunning) return
  isRunning = true
  requestAnimationFrame(drawNext)
}

/** With each frame, as these stand still while pictures are decoded, and timers don't. */
function drawNext(): void {
  const [next] = waiting
  if (next) show(next)
  else if (places < AT_ONCE) places++
  isRunning = false
  if (waiting.size > 0 || places < AT_ONCE) run()
}

function showAll(): void {
  for (const picture of hidden.keys()) show(picture)
}
