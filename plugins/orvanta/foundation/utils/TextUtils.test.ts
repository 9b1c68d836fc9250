// @vitest-environment jsdom
import { afterEach, expect, test } from 'vitest'
import { lang } from '../locale/lang.ts'
import { setMathRenderer } from './embeddedMath.ts'
import { HtmlSanitizer } from './HtmlSanitizer.ts'
import { parseHtml } from './parseHtml.ts'
import { TextUtils } from './TextUtils.ts'

const formula = '<span class="mathquill-embedded-latex">x^2</span>'

// The renderer is a module variable and would stay set for the tests that follow.
afterEach(() => setMathRenderer(undefined))

// Only the inside of the first element is kept when there are formulas, so "later" is missing. The
// last case has the formula itself as the top element, which doesn't count as one that holds a
// formula, so it becomes plain text and stays "x^2".
test.each([
  ['', ''],
  ['<p>Read <b>this</b></p><style>p {}</style>', 'Read this'],
  ['<figure>\n<img src="a.png"></figure>', 'Media'],
  ['<video src="a.mp4"></video>', ''],
  [`<p>Solve ${formula}</p><p>later</p>`, 'Solve <span class="mathquill-embedded-latex">x²</span>'],
  [
    `<p onclick="x()">${formula}<img src="x" onerror="x()"></p>`,
    '<span class="mathquill-embedded-latex">x²</span><img src="x" decoding="async">',
  ],
  [formula, 'x^2'],
])('the preview of %s', (html, text) => {
  Object.assign(lang, { core: { utils: { media: 'Media' } } })
  setMathRenderer((element) => {
    element.textContent = element.textContent!.replace('^2', '²')
  })
  expect(TextUtils.getPlainText(html)).toBe(text)
})

// Removal differs by kind: the script goes with its content, the dialog loses only its tag and
// keeps "c", and the style loses its margin but keeps its color. The image address "x" stays,
// while those that begin with "//" go.
test('foreign HTML comes out without what could run', () => {
  expect(
    HtmlSanitizer.sanitize(
      '<a href="javascript:x()" target="_blank">a</a><script>x()</script><img src="x" onerror="x()">' +
        '<a class="modal" style="margin: -9px; color: red">b</a><img src="//spy/x.png"><input type="password"><dialog open>c' +
        '<img srcset="//spy/x.png 2x"><table background="//spy/x.png"></table>',
    ),
  ).toBe(
    '<a target="_blank">a</a><img src="x" decoding="async"><a style="color: red">b</a><img decoding="async">c' +
      '<img decoding="async"><table></table>',
  )
  const inLine = '<b style="color: red; font-size: 900px">d</b>'
  expect(HtmlSanitizer.sanitize(inLine, { inLine: true })).toBe('<b style="color: red">d</b>')
  // The order of the signs decides: a "<" with a ">" somewhere after it counts as HTML, even
  // across a line break.
  expect([HtmlSanitizer.isHtmlString('1 < 2\nand 3 > 2'), HtmlSanitizer.isHtmlString('a > b < c')]).toEqual([
    true,
    false,
  ])
})

// An HTML parser opens a tag at a "<" directly followed by a letter, so without escaping, "3<x"
// would lose its text.
test.each(['Why 3<x and x<y?\nDraw it.', 'If a<b and c>d', 'A List<String> and its <T>'])(
  'of the plain text %j, no sign is taken for a tag',
  (text) => expect([parseHtml(HtmlSanitizer.sanitize(text)).textContent, TextUtils.get(text)]).toEqual([text, text]),
)

test.each(['href="https://a.test"', 'href="#!/drive" target="_self"', 'href="#a" target="lesson" rel="opener"'])(
  'a link opens beside the page, though it was written as %s',
  (attributes) => {
    const link = parseHtml(HtmlSanitizer.sanitize(`<p><a ${attributes}>a</a></p>`)).querySelector('a')
    expect(link).toMatchObject({ target: '_blank', rel: 'noopener noreferrer' })
  },
)

// "Plan copy 9 (old)" parses as 9, and what follows the number is dropped. In "Photocopy of a
// plan" the word is found, but no number follows it. With a maximum of 20, "copy 10" takes 7
// characters and "... " takes 4, which leaves 9 for "A plan fo".
test.each([
  ['Plan', undefined, 'Plan copy'],
  ['Plan copy', undefined, 'Plan copy 1'],
  ['Plan copy 9 (old)', undefined, 'Plan copy 10'],
  ['Photocopy of a plan', undefined, 'Photocopy of a plan copy'],
  ['A plan for the whole year copy 9', 20, 'A plan fo... copy 10'],
  ['A plan for the whole year', 20, 'A plan for t... copy'],
])('the next copy of "%s" within %s', (name, maximum, copy) => {
  expect(TextUtils.getIncrementCopy(name, 'copy', maximum)).toBe(copy)
})
