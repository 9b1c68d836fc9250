// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { HtmlSanitizer } from '../utils/HtmlSanitizer.ts'
import { parseHtml } from '../utils/parseHtml.ts'
import { breakLines } from './breakLines.ts'
import { LineCount } from './LineCount.ts'

/**
 * 36 letters 2000 times make 72,000, which is 960 lines of 75 letters.
 */
const CHAPTER = 'Once upon a time there was a class. '.repeat(2000)

// Each row has the HTML, a selector that finds the pieces, and their number.
test.each([
  ['a paragraph', `<p style="color: red">${CHAPTER}</p>`, 'p[style^="color: red"]', 4],
  ['bold words', `<p>a <b>${CHAPTER}</b> <a href="#a">z</a></p>`, 'p > b', 4],
  ['an item of a list', `<ul><li>${CHAPTER}<ul><li>b</li></ul></li></ul>`, 'ul > li:has(ul) > p', 4],
  ['plain words before a picture', `${CHAPTER}<img src="a.png"><p>b</p>`, 'div > p.ov-long-part', 4],
  ['a word without end', `<p>${'😀'.repeat(25_001)}</p>`, 'p', 3],
])('%s without end becomes several paragraphs with all its words', (_, html, pieces, count) => {
  const shown = parseHtml(`<div>${HtmlSanitizer.sanitize(html)}</div>`)
  expect(shown.querySelectorAll(pieces)).toHaveLength(count)
  expect(shown.textContent).toBe(parseHtml(html).textContent)
  // All pieces but the last must end with a sentence or a whole sign. The emoji takes two UTF-16
  // units, so a cut between them would show in the last two.
  const ends = [...shown.querySelectorAll(pieces)].slice(0, -1).map(({ textContent }) => textContent.slice(-2))
  expect(new Set(ends)).toEqual(new Set([html.includes('😀') ? '😀' : '. ']))
  expect(shown.querySelectorAll('img')).toHaveLength(html.includes('<img') ? 1 : 0)
})

test.each([
  ['lines of a poem', 'a line of the long poem<br>', '<br>'],
  ['steps with formulas', 'A step is <span class="mathquill-embedded-latex">x y</span> of <b>it</b>. ', '</b>. '],
])('%s are parted at the end of one', (_, step, end) => {
  const holder = parseHtml(`<p>${step.repeat(120)}</p>`)
  // The count is kept by node, so it must come from this very holder. At 60 pixels a letter takes
  // ten times its usual share: a line of the poem takes about three lines and its break one more,
  // some 490 in all.
  breakLines(holder, new LineCount(holder, { width: 60 }))
  const parts = [...holder.children].map((part) => part.innerHTML)
  expect(parts.length).toBeGreaterThan(1)
  expect(parts.every((part) => part.startsWith(step) && part.endsWith(end))).toBe(true)
  expect(parts.join('')).toBe(step.repeat(120))
})

test('a paragraph of some pages stays one', () => {
  // 19,000 letters are about 253 lines.
  const html = `<p>${CHAPTER.slice(0, 19_000)}</p>`
  expect(HtmlSanitizer.sanitize(html)).toBe(html)
})

test('a text as long as a book is laid out some pages at a time, and its short lists and tables stay as they are', () => {
  const list = '<ul><li>a</li></ul>'
  const table = '<table><tbody><tr><td>a</td><td>b</td></tr></tbody></table>'
  // Each paragraph takes 13.3 lines, so 110 of them take about 1467.
  const html = `<h1>One</h1>${`<p>${CHAPTER.slice(0, 1000)}</p>`.repeat(110)}${list}${table}`
  const shown = parseHtml(HtmlSanitizer.sanitize(html))
  expect(shown.querySelectorAll('div.ov-long-part')).toHaveLength(6)
  expect(shown.querySelectorAll('div.ov-long-part > p')).toHaveLength(110)
  expect(shown.innerHTML).toContain(list + table)
  expect(shown.textContent).toBe(parseHtml(html).textContent)
})

