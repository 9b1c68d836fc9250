// @vitest-environment jsdom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { steerView } from '../../testing/steerView.ts'

/** Nearly two thousand elements. */
const LONG = '\\LaTeX '.repeat(70)

let typesetter: typeof import('./typesetter.ts')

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
const isDrawn = (place: Element) => place.querySelector('.katex') !== null

test('a page draws only as many formulas as it can lay out, and others once these have gone', async () => {
  const drawn = Array.from({ length: 34 }, () => isDrawn(draw()))
  expect([drawn[0], drawn.filter(Boolean).length, drawn.at(-1)]).toEqual([true, 32, false])
  document.body.replaceChildren()
  await expect.poll(() => isDrawn(draw())).toBe(true)
})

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
  onTestFinished(() => void vi.unstubAllGlobals())
  const places = Array.from({ length: 20 }, () => draw()).slice(4)
  const drawn = () => places.filter(isDrawn).length
  expect([drawn(), places[5]!.textContent]).toEqual([0, LONG])
  note([{ target: places[5]!, isIntersecting: true }])
  await expect.poll(() => isDrawn(places[5]!)).toBe(true)
  expect(drawn()).toBe(1)
  // More than a view can show wait until others have left it.
  note(places.map((target) => ({ target, isIntersecting: true })))
  await expect.poll(drawn).toBe(8)
  note(places.slice(0, 4).map((target) => ({ target, isIntersecting: false })))
  await expect.poll(drawn).toBeGreaterThan(8)
  window.dispatchEvent(new Event('beforeprint'))
  expect(drawn()).toBe(16)
  // Texts that wait to be looked at come only now.
  const { drawForPaper } = await import('../../elements/states/forPaper.ts')
  drawForPaper(() => places.push(draw()))
  expect(drawn()).toBe(17)
})

test('formulas that are too large to be shown are not all tried at once, and the others are drawn none the less', async () => {
  const note = steerView()
  onTestFinished(() => void vi.unstubAllGlobals())
  const drawAll = vi.spyOn((await import('katex')).default, 'renderToString')
  const tooLarge = Array.from({ length: 30 }, (_, at) => draw(`\\begin{matrix}${at}${'&'.repeat(960)}\\end{matrix}`))
  expect(drawAll.mock.calls.length).toBeLessThan(10)
  const places = [...tooLarge, draw('x^2')]
  note(places.map((target) => ({ target, isIntersecting: true })))
  await expect.poll(() => isDrawn(places.at(-1)!)).toBe(true)
  expect(tooLarge.some(isDrawn)).toBe(false)
})
