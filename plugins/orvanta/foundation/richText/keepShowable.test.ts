// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { convertFromHTML } from '#ui-kit/rich-text/core/convertFromHTML.ts'
import { HtmlSanitizer } from '../utils/HtmlSanitizer.ts'

test('what an attribute has a browser draw is no longer than a page can lay out in a narrow place', () => {
  const endless = 'بسم'.repeat(20_000)
  const html = `<p data-placeholder="${endless}">A <img src="leaf.png" alt="${endless}"> leaf</p>`
  for (const shown of [HtmlSanitizer.sanitize(html), JSON.stringify(convertFromHTML(html))]) {
    expect(shown).toContain('leaf.png')
    expect(shown.length).toBeLessThan(1000)
  }
  const usual = '<p><img src="leaf.png" alt="A red leaf on the ground"></p>'
  expect(HtmlSanitizer.sanitize(usual)).toContain('alt="A red leaf on the ground"')
})