// A cell gets its share of the row's width. With 50 columns that is 12 pixels, so 2000 letters
// take 1333 lines; with four it is 150 pixels, and 5000 letters take 267.
test.each([
  [50, 2000, false],
  [4, 5000, true],
])(
  'of a table of %i columns with %i letters each, only the words stay where they get too narrow',
  (columns, letters, stays) => {
    const html = `<table><tbody><tr>${`<td>${CHAPTER.slice(0, letters)}</td>`.repeat(columns)}</tr></tbody></table>`
    expect(parseHtml(HtmlSanitizer.sanitize(html)).querySelector('table') !== null).toBe(stays)
  },
)

test('in a box of some pixels the parts are as long as a card can show, and no word is lost', () => {
  const html = `<p>${CHAPTER.slice(0, 19_000)}</p>`
  const shown = (width: number) => parseHtml(HtmlSanitizer.sanitize(html, { width }))
  expect(shown(600).querySelectorAll('.ov-long-part')).toHaveLength(0)
  // The room for letters never counts as less than 10 pixels. There each letter takes 0.8 lines,
  // so 400 letters would be 320 lines.
  const parts = [...shown(10).querySelectorAll('.ov-long-part')]
  expect(parts.every((part) => part.textContent.length < 400)).toBe(true)
  expect(parts.map((part) => part.textContent).join('')).toBe(parseHtml(html).textContent)
})

// The last column tells whether the text is parted. 30em makes letters of 480 pixels, and 8000 of
// them take 3200 lines; at 36 pixels they take 240, and with the indent of 40 pixels about 114.
test.each([
  ['a width of its own', '<p style="width: 1px">', 1],
  ['margins', '<p style="margin: 0 0 0 590px">', 1],
  ['a frame', '<p style="border: solid 295px">', 1],
  ['paragraphs in a narrow box', '<div style="width: 1%"><p>', 1],
  ['lists in lists', `${'<ul><li>'.repeat(25)}<p>`, 1],
  ['quotes in quotes', `${'<blockquote>'.repeat(45)}<p>`, 1],
  ['giant letters', '<p style="font-size: 30em">', 1],
  ['an indent', '<p style="margin-left: 40px">', 0],
  ['a large heading', '<p style="font-size: 36px">', 0],
])('a text that %s makes narrow is laid out as it comes near, where it takes many pages', (_, begin, isLong) => {
  const shown = parseHtml(HtmlSanitizer.sanitize(`${begin}${CHAPTER.slice(0, 8000)}`))
  expect(shown.querySelectorAll('.ov-long-part').length > 0).toBe(Boolean(isLong))
  expect(shown.textContent).toBe(CHAPTER.slice(0, 8000))
})

test('signs as wide as a line are laid out as they come near, where they take many pages', () => {
  // Each wide sign counts as 30 letters more, so 4000 of them with their blanks take some 1700
  // lines or more. A single one adds less than half a line.
  expect(HtmlSanitizer.sanitize(`<p>${'\ufdfd '.repeat(4000)}</p>`)).toContain('ov-long-part')
  const blessed = `<p>\ufdfd ${CHAPTER.slice(0, 8000)}</p>`
  expect(HtmlSanitizer.sanitize(blessed)).toBe(blessed)
})

// 18,000 usual letters take 240 lines and stay together. In an endless word each counts 30 times,
// which makes 7200 lines and so 27 parts.
test.each([
  ['a word of joined letters without end', 'بسم', 27],
  ['a word of letters that stand close', 'AV', 27],
  ['usual words', 'بسم ', 1],
  ['a script without spaces', '木火，水', 1],
  ['a gene', 'GATTACAGG', 1],
  ['a line to write on', '_', 1],
])('of %s, as many parts are laid out apart as a browser needs', (_, unit, count) => {
  // The length of each unit must divide 18,000, or the text would be shorter than that.
  const text = unit.repeat(18_000 / unit.length)
  const shown = parseHtml(HtmlSanitizer.sanitize(`<p>${text}</p>`))
  expect(shown.children).toHaveLength(count)
  expect(shown.textContent).toBe(text)
})

