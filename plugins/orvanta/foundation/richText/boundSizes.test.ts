// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { parseHtml } from '../utils/parseHtml.ts'
import { boundSizes } from './boundSizes.ts'

const show = (html: string) => {
  const holder = parseHtml(html)
  boundSizes(holder)
  return holder
}
const numbered = (write: (index: number) => string) => Array.from({ length: 900 }, (_, index) => write(index)).join('')

test('a text has its own sizes, and past the most that people use such as others have', () => {
  const honest =
    '<h1>Frogs<sub>2</sub></h1><p style="font-size: 10.5pt">a <b style="font-size:1.15em">b</b> <i style="font-size: large">c</i></p>'
  // Under the limit a size keeps its own wording. Its five sizes are remembered from here on,
  // which the last line of this test relies on.
  expect(show(honest).innerHTML).toBe(honest)

  // Pixels by element, as a browser whose letters have 16 would work them out.
  const drawn = (html: string) => {
    // Works a size out from the innermost element outwards: em multiplies the parent's size, and
    // an element without a readable size takes its parent's.
    const sizeOf = (element: Element | null): number => {
      if (!(element instanceof HTMLElement)) return 16
      const [, number, unit] = /^([\d.]+)(\w+)$/.exec(element.style.fontSize) ?? []
      const share = unit === 'pt' ? 4 / 3 : unit === 'px' ? 1 : sizeOf(element.parentElement)
      return number ? Number(number) * share : share
    }
    const sizes = Array.from(show(html).querySelectorAll('b'), (element) => Math.round(sizeOf(element) * 100) / 100)
    return { most: Math.max(...sizes), least: Math.min(...sizes), different: new Set(sizes).size }
  }
  // Past the limit sizes are rounded to two digits, so the last one, 99.9px, becomes 100px.
  expect(drawn(numbered((index) => `<b style="font-size: ${10 + index / 10}px">a</b>`))).toMatchObject({
    least: 10,
    most: 100,
  })
  // A rounded size is divided by the rounded one around it, so that their product has two digits
  // as well. The last pair: 1.29em becomes 1.3em, 1.3 × 1.9989 is rounded to 2.6, and the inner
  // element gets 2em.
  const nested = numbered(
    (index) => `<i style="font-size: ${1 + (index % 30) / 100}em"><b style="font-size: ${1 + index / 900}em">a</b></i>`,
  )
  expect(drawn(nested).different).toBeLessThan(60)
  // A unit that readSize does not know gives "inherit", so all letters have the size of their
  // place.
  expect(drawn(numbered((index) => `<b style="font-size: ${1 + index / 900}vw">a</b>`)).different).toBe(1)
  expect(show(honest).innerHTML).toBe(honest)
})

test('a size without end holds no page up', { timeout: 5000 }, () => {
  // The selector for font sizes also finds the marker's property, as its name contains
  // "font-size". The sign at the end makes the value unreadable only after all its digits.
  const list = show(`<li style="--ov-marker-font-size: ${'0'.repeat(100_000)}#">a</li>`).firstElementChild!
  expect(list.getAttribute('style')).toBe('--ov-marker-font-size: inherit;')
})
