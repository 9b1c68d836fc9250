import { expect, test } from 'vitest'
import { onOneLine } from './onOneLine.ts'

const formula = (latex: string) => `<span class="mathquill-embedded-latex">${latex}</span>`

test.each([
  ['a formula alone', `<p>${formula('\\frac{1}{2}')}</p>`, '1/2'],
  ['one in an essay, whose words stay apart', `<p>It is ${formula('\\frac{a}{b}')} of them.</p>`, 'It is a/b of them.'],
  ['signs of markup in it', `<p>${formula('\\frac{1}{2}&lt;x')} &amp; so on</p>`, '1/2<x & so on'],
  ['a backslash outside of any', '<p>In C:\\maps it lies</p>', 'In C:\\maps it lies'],
])('%s', (_, html, words) => {
  expect(onOneLine(html)).toBe(words)
})
