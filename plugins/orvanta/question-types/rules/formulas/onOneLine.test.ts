/*
 * Checks that rich text with formulas and small digits becomes one line of plain text.
 */
import { expect, test } from 'vitest'
import { onOneLine } from './onOneLine.ts'

/**
 * The tag must be spelled exactly as writeSigns looks for it, or the formula stays as it is. The
 * formula is markup, so a "less than" sign in it has to be escaped.
 */
const formula = (latex: string) => `<span class="mathquill-embedded-latex">${latex}</span>`

// Only digits and signs stay small, so a raised n comes down to the line.
test.each([
  ['a formula alone', `<p>${formula('\\frac{1}{2}')}</p>`, '1/2'],
  ['one in an essay, whose words stay apart', `<p>It is ${formula('\\frac{a}{b}')} of them.</p>`, 'It is a/b of them.'],
  ['signs of markup in it', `<p>${formula('\\frac{1}{2}&lt;x')} &amp; so on</p>`, '1/2<x & so on'],
  [
    'powers, indices and strokes over letters',
    `<p>${formula('\\vec{a}_{12}^2+10^{-3}')}, ${formula('SO_4^{2-}')}, ${formula('e^2x')}</p>`,
    'a₁₂²+10⁻³, SO₄²⁻, e²x',
  ],
  [
    'small digits of the text, which mean another number on the line',
    '<p>What is 5<sup>2</sup> + <b>CO<sub>2</sub></b>, Na<sup>+</sup> and x<sup>n</sup>?</p>',
    'What is 5² + CO₂, Na⁺ and xn?',
  ],
  ['an x before a digit, which may be no times', formula('2x1-x2=7'), '2x1-x2=7'],
  ['a set in its own order', formula('\\left\\lbrace3;1;2\\right\\rbrace'), '{3;1;2}'],
  ['a backslash outside of any', '<p>In C:\\maps it lies</p>', 'In C:\\maps it lies'],
])('%s', (_, html, words) => {
  expect(onOneLine(html)).toBe(words)
})