test("a card's large letters have its width", () => {
  // Letters of 36 pixels take 2.25 times the room: 12,000 of them make 216 lines in 1000 pixels,
  // but 720 in 300.
  const html = `<p><span style="font-size: 36px">${CHAPTER.slice(0, 12_000)}</span></p>`
  expect(HtmlSanitizer.sanitize(html, { width: 1000 })).toBe(html)
  expect(HtmlSanitizer.sanitize(html, { width: 300 })).toContain('ov-long-part')
})

test.each([
  ['many elements', `<b title="${'x'.repeat(500)}">`.repeat(150)],
  ['a long attribute', `<b title="${'x'.repeat(80_000)}">`],
])('of a narrow text within %s, which each part would repeat, only the words stay', (_, begin) => {
  // At 10 pixels these letters take 4000 lines, so there would be many parts, each with the 75,000
  // or more letters of the tags around them.
  const words = CHAPTER.slice(0, 5000)
  const shown = parseHtml(HtmlSanitizer.sanitize(begin + words, { width: 10 }))
  expect(shown.querySelector('b')).toBe(null)
  expect(shown.textContent).toBe(words)
})

test.each([
  ['line ends', `<pre>${'a\n\n'.repeat(450)}</pre>`, 'pre.ov-long-part', 4],
  ['breaks', '<br>'.repeat(900), 'p.ov-long-part', 4],
  ['items of a list', `<ol start="3">${'<li>a</li>'.repeat(900)}</ol>`, '.ov-long-part > ol', 4],
  ['rows', `<table><tbody>${'<tr><td>a</td></tr>'.repeat(900)}</tbody></table>`, '.ov-long-part > table', 4],
])('%s are lines, too', (_, html, parts, count) => {
  const shown = parseHtml(HtmlSanitizer.sanitize(html))
  expect(shown.querySelectorAll(parts)).toHaveLength(count)
  // Elements and letters are added up, as a row may have its lines in either; parting must lose
  // none of them.
  expect(shown.querySelectorAll('br, li, td').length + shown.textContent.length).toBe(
    parseHtml(html).querySelectorAll('br, li, td').length + parseHtml(html).textContent.length,
  )
})

test('a long list goes on counting in each part, and the columns of a long table stay', () => {
  const list = parseHtml(HtmlSanitizer.sanitize(`<ol>${'<li>a</li>'.repeat(300)}</ol>`))
  // Each item takes one line, and the first part ends after 270 of them, so the second must start
  // at 271. The first needs no number.
  expect(Array.from(list.querySelectorAll('.ov-long-part > ol'), (part) => part.getAttribute('start'))).toEqual([
    null,
    '271',
  ])
  // The three cells of each pair of rows take a line each, so 150 pairs make 450 lines, enough for
  // more than one part.
  const rows = '<tr><td rowspan="2" style="width: 20%">a</td><td>b</td></tr><tr><td>c</td></tr>'.repeat(150)
  const table = parseHtml(HtmlSanitizer.sanitize(`<table><tbody>${rows}</tbody></table>`))
  const pieces = [...table.querySelectorAll('table')]
  expect(pieces.length).toBeGreaterThan(1)
  // A part may be cut off from the cells that set the widths, so each piece needs columns of its
  // own that repeat them.
  expect(pieces.every((piece) => piece.querySelector('col')!.style.width === '20%')).toBe(true)
  // A cell with a rowspan of 2 reaches into the next row, so a cut may fall only between pairs. An
  // odd number of rows would mean that one was torn apart.
  expect(pieces.every((piece) => piece.rows.length % 2 === 0)).toBe(true)
})
