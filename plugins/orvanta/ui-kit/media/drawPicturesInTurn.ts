import { PRINT_FRAME } from '#foundation/constants/PRINT_FRAME.ts'

/** So many come at once, as on an ordinary card. */
const AT_ONCE = 10
/** Pixels after which the others wait for the next frame: browsers decode a few photos of a phone side by side. */
const OF_FRAME = 40_000_000
/** Frames in which pictures are asked whether they have come, as a busy phone tells of it only seconds later. Then they tell. */
const ASKED = 600

const known = new WeakSet<HTMLImageElement>()
const hidden = new Map<HTMLImageElement, { wait: Animation; isInList: boolean }>()
let places = AT_ONCE
/** Frames since something has come. */
let quiet = 0
let isRunning = false

/** The same for the pictures of a text, of which an editor may write some anew. */
export function drawPicturesInTurn(text: Element | null): void {
  for (const picture of text?.querySelectorAll('img') ?? []) drawPictureInTurn(picture)
}

/**
 * To be called before the browser draws a picture that others have made. The page waits until all that are new are decoded, which
 * takes a minute for some hundred large ones, of few bytes. So these come a few at a time, and stay drawn.
 */
export function drawPictureInTurn(picture: HTMLImageElement, isInList = false): void {
  // What is printed isn't drawn before.
  if (known.has(picture) || window.name === PRINT_FRAME) return
  known.add(picture)
  if (isInList || places === 0) hide(picture, isInList)
  else places--
  run()
}

function hide(picture: HTMLImageElement, isInList: boolean): void {
  addEventListener('beforeprint', showAll)
  // Editors read their text back from the page, with its styles.
  hidden.set(picture, { wait: picture.animate({ visibility: 'hidden' }, { fill: 'forwards' }), isInList })
  for (const end of ['load', 'error']) picture.addEventListener(end, run)
  quiet = 0
}

function show(picture: HTMLImageElement): void {
  hidden.get(picture)?.wait.cancel()
  hidden.delete(picture)
}

function run(): void {
  if (isRunning) return
  isRunning = true
  requestAnimationFrame(drawNext)
}

/** With each frame, as these stand still while pictures are decoded, and timers don't. */
function drawNext(): void {
  const come = [...hidden].filter(([{ complete, isConnected }]) => complete || !isConnected)
  // Those of lists lie behind what is worked on.
  const line = come.toSorted(([, one], [, other]) => Number(one.isInList) - Number(other.isInList))
  quiet = line.length === 0 ? quiet + 1 : 0
  if (quiet > 0) places = Math.min(places + 1, AT_ONCE)
  let pixels = 0
  for (const [next] of line) {
    show(next)
    // What has gone meanwhile takes nobody's turn.
    if (next.isConnected) pixels += next.naturalWidth * next.naturalHeight
    if (pixels >= OF_FRAME) break
  }
  isRunning = false
  if ((hidden.size > 0 && quiet < ASKED) || places < AT_ONCE) run()
}

function showAll(): void {
  for (const picture of hidden.keys()) show(picture)
}
