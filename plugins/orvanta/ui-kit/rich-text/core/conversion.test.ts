// @vitest-environment jsdom
import { describe, expect, test } from 'vitest'
import { typeset } from '../math/typeset.ts'
import { cleanPaste } from './cleanPaste.ts'
import { convertFromHTML } from './convertFromHTML.ts'
import { convertToHTML, createHtmlWriter } from './convertToHTML.ts'
import { createEditorState } from './createEditorState.ts'
import type { EditorPlugin } from './EditorPlugin.ts'
import { STORED_FORMS } from './storedForms.ts'
import { stateWith, type } from './testing.ts'

/**
 * Reads HTML into an editor state and writes it out again, with no plug-ins, so a case covers both
 * directions at once.
 */
const rewrite = (html: string) => convertToHTML(createEditorState(html))

// Content that is already stored must not change just because someone opens and saves it, so each
// form has to come back character for character. `wrapFormulas` belongs to the writer, which is
// why the one form that needs it gets it by its name.
test.each(Object.entries(STORED_FORMS))('the stored form "%s" is written as it was read', (name, html) => {
  expect(createHtmlWriter({ wrapFormulas: name === 'wrappedFormula' })(convertFromHTML(html))).toBe(html)
})

// Each row holds a name, what is read and what is stored. The paragraph `<p> a \t\n b <br> c
// </p>`, for instance, loses the spaces at both ends of each line and keeps one between the words.
// The empty paragraph gives the empty string, as the writer treats a single empty text block as no
// content.
test.each([
  ['bare words', 'Hi', '<p>Hi</p>'],
  ['an empty paragraph', '<p></p>', ''],
  ['white space', '<p> a \t\n b <br> c </p>', '<p>a b<br>c</p>'],
  [
    'older tags',
    '<b>a</b><i>b</i><u>c</u><strike>d</strike>',
    '<p><strong>a</strong><em>b</em><ins>c</ins><del>d</del></p>',
  ],
  ['unknown styles and classes', '<p class="note" style="position: fixed"><font>a</font></p>', '<p>a</p>'],
  [
    'the style of a block',
    '<div style="text-align: right; color: red">a</div>',
    '<p style="text-align: right"><span style="color: red">a</span></p>',
  ],
  [
    'the inner of two sizes',
    '<span style="font-size: 9px"><span style="font-size: 36">a</span></span>',
    '<p><span style="font-size: 36px">a</span></p>',
  ],
  ['a whole line height', '<p style="line-height: 2">a</p>', '<p style="line-height: 2">a</p>'],
  [
    'a formula with further classes',
    '<span class="a mathquill-embedded-latex">x^2</span>',
    '<p><span class="mathquill-embedded-latex">x^2</span></p>',
  ],
  ['apostrophes and a closing tag', "<figure><img src='a.png'> </img></figure>", '<figure><img src="a.png"></figure>'],
  [
    'a sound with a source',
    '<figure><audio><source src="a.mp3"></audio></figure>',
    '<figure><audio src="a.mp3" controls></audio></figure>',
  ],
  [
    'a caption',
    '<table><caption>c</caption><tr><td>a</td></tr></table>',
    '<p>c</p><table><tbody><tr><td>a</td></tr></tbody></table>',
  ],
  ['two paragraphs in an item', '<ul><li><p>a</p><p>b</p></li></ul>', '<ul><li><p>a</p><p>b</p></li></ul>'],
  [
    'scripts and handlers',
    '<p onclick="go()">a<script>go()</script><img src="x" onerror="go()"></p>',
    '<p>a<img src="x"></p>',
  ],
  ['script addresses', '<a href=" javascript:go()">a</a><img src="java\nscript:go()">', '<p>a</p>'],
  ['a style that fetches', '<span style="color: url(https://example.org)">a</span>', '<p>a</p>'],
])('reads %s', (_, html, stored) => {
  expect(rewrite(html)).toBe(stored)
  // The stored form is read once more and must stay as it is. A rule that changed its own output
  // would alter a text a little at every save.
  expect(rewrite(stored)).toBe(stored)
})

// Neither the length nor the letter size may part a paragraph: 600 lines of 17 characters, with a
// break after each, come back in one `p`. The single `span` must also run on across the breaks
// rather than start again on each line.
test('a long paragraph in large letters stays one', () => {
  const html = `<p><span style="font-size: 72px">${'A line of a poem.<br>'.repeat(600)}The end</span></p>`
  expect(rewrite(html)).toBe(html)
})

