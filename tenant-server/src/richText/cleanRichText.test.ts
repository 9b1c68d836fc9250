/*
 * Runs rich text through `cleanRichText` and compares whole strings, so a single changed blank
 * fails. The first two tables hold markup that must come back as it went in, and the third pairs
 * harmful input with what is left of it. The last two tests check the limits on the number of
 * tags, on nesting and on the span of a cell.
 */
import { expect, test } from 'vitest'
import { STORED_FORMS } from '#ui-kit/rich-text/core/storedForms.ts'
import { cleanRichText } from './cleanRichText.ts'

// The endings count: ` />` is cut from `img` and `source` but not from `input`, and a cloze span
// that begins with `contenteditable` gets a blank before its `>`. The empty text has no `<`, `>`
// or `&`, so it never reaches the sanitizer.
test.each([
  '',
  '<p style="text-align: center"><span style="font-size: 24px; color: rgb(200, 0, 0)">Hi\u00a0<ins>you</ins></span></p>',
  '<span style="font-family: &quot;Open Sans&quot;, serif; margin-left: 40px">a style="b:c;d"</span>',
  '<span class="mathquill-embedded-latex">x&lt;\\frac{1}{2} &amp; y</span>',
  '<figure><img src="/fundara/resource/downloadResourceFile?resourceId=7&amp;x=1" alt="" data-size="2"></figure>',
  '<audio controls><source src="/fundara/resource/downloadResourceFile?resourceId=7"></audio>',
  '<table border="1"><tbody><tr><td colspan="2" style="width: 50%">a</td></tr></tbody></table>',
  '<p>It is <input class="cloze-prompt" data-cloze="7" type="text" readonly />.</p>',
  '<span contenteditable="false" class="cloze-prompt" data-selected-text="a &gt; b" data-index="0" >a &gt; b</span>',
  '<a href="mailto:maya@school.example" target="_blank" rel="noopener">Maya</a>',
])('keeps %s', (html) => {
  expect(cleanRichText(html)).toBe(html)
})

test.each(Object.entries(STORED_FORMS))('keeps the stored form "%s" of the editors', (_, html) => {
  expect(cleanRichText(html)).toBe(html)
})

// A `form` goes but leaves its words, while `script` and `style` take theirs along. The nine pairs
// of accents put 18 signs on one letter, of which 10 stay.
test.each([
  ['a<script>alert(1)</script><style>*{}</style>b', 'ab'],
  ['<img src="x" onerror="alert(1)">', '<img src="x">'],
  ['<a href=" jav&#x61;script:alert(1)">a</a><a href="data:text/html,x">b</a>', '<a>a</a><a>b</a>'],
  ['<p style="position: fixed; color: url(//spy.test); font-size: 9px">a</p>', '<p style="font-size: 9px">a</p>'],
  ['<form action="//spy.test"><input type="password">Sign in</form>', 'Sign in'],
  [
    '<a class="ov-base-modal-underlay" href="https://spy.test">Sign in again</a>',
    '<a href="https://spy.test">Sign in again</a>',
  ],
  ['<p style="margin: 0 0 -900px -9px; margin-top: 4px">a</p>', '<p style="margin-top: 4px">a</p>'],
  ['<img src="/fundara//x/../drive/google/logout"><img src="https://a.test/fundara/login/logout">', '<img><img>'],
  [
    '<img src="//spy/x.png"><img src="/\t/spy/x.png"><img src="\\\\spy\\x.png"><a href="//spy/x">a</a>',
    '<img><img><img><a>a</a>',
  ],
  [`e${'&#x301;\u0302'.repeat(9)}`, `e${'\u0301\u0302'.repeat(5)}`],
  ['<svg onload="alert(1)"><iframe src="/"></iframe></svg><p id="location">a</p>', '<p>a</p>'],
])('takes the harm out of %s', (html, clean) => {
  expect(cleanRichText(html)).toBe(clean)
})

/**
 * A row has 62 `<`: six in each of ten cells and two of its own. With four more for the table, 400
 * rows make 24,804, below `MOST_MARKS`; 1000 rows make 62,004 and are refused before the sanitizer
 * runs.
 */
const rowsOf = (count: number) => `<tr>${'<td><p><strong>1.50</strong></p></td>'.repeat(10)}</tr>`.repeat(count)

test('takes a table of 400 rows in bold, and refuses only what takes endlessly to clean', () => {
  const table = `<table><tbody>${rowsOf(400)}</tbody></table>`
  expect(cleanRichText(table)).toBe(table)
  expect(() => cleanRichText(`<table><tbody>${rowsOf(1000)}</tbody></table>`)).toThrow('error.request.too.large')
})

test('leaves the words of what lies within endless others, and bounds the places of a cell', () => {
  // 10,000 tags are fewer than `MOST_MARKS`, so here it is `nestingLimit` that leaves 200.
  const deep = cleanRichText(`${'<b>'.repeat(10_000)}Rain`)
  expect([deep.match(/<b>/g)!.length, deep.includes('Rain')]).toEqual([200, true])
  expect(cleanRichText('<table><tr><td colspan="1000">a</td></tr></table>')).toContain('colspan="100"')
})
