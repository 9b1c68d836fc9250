/*
 * Runs the check over small pieces of code, each as a file named page.ts: some calls have to be
 * reported by name, others have to pass.
 */
import { expect, test } from 'vitest'
import { findTooNew } from './too-new.mjs'

test.each([
  ['a method that came later', 'names.toSorted()', '.toSorted'],
  ["a class's own function", 'URL.canParse(address)', 'URL.canParse'],
  ['a class', 'new OffscreenCanvas(1, 1)', 'OffscreenCanvas'],
  ['an expression that spoils its file', 'text.split(/(?<=,)/)', 'lookbehind'],
  ['an old method', 'names.sort()', undefined],
  ['a call that minds it', 'menu.showPopover?.()', undefined],
  ['a method of the same name', 'class Menu { showPopover() {} }\nmenu.showPopover()', undefined],
  ['a function that is filled in', 'fill(URL, { canParse() {} })\nURL.canParse(address)', undefined],
])('%s', (_, code, found) => {
  // Undefined stands for a piece that must give no line at all.
  expect(findTooNew([{ path: 'page.ts', code }])).toEqual(found ? [`page.ts: ${found}`] : [])
})
