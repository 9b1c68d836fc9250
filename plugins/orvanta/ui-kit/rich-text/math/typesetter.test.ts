// @vitest-environment jsdom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { steerView } from '../../testing/steerView.ts'

/** Nearly two thousand elements. */
const LONG = '\\LaTeX '.repeat(70)

let typesetter: typeof import('./typesetter.ts')

// The typesetter keeps its loaded function, its promise and its waiting elements in module
// variables. Without the reset, one test would go on with the state of another.
beforeEach(async () => {
  vi.resetModules()
  document.body.replaceChildren()
  typesetter = await import('./typesetter.ts')
  await typesetter.loadTypesetter()
})

function draw(latex = LONG): Element {
  const place = document.body.appendChild(document.createElement('span'))
  place.className = 'ov-formula'
  typesetter.drawFormula(place, latex)
  return place
}
/**
 * An undrawn place holds its source as plain text, so KaTeX's own class tells the two apart.
 */
const isDrawn = (place: Element) => place.querySelector('.katex') !== null

// The sanitizer is imported here, after the reset, so that it shares the fresh modules of this
// test's typesetter.
test('a text of more formulas than a page can draw at once leaves the others for its place on the page', async () => {
  const { HtmlSanitizer } = await import('#foundation/utils/HtmlSanitizer.ts')
  const text = document.body.appendChild(document.createElement('div'))
  text.innerHTML = HtmlSanitizer.sanitize(`<span class="mathquill-embedded-latex">${LONG}</span>`.repeat(6))
  const formulas = [...text.children]
  expect(formulas.map(isDrawn)).toEqual([true, true, true, true, false, false])
  typesetter.drawLeftFormulas(text)
  expect(formulas.every(isDrawn)).toBe(true)
})

test('of many formulas, those far from the view are drawn as they come near it, or for printing', async () => {
  const note = steerView()
  // Gives the globals back even if an expectation fails.
  onTestFinished(() => void vi.unstubAllGlobals())
  // Leaves 16 of the 20, so places[5] is the tenth formula drawn.
  const places = Array.from({ length: 20 }, () => draw()).slice(4)
  const drawn = () => places.filter(isDrawn).length
  expect([drawn(), places[5]!.textContent]).toEqual([0, LONG])
  note([{ target: places[5]!, isIntersecting: true }])
  await expect.poll(() => isDrawn(places[5]!)).toBe(true)
  expect(drawn()).toBe(1)
  window.dispatchEvent(new Event('beforeprint'))
  expect(drawn()).toBe(16)
})
