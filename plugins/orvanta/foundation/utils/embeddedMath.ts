import { createAtom } from 'mobx'
import { FORMULA_CLASS } from '../richText/keptMarkup.ts'

const SELECTOR = `.${FORMULA_CLASS}`

/** Marks a page's root while its formulas wait for the typesetter, for whoever prints it from another window. */
export const TYPESETTING = 'data-typesetting'

/** Draws the formula whose LaTeX text an element holds into that element. */
export type MathRenderer = (element: Element) => void

let renderMath: MathRenderer | undefined
let loadRenderer: (() => unknown) | undefined
const rendererAtom = createAtom('math renderer')

/** What fetches the renderer when the first formula is met. */
export function setMathLoader(loader: () => unknown): void {
  loadRenderer = loader
}

/** Until the typesetter brings its renderer formulas show as their LaTeX text; observers then draw them again. */
export function setMathRenderer(renderer: MathRenderer | undefined): void {
  renderMath = renderer
  rendererAtom.reportChanged()
}

/** Whether a formula lies inside the element; the element itself doesn't count. */
export function hasEmbeddedMath(element: ParentNode): boolean {
  return element.querySelector(SELECTOR) !== null
}

/** The inner HTML of an element, or of the first of several, with its formulas drawn. The element stays as it is. */
export function renderEmbeddedMath(element: Element | ArrayLike<Element>): string {
  const original = 'cloneNode' in element ? element : element[0]
  if (!original) return ''
  rendererAtom.reportObserved()
  if (!renderMath && hasEmbeddedMath(original)) loadRenderer?.()
  const copy = original.cloneNode(true) as Element
  for (const formula of copy.querySelectorAll(SELECTOR)) renderMath?.(formula)
  return copy.innerHTML
}
