import { expect, test } from 'vitest'
import { STORED_FORMS } from '#ui-kit/rich-text/core/storedForms.ts'
import { cleanRichText } from './cleanRichText.ts'

test.each([
  '',
  '<p style="text-align: center"><span style="font-size: 24px; color: rgb(200, 0, 0)">Hi\u00a0<ins>you</ins></span></p>',
  '<span style="font-family: &quot;Open Sans&quot;, serif; margin-left: 40px">a style="b:c;d"</span>',
  '<span class="mathquill-embedded-latex">x&lt;\\frac{1}{2} &amp; y</span>',
  '<figure><img src="/fundara/resource/downloadResourceFile?resourceId=7&amp;x=1" alt="" data-size="2" /></figure>',
  '<audio controls><source src="/fundara/resource/downloadResourceFile?resourceId=7" /></audio>',
  '<table border="1"><tbody><tr><td colspan="2" style="width: 50%">a</td></tr></tbody></table>',
  '<p>It is <input class="cloze-prompt" data-cloze="7" type="text" readonly />.</p>',
  '<span contenteditable="false" class="cloze-prompt" data-selected-text="a &gt; b" data-index="0" >a &gt; b</span>',
  '<a href="mailto:maya@school.example" target="_blank" rel="noopener">Maya</a>',
])('keeps %s', (html) => {
  expect(cleanRichText(html)).toBe(html)
})

test.each(Object.entries(STORED_FORMS))('keeps the stored form "%s" of the editors', (_, html) => {
  const asWritten = (text: string) => text.replace(/(<(?:br|img|source)[^<>]*?) \/>/g, '$1>').replaceAll(': ', ':')
  expect(asWritten(cleanRichText(html))).toBe(asWritten(html))
})

test.each([
  ['a<script>alert(1)</script><style>*{}</style>b', 'ab'],
  ['<img src="x" onerror="alert(1)">', '<img src="x" />'],
  ['<a href=" jav&#x61;script:alert(1)">a</a><a href="data:text/html,x">b</a>', '<a>a</a><a>b</a>'],
  ['<p style="position: fixed; color: url(//spy.test); font-size: 9px">a</p>', '<p style="font-size: 9px">a</p>'],
  ['<form action="//spy.test"><input type="password">Sign in</form>', 'Sign in'],
  [
    '<a class="ov-base-modal-underlay" href="https://spy.test">Sign in again</a>',
    '<a href="https://spy.test">Sign in again</a>',
  ],
  ['<p style="margin: 0 0 -900px -9px; margin-top: 4px">a</p>', '<p style="margin-top: 4px">a</p>'],
  ['<img src="/fundara//x/../drive/google/logout"><img src="https://a.test/fundara/login/logout">', '<img /><img />'],
  [
    '<img src="//spy/x.png"><img src="/\t/spy/x.png"><img src="\\\\spy\\x.png"><a href="//spy/x">a</a>',
    '<img /><img /><img /><a>a</a>',
  ],
  [`e${'&#x301;\u0302'.repeat(9)}`, `e${'\u0301\u0302'.repeat(5)}`],
  ['<svg onload="alert(1)"><iframe src="/"></iframe></svg><p id="location">a</p>', '<p>a</p>'],
])('takes the harm out of %s', (html, clean) => {
  expect(cleanRichText(html)).toBe(clean)
})

test('refuses what no browser could lay out, but not what only leaves its tags open', () => {
  const cells = '<td colspan=1000 rowspan=9999>'.repeat(100)
  // A browser opens each of them anew in every paragraph.
  const bold = Array.from({ length: 190 }, (_, index) => `<b title="${index}">`).join('')
  const reopened = `<p>${bold}${'<p>a</p>'.repeat(800)}`
  for (const html of ['<b>'.repeat(10_000), `<table><tr>${cells}${'<tr><td>'.repeat(800)}</table>`, reopened]) {
    expect(() => cleanRichText(html)).toThrow('error.invalid.request')
  }
  const formula = (length: number) => `<span class="mathquill-embedded-latex">${'x'.repeat(length)}</span>`
  expect(() => cleanRichText(`<p>${formula(900).repeat(30)}</p>`)).toThrow('error.invalid.request')
  // Pages show it as it is written.
  expect(cleanRichText(formula(30_000))).toBe(formula(30_000))
  expect(cleanRichText('<table><tr><td colspan="1000">a</td></tr></table>')).toContain('colspan="100"')
  expect(cleanRichText('<p>a<br>'.repeat(500))).toBe('<p>a<br /></p>'.repeat(500))
  const allBold = `<b><i>${'<p>a</p>'.repeat(5000)}</i></b>`
  expect(cleanRichText(allBold)).toBe(allBold)
})
