/*
 * Checks `stylesWidely` on pairs of a selector and the expected answer.
 */
import { expect, test } from 'vitest'
import { stylesWidely } from './has-looks.mjs'

// After `.thumb:has(…)`, `+ span` is wide, as `span` has no class, id or attribute, while `+
// .name` is not. `.box:has(.list), .box > *` passes because each part between commas is judged
// alone.
test.each([
  ['body:has(.bar) > .notices', true],
  [':root:has(.player) .uploads', true],
  ['body:has(.tray):not(:has(.strip)) > .notices', true],
  ['.text tr:has(> :nth-child(6)) > *', true],
  ['.thumb:has(> [aria-current]) + span', true],
  ['.row, .text:not(:has(img)) > p', true],
  ['.faces > * + *', true],
  [".text span:not([style*='line-height'] *)", true],
  ['.cell > :is(.wide, .wide ~ *)', true],
  ['.stage:focus ~ * .sheet', false],
  ['.thumb:has(> [aria-current]) + .name', false],
  ['.field:has(> .error) > :is(.editor, .control):not(.mod-small, :focus-within)', false],
  ['table:has(td:nth-child(6), th:nth-child(6))', false],
  ['.box:has(.list), .box > *', false],
  [":where([dir='rtl'] :not([dir], .num, :has(*)))", false],
])('%s styles a whole page anew: %s', (selector, isWide) => {
  expect(stylesWidely(selector)).toBe(isWide)
})