test('typed spaces survive saving, also across styles', () => {
  // The bar marks the cursor. At the start of a line both typed spaces become no-break spaces, as
  // plain ones would be lost on reading. Of the two before the b, the first stays plain and the
  // second is a no-break space. The typed text takes on the bold of its neighbour.
  const html = convertToHTML(type(stateWith('<p>|<b>b</b></p>'), '  a  '))
  expect(html).toBe('<p><strong>\u00a0\u00a0a \u00a0b</strong></p>')
  // The typed space and the one that opens the bold text form one run of two, though they lie in
  // different text nodes, so the second becomes a no-break space.
  expect(convertToHTML(type(stateWith('<p>a|<b> b</b></p>'), ' '))).toBe('<p>a <strong>\u00a0b</strong></p>')
  // A single space at the end of a paragraph isn't stored.
  expect(convertToHTML(type(stateWith('<p>a|</p>'), ' '))).toBe('<p>a</p>')
})

describe('plug-ins', () => {
  test('read and write their own entities before the editor does', () => {
    const plugin: EditorPlugin = {
      // Answering null leaves an element to the next rule, and in the end to the editor's own.
      htmlToEntity: ({ className, dataset }) =>
        className === 'cloze-prompt' ? { type: 'GAP', data: { ...dataset } } : null,
      // The text isn't part of `data`: the parser adds the element's text content to whatever the
      // plug-in returns.
      entityToHTML: ({ type, data, text }) => (type === 'GAP' ? `{${data.index}:${text}}` : null),
    }
    const write = createHtmlWriter({ plugins: [plugin] })
    // The plug-in is needed on both sides, in the reader and in the writer. The bare & shows that
    // its string goes into the HTML unescaped, so a plug-in has to escape its text itself where
    // that matters.
    expect(write(convertFromHTML(STORED_FORMS.blank, [plugin]))).toBe('<p>Ice is {0:cold & hard} water</p>')
  })

  test('may give pictures a block of their own', () => {
    // The picture parts its paragraph in three, and the spaces left beside it go, since they now
    // stand at the ends of blocks. The picture that already has a figure is left alone, as only
    // paragraphs are parted.
    const content = convertFromHTML('<p>a <img src="x"> b</p><figure><img src="y"></figure>', [
      { blockEntities: ['IMAGE'] },
    ])
    expect(createHtmlWriter()(content)).toBe(
      '<p>a</p><figure><img src="x"></figure><p>b</p><figure><img src="y"></figure>',
    )
  })
})

/**
 * A list item as some word processors write it: the paragraph's style names the level, and a first
 * span spells out the bullet, which must not end up in the text.
 */
const item = (level: number, bullet: string, text: string) =>
  `<p style="mso-list:l0 level${level} lfo1"><span style="mso-list:Ignore">${bullet}</span>${text}</p>`

/**
 * One run of a formula, wrapped in HTML elements and with loosely quoted attributes, through which
 * the reader has to find the signs.
 */
const run = (signs: string) => `<i style='x:y'><span lang=DE><m:r>${signs}</m:r></span></i>`

