// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { parseHtml } from '../utils/parseHtml.ts'
import { flattenMarks } from './flattenMarks.ts'

/**
 * `flattenMarks` changes the parsed elements in place and returns nothing, so the result is read
 * from the same root.
 */
const flat = (html: string) => {
  const text = parseHtml(html)
  flattenMarks(text)
  return text.innerHTML
}

test('words within eight elements keep them as they are', () => {
  // Exactly eight marks, the most that may stay; `br` is none and doesn't count.
  const html =
    '<a href="#a"><span style="color: red"><strong><em><ins><del><code><sup>a<br>b</sup></code></del></ins></em></strong></span></a>'
  expect(flat(`<p>${html}</p>`)).toBe(`<p>${html}</p>`)
})

test('words within more have one that looks alike', () => {
  const many = (words: string) => `${'<b>'.repeat(90)}${words}${'</b>'.repeat(90)}`
  const colours =
    '<a href="#a"><u>one<span style="color: red">two<s><span style="color: blue">three</span></s></span></u></a>'
  const text = parseHtml(flat(many(colours)))
  // Each piece of text gets its own `a`, as the address is handed down like a style. An inner
  // colour replaces the outer one, while `line-through` joins the underline.
  expect([...text.children].map((child) => [child.localName, child.textContent, child.getAttribute('style')])).toEqual([
    ['a', 'one', 'font-weight: bold; text-decoration: underline'],
    ['a', 'two', 'font-weight: bold; text-decoration: underline; color: red'],
    ['a', 'three', 'font-weight: bold; text-decoration: underline line-through; color: blue'],
  ])
})

test('they keep the size of their letters, and the lines under them', () => {
  // 20pt are 26.67px, of which 150% are 40px; the `sup` takes 0.75 of that, 30px. The inner `none`
  // can't take away the line of the `u` around it.
  const html =
    '<span style="font-size: 20pt"><u><span style="font-size: 150%; text-decoration: none">a<sup>2</sup></span></u></span>'
  const text = parseHtml(flat(`${'<b>'.repeat(9)}${html}${'</b>'.repeat(9)}`))
  expect(Array.from(text.querySelectorAll('span'), ({ style }) => [style.fontSize, style.textDecoration])).toEqual([
    ['40px', 'underline'],
    ['30px', 'underline'],
  ])
})

// This holds at any depth: one `b` is far below the limit for marks, yet goes.
test('a formula has no elements within it', () => {
  expect(flat('<span class="mathquill-embedded-latex"><b>x</b>y</span>')).toBe(
    '<span class="mathquill-embedded-latex">xy</span>',
  )
})
