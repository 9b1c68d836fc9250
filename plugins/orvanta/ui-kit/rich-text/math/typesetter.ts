import { untilLoaded } from '#foundation/routing/untilLoaded.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { setMathLoader, setMathRenderer, TYPESETTING } from '#foundation/utils/embeddedMath.ts'

let typeset: typeof import('./typeset.ts').typeset | undefined
let loading: Promise<void> | undefined

/** Elements of all formulas on a page, which take a second or two. A test of two hundred questions has half as many. */
const MOST_ON_PAGE = 60_000
const RECOUNT_TIME = 1000

/** Those that were there when they were last counted. */
const counted = { elements: 0, time: 0 }
/** Those that were drawn since, some of them in the place of others. */
let added = 0

/** What each element is to show once the typesetter is there. */
const waiting = new Map<Element, () => void>()

/** Draws a formula into the element. It shows its source until the typesetter has come, and if it can't be read. */
export function drawFormula(element: Element, latex: string, isBlock = false): void {
  const markup = hasRoom() ? typeset?.(latex, isBlock) : undefined
  if (markup) element.innerHTML = markup
  else element.textContent = latex
  added += element.getElementsByTagName('*').length
  if (typeset) return
  waiting.set(element, () => drawFormula(element, latex, isBlock))
  void loadTypesetter()
}

/** The texts of many people may be on a page together. Where they ask for too much, the rest stays as its source. */
function hasRoom(): boolean {
  if (counted.elements + added <= MOST_ON_PAGE) return true
  const time = performance.now()
  if (added > 0 || time - counted.time > RECOUNT_TIME) {
    Object.assign(counted, { elements: document.querySelectorAll('.katex *').length, time })
    added = 0
  }
  return counted.elements <= MOST_ON_PAGE
}

/** Never rejects: without the typesetter formulas stay readable, and the next one tries again. */
export function loadTypesetter(): Promise<void> {
  if (loading) return loading
  loading = untilLoaded(() => import('./typeset.ts')).then(
    (loaded) => {
      typeset = loaded.typeset
      for (const draw of waiting.values()) draw()
      waiting.clear()
      setMathRenderer((element) => drawFormula(element, element.textContent ?? ''))
    },
    (error) => {
      loading = undefined
      ErrorLog.error('typesetter -> load', error)
    },
  )
  document.documentElement.setAttribute(TYPESETTING, '')
  void whenTypeset().then(() => document.documentElement.removeAttribute(TYPESETTING))
  return loading
}

/** For printing: settles when the formulas that this page has met are typeset and its fonts have come. */
export async function whenTypeset(): Promise<void> {
  await loading
  // Screens draw again after the typesetter has come, and only laid-out text asks for its fonts.
  await new Promise((resolve) => setTimeout(resolve))
  document.body.getBoundingClientRect()
  await document.fonts?.ready
}

setMathLoader(loadTypesetter)
