// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { drawFormula, loadTypesetter } from './typesetter.ts'

/** Nearly four thousand elements. */
const LONG = '\\LaTeX '.repeat(140)

test('a page draws only as many formulas as it can lay out, and others once these have gone', async () => {
  await loadTypesetter()
  const draw = () => {
    const place = document.body.appendChild(document.createElement('p'))
    drawFormula(place, LONG)
    return place.querySelector('.katex') !== null
  }
  const isDrawn = Array.from({ length: 18 }, draw)
  expect([isDrawn[0], isDrawn.filter(Boolean).length, isDrawn.at(-1)]).toEqual([true, 16, false])
  document.body.replaceChildren()
  await expect.poll(draw, { timeout: 5000 }).toBe(true)
})
