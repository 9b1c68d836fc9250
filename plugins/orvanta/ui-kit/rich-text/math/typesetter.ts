import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { setMathLoader, setMathRenderer, TYPESETTING } from '#foundation/utils/embeddedMath.ts'

let typeset: typeof import('./typeset.ts').typeset | undefined
let loading: Promise<void> | undefined

/** What each element is to show once the typesetter is there. */
const waiting = new Map<Element, () => void>()

/** Draws a formula into an element. It shows its source until the typesetter has come, and if it can't be read. */
export function drawFormula(element: Element, latex: string, isBlock = false): void {
  const markup = typeset?.(latex, isBlock)
  if (markup) element.innerHTML = markup
  else element.textContent = latex
  if (typeset) return
  waiting.set(element, () => drawFormula(element, latex, isBlock))
  void loadTypesetter()
}

/** Never rejects: without the typesetter formulas stay readable, and the next one tries again. */
export function loadTypesetter(): Promise<void> {
  if (loading) return loading
  loading = import('./typeset.ts').then(
    (loaded) => {
      typeset = loaded.typeset
      for (const drawWaiting of waiting.values()) drawWaiting()
      waiting.clear()
      setMathRenderer((element) => drawFormula(element, element.textContent))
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
