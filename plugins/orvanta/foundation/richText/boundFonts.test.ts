// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { HtmlSanitizer } from '../utils/HtmlSanitizer.ts'
import { parseHtml } from '../utils/parseHtml.ts'

const textIn = (fonts: string[]) => fonts.map((font) => `<p style="color: red; ${font}">a</p>`).join('')
const countFonts = (html: string) => parseHtml(HtmlSanitizer.sanitize(html)).querySelectorAll('[style*=font]').length

test('a page looks up only as many fonts at once as people use, and others later', () => {
  vi.useFakeTimers()
  const honest = textIn(['font-family: Verdana, sans-serif', 'font-size: 24px', 'font-weight: bold'])
  expect(HtmlSanitizer.sanitize(honest)).toBe(honest)
  const many = textIn(Array.from({ length: 300 }, (_, index) => `FONT-FAMILY: q${index}`))
  const shown = parseHtml(HtmlSanitizer.sanitize(many))
  expect(shown.textContent).toBe('a'.repeat(300))
  expect(shown.querySelectorAll('[style*=q]').length).toBeLessThan(200)
  expect(shown.querySelectorAll('[style*="color: red"]')).toHaveLength(300)
  const list = textIn([`font-family: ${Array.from({ length: 300 }, (_, index) => `z${index}`).join()}`])
  expect(countFonts(list)).toBe(0)
  expect(HtmlSanitizer.sanitize(honest)).toBe(honest)
  vi.advanceTimersByTime(11_000)
  expect(countFonts(textIn(['font-family: Georgia']))).toBe(1)
  vi.useRealTimers()
})