// Pastes with the default options, so colours, sizes and pictures go. In the rows with bullets,
// "1." contains a digit and makes an `ol`, while "·" and the lone letter "Ø" make a `ul`. "(2)"
// behind another paragraph opens a new list with `start="2"`, whereas "2." right behind the first
// list simply joins it. The last row holds `data-pm-slice`, which makes `cleanPaste` return it
// untouched, colour included.
test.each([
  [
    'fonts and pictures go',
    '<b style="font-weight:normal"><p style="color:red">a <span style="font-weight:700;font-size:9pt">b</span><img src="x"></p></b>',
    '<p>a <strong>b</strong></p>',
  ],
  [
    'raised and lowered digits stay so, also where only a style says it',
    '<span style="font-size:0.6em;vertical-align:super">2</span><span style="vertical-align:sub">3</span>',
    '<p><sup>2</sup><sub>3</sub></p>',
  ],
  [
    "a web page's formula comes once, as a formula",
    '<p>So <span><span style="display:none"><math><semantics><mi>E</mi><annotation encoding="application/x-tex">' +
      '{\\displaystyle E=mc^{2}}</annotation></semantics></math></span><img alt="{\\displaystyle E=mc^{2}}">' +
      '<span aria-hidden="true">E=mc2</span></span> holds</p>',
    '<p>So <span class="mathquill-embedded-latex">E=mc^{2}</span> holds</p>',
  ],
  [
    'a formula without LaTeX keeps its powers and fractions',
    '<math><mfrac><msup><mi>x</mi><mn>10</mn></msup><mrow><mi>a</mi><mo>+</mo><mn>2</mn></mrow></mfrac></math>',
    '<p><span class="mathquill-embedded-latex">\\frac{x^{10}}{a+2}</span></p>',
  ],
  [
    'the formula of a word processor is one, and its picture goes',
    `<p>Is <!--[if gte msEquation 12]><m:oMath><m:f><m:fPr><span lang=DE><m:ctrlPr/></span></m:fPr><m:num>${run('x')}` +
      `</m:num><m:den><m:sSup><m:e>${run('y')}</m:e><m:sup>${run('2')}</m:sup></m:sSup></m:den></m:f>${run('&lt;')}` +
      `<m:rad><m:radPr><m:degHide m:val="on"/></m:radPr><m:deg></m:deg><m:e><m:d><m:e>${run('x+1')}</m:e></m:d></m:e>` +
      '</m:rad></m:oMath><![endif]--><![if !msEquation]><span><![if !vml]><img src="file:///C:/image001.png">' +
      '<![endif]></span><![endif]> so?</p>',
    '<p>Is <span class="mathquill-embedded-latex">\\frac{x}{y^{2}}&lt;\\sqrt{\\left(x+1\\right)}</span> so?</p>',
  ],
  [
    'paragraphs with bullets become lists',
    item(1, '1.', 'a') + item(2, '·', 'b') + item(1, '2.', 'c'),
    '<ol><li>a<ul><li>b</li></ul></li><li>c</li></ol>',
  ],
  [
    'a numbered list goes on behind other words',
    `${item(1, '1.', 'a')}<p>Answer:</p>${item(1, '(2)', 'b')}<p>Answer:</p>${item(1, 'Ø', 'c')}`,
    '<ol><li>a</li></ol><p>Answer:</p><ol start="2"><li>b</li></ol><p>Answer:</p><ul><li>c</li></ul>',
  ],
  [
    'a typeset formula is its LaTeX again',
    STORED_FORMS.formula.replace('x&lt;1', typeset('x<1')!),
    STORED_FORMS.formula,
  ],
  ['a formula keeps its neighbours', STORED_FORMS.formula, STORED_FORMS.formula],
  [
    'lines and indents stay that only a style keeps',
    '<span style="white-space: pre-wrap">if a:\n    b</span>',
    '<p>if a:<br>\u00a0\u00a0\u00a0\u00a0b</p>',
  ],
  [
    'our own text keeps all',
    '<p data-pm-slice="1 1 []"><span style="color: red">a</span></p>',
    '<p><span style="color: red">a</span></p>',
  ],
])('pasted: %s', (_, html, stored) => {
  // What counts is what gets stored in the end, so the cleaned paste also passes through the
  // editor.
  expect(rewrite(cleanPaste(html))).toBe(stored)
})

// Colours come out as lower-case hex numbers, whether they were written as `#0070C0` or as
// `fuchsia`, and the side may come from a style or from `align`. In the last row nothing was
// chosen by a writer: the text colours and the span's background count as greys, the paragraph's
// yellow isn't on an inline element, `start` is neither centre nor right, and a link's colour is
// never taken.
test.each([
  [
    'a word processor',
    '<p align=center style="text-align:center"><span style="color:#0070C0">a</span> <span style="background:fuchsia;mso-highlight:fuchsia">b</span></p>',
    '<p style="text-align: center"><span style="color: #0070c0">a</span> <span style="background-color: #ff00ff">b</span></p>',
  ],
  [
    'another one',
    '<p align="right"><font color="#c9211e">a</font> <span style="background: #d9ead3">b</span></p>',
    '<p style="text-align: right"><span style="color: #c9211e">a</span> <span style="background-color: #d9ead3">b</span></p>',
  ],
  [
    'a browser, which writes on all what the page has',
    '<p style="color: rgb(31, 35, 40); background-color: rgb(255, 250, 200); text-align: start"><span style="color: rgb(51, 65, 85); ' +
      'background-color: rgb(246, 248, 250)">a</span> <a href="https://a.org" style="color: rgb(9, 105, 218)">b</a></p>',
    '<p>a <a href="https://a.org">b</a></p>',
  ],
])('a card keeps the colours and the centring from %s', (_, html, stored) => {
  // `keepsPictures` stays off here, as the two options are independent.
  expect(rewrite(cleanPaste(html, { keepsColors: true }))).toBe(stored)
})
