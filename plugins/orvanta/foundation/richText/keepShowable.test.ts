// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { convertFromHTML } from '#ui-kit/rich-text/core/convertFromHTML.ts'
import { HtmlSanitizer } from '../utils/HtmlSanitizer.ts'

test('what an attribute has a browser draw is no longer than a page can lay out in a narrow place', () => {
  const endless = 'بسم'.repeat(20_000)
  const blank = `<input class="cloze-prompt" type="button" value="${endless}">`
  const html = `<p data-placeholder="${endless}">A <img src="leaf.png" alt="${endless}"> ${blank}</p>`
  for (const shown of [HtmlSanitizer.sanitize(html), JSON.stringify(convertFromHTML(html))]) {
    expect(shown).toContain('leaf.png')
    expect(shown.length).toBeLessThan(2000)
  }
  const usual = '<p><img src="leaf.png" alt="A red leaf on the ground"></p>'
  expect(HtmlSanitizer.sanitize(usual)).toContain('alt="A red leaf on the ground"')
})

test("a table's cells have dashed lines of their own, as shared ones are drawn far beyond the view", () => {
  const shown = (line: string) => {
    const cell = `<td style="border: 1px ${line} red">a</td>`
    const html = `<table style="border-collapse: collapse"><tbody><tr>${cell}</tr></tbody></table>`
    return HtmlSanitizer.sanitize(html)
  }
  expect(shown('dashed')).toContain('border-collapse: separate')
  expect(shown('Dotted')).toContain('border-collapse: separate')
  expect(shown('solid')).toContain('border-collapse: collapse')
})
