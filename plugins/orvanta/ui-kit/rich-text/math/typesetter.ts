import { FORMULA_CLASS } from '#foundation/richText/keptMarkup.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { setMathLoader, setMathRenderer, TYPESETTING } from '#foundation/utils/embeddedMath.ts'

let typeset: typeof import('./typeset.ts').typeset | undefined
let loading: Promise<void> | undefined

const RECOUNT_TIME = 1000
const FORMULAS = `.${FORMULA_CLASS}`
/** Elements that are drawn at once, in a tenth of a second. Beyond it formulas are drawn as they come near the view. */
const MOST_AT_ONCE = 6000

/** Those that were there when they were last counted. */
const counted = { elements: 0, time: 0 }
/** Those that were drawn since, some of them in the place of others. */
let added = 0
/** Whether these are on the page by now: a text is drawn before it gets its place. */
let isPlaced = true

/** What each element is to show once the typesetter is there. */
const waiting = new Map<Element, () => void>()

/** Those that are drawn once they come near the view, or are printed. */
const distant = new WeakMap<Element, () => number>()
/** Of these, the ones that are near and wait for their turn. */
const near = new Set<Element>()
let isDrawingNear = false
let observer: IntersectionObserver | undefined

/**
 * Draws a formula into the element of a page. It shows its source until the typesetter has come and the formula is near
 * the view, and if it can't be read.
 */
export function drawFormula(element: Element, latex: string, isBlock = false): void {
  distant.delete(element)
  if (!typeset || hasRoom() || !('IntersectionObserver' in window)) {
    draw(element, latex, isBlock)
    return
  }
  element.textContent = latex
  distant.set(element, () => draw(element, latex, isBlock))
  observer ??= new IntersectionObserver(noteNear, { rootMargin: '50%', scrollMargin: '50%' })
  // Tells anew where it is.
  observer.unobserve(element)
  observer.observe(element)
}

/** To be called when a safe text has come onto the page, before the browser draws it: the formulas that it left for its place there. */
export function drawLeftFormulas(text: Element | null): void {
  if (!typeset) return
  for (const formula of text?.querySelectorAll(FORMULAS) ?? []) {
    if (formula.childElementCount === 0 && !distant.has(formula)) drawFormula(formula, formula.textContent)
  }
}

/** Tells how much work it was, in elements. */
function draw(element: Element, latex: string, isBlock = false): number {
  const markup = typeset?.(latex, isBlock)
  if (markup) element.innerHTML = markup
  else element.textContent = latex
  const work = element.getElementsByTagName('*').length
  added += work
  if (isPlaced) setTimeout(() => (isPlaced = true))
  isPlaced = false
  if (typeset) return work
  waiting.set(element, () => drawFormula(element, latex, isBlock))
  void loadTypesetter()
  return work
}

function noteNear(entries: IntersectionObserverEntry[]): void {
  for (const { target, isIntersecting } of entries) {
    near.delete(target)
    if (isIntersecting && distant.has(target)) near.add(target)
  }
  if (!isDrawingNear) drawNextNear()
}

function drawNextNear(): void {
  isDrawingNear = near.size > 0
  if (isDrawingNear) requestAnimationFrame(drawNear)
}

/** A part of them, so that the page can be used between one part and the next. */
function drawNear(): void {
  isDrawingNear = false
  let work = 0
  for (const element of near) {
    if (work > MOST_AT_ONCE / 4) break
    near.delete(element)
    work += drawDistant(element)
  }
  drawNextNear()
}

function drawDistant(element: Element): number {
  const work = distant.get(element)?.() ?? 0
  distant.delete(element)
  return work
}

function drawAllDistant(): void {
  for (const element of document.querySelectorAll(`.ov-formula, ${FORMULAS}`)) drawDistant(element)
}

/** Whether the page has few enough formulas to draw another one at once. */
function hasRoom(): boolean {
  if (counted.elements + added <= MOST_AT_ONCE) return true
  const time = performance.now()
  if (isPlaced && (added > 0 || time - counted.time > RECOUNT_TIME)) {
    Object.assign(counted, { elements: document.querySelectorAll('.katex *').length, time })
    added = 0
  }
  return counted.elements + added <= MOST_AT_ONCE
}

/** Never rejects: without the typesetter formulas stay readable, and the next one tries again. */
export function loadTypesetter(): Promise<void> {
  if (loading) return loading
  loading = import('./typeset.ts').then(
    (loaded) => {
      typeset = loaded.typeset
      for (const drawWaiting of waiting.values()) drawWaiting()
      waiting.clear()
      setMathRenderer((element) => {
        if (hasRoom()) draw(element, element.textContent)
      })
    },
    (error) => {
      loading = undefined
      ErrorLog.error('typesetter -> load', error)
    },
  )
  document.documentElement.setAttribute(TYPESETTING, '')
  void whenLaidOut().then(() => document.documentElement.removeAttribute(TYPESETTING))
  return loading
}

/** For printing: settles when the formulas that this page has met are typeset and its fonts have come. */
export async function whenTypeset(): Promise<void> {
  await loading
  drawAllDistant()
  await whenLaidOut()
}

async function whenLaidOut(): Promise<void> {
  await loading
  // Screens draw again after the typesetter has come, and only laid-out text asks for its fonts.
  await new Promise((resolve) => setTimeout(resolve))
  document.body.getBoundingClientRect()
  await document.fonts?.ready
}

setMathLoader(loadTypesetter)
globalThis.addEventListener?.('beforeprint', drawAllDistant)
