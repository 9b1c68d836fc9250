/*
 * Gives `canDraw` one drawing that explodes when it is drawn and one that merely has a style
 * sheet.
 */
import { expect, test } from 'vitest'
import { canDraw } from './canDraw.ts'

test('a drawing of the web that would take a browser for ever is told from a detailed one', async () => {
  const draw = (content: string) =>
    canDraw(Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90">${content}</svg>`))
  // Each group shows the one before it ten times, so `g8` asks for `g0` 10^8 times.
  const groups = Array.from({ length: 8 }, (_, level) => {
    return `<g id="g${level + 1}">${`<use href="#g${level}"/>`.repeat(10)}</g>`
  })
  expect(await draw(`<g id="g0"/>${groups.join('')}`)).toBe(false)
  expect(await draw('<style>rect { fill: red }</style><rect width="9" height="9"/>')).toBe(true)
})
