/*
 * Checks the columns BubbleNames asks for: 12 names give 12 / 6 = 2, and 400 give 400 / √800 ≈
 * 14.1, rounded up to 15.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { BubbleNames } from './parts.tsx'

test.each([
  ['a few', 12, 2],
  ['a hall', 400, 15],
])('the names of %s who gave the same answer leave others room beside it', (_, count, columns) => {
  const names = Array.from({ length: count }, (_, index) => `Kim ${index}`)
  expect(renderToStaticMarkup(<BubbleNames names={names} />)).toContain(`--columns:${columns}"`)
})
