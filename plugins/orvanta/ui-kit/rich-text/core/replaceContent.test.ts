// @vitest-environment jsdom
import { undo } from 'prosemirror-history'
import { expect, test } from 'vitest'
import { convertFromHTML } from './convertFromHTML.ts'
import { replaceContent } from './replaceContent.ts'
import { stateWith, type } from './testing.ts'

const table = (cell: string, other: string) =>
  `<table><tbody><tr><td>${cell}</td><td>${other}</td></tr></tbody></table>`
const list = (...items: string[]) => `<ul>${items.map((item) => `<li>${item}</li>`).join('')}</ul>`

// The "#" that is typed at the end shows where the caret stands, so one string checks both the
// text and the caret.
test.each([
  ['before the line', '<p>The bus</p>', 'The bus is#'],
  ['behind the space', '<p>Bus by nine</p>', 'Bus is# by nine'],
  ['in another line', '<p>Bus</p><p>Tram</p>', 'Bus is#Tram'],
])('who has typed a space goes on behind it, also when somebody else writes %s', (_, after, typed) => {
  // The first row's given line has its word in lower case, so the line before it must as well: the
  // two then differ only by the words in front.
  const line = after.startsWith('<p>The') ? 'bus' : 'Bus'
  const state = type(stateWith(`<p>${line}|</p>`), ' ')
  // Nothing stood behind the typed space, so replaceContent puts it back even where the given line
  // has one. In the second row that makes two spaces with the caret between them, and "is#" lands
  // before the second.
  expect(type(replaceContent(state, convertFromHTML(after)), 'is#').doc.textContent).toBe(typed)
})

test.each([' ', '\u00a0'])(
  'who writes between words goes on there while somebody else writes behind them (%j)',
  (gap) => {
    // Two spaces now surround the caret, the typed one and the gap. The given text has only one
    // there, so the typed one is inserted again. A no-break space has to count like a plain one.
    const state = type(stateWith(`<p>Bus|${gap}by</p>`), ' ')
    const given = convertFromHTML(`<p>Bus${gap}by nine, or ten</p>`)
    expect(type(replaceContent(state, given), 'is#').doc.textContent).toBe(`Bus is#${gap}by nine, or ten`)
  },
)

test('a space goes with the words that it followed', () => {
  // The word before the space is gone, so the space isn't put back. Otherwise it would turn up in
  // front of "Tram" in the next step.
  const empty = replaceContent(type(stateWith('<p>Bus|</p>'), ' '), convertFromHTML(''))
  expect(replaceContent(empty, convertFromHTML('<p>Tram</p>')).doc.textContent).toBe('Tram')
})

test('spaces that the given text has as well are not doubled', () => {
  const [indent, given] = ['<p>\u00a0\u00a0|\u00a0\u00a0Bus by</p>', '<p>\u00a0\u00a0\u00a0\u00a0Bus by nine</p>']
  const next = replaceContent(stateWith(indent), convertFromHTML(given))
  expect(next.doc.eq(convertFromHTML(given))).toBe(true)
  // There are two spaces around the caret before the change and two in the given text. Nothing is
  // inserted then; the caret only steps over the first of them, and "is#" comes before the
  // no-break space.
  const state = type(stateWith('<p>Bus| by</p>'), ' ')
  expect(type(replaceContent(state, convertFromHTML('<p>Bus \u00a0by nine</p>')), 'is#').doc.textContent).toBe(
    'Bus is#\u00a0by nine',
  )
})

test.each([
  ['words before the caret', '<p>One| two</p>', '<p>Number One two</p>', 'Number One# two'],
  ['a block above it', '<p>One</p><p>t|wo</p>', '<p>New</p><p>One</p><p>two</p>', 'NewOnet#wo'],
  ['a picture behind it', '<p>One|</p>', '<p>One<img src="/fundara/resource/1"></p>', 'One#'],
  ['a repeated letter', '<p>be| so</p>', '<p>bee so</p>', 'bee# so'],
  ['bold type', '<p>One |two</p>', '<p>One <strong>two</strong></p>', 'One #two'],
  ['words above it in a list', list('a', 'b|'), list('a much longer', 'b'), 'a much longerb#'],
  ['words above it in a table', table('a', 'b|'), table('a much longer', 'b'), 'a much longerb#'],
  ['words on both sides', '<p>a</p><p>b|</p><p>c</p>', '<p>a long</p><p>b</p><p>c, too</p>', 'a longb#c, too'],
  ['words on both sides in a line', '<p>a mid|dle end</p>', '<p>The a middle, end.</p>', 'The a mid#dle, end.'],
  ['another cell', `<p>One|</p>${table('a', 'ab')}`, `<p>One</p>${table('', 'a')}<ul><li>b</li></ul>`, 'One#ab'],
])('an editor takes %s exactly, and its caret stays by its words', (_, before, after, typed) => {
  // Without isOfOthers the changed blocks are replaced as a whole, and the caret's place is worked
  // out from the changed words. With "be" turned into "bee", a caret at the end of the old word
  // goes to the end of the new one.
  const next = replaceContent(stateWith(before), convertFromHTML(after))
  expect(next.doc.eq(convertFromHTML(after))).toBe(true)
  expect(type(next, '#').doc.textContent).toBe(typed)
})

/**
 * Words at odd places are the same for each letter, so two such lists differ in 5,000 separate
 * spots: a0 w1 a2 against b0 w1 b2.
 */
const listWords = (letter: string) =>
  Array.from({ length: 10_000 }, (_, at) => (at % 2 ? `w${at}` : letter + at)).join(' ')

test.each([
  ['few words without end', 'a b '.repeat(10_000), 'a a b '.repeat(10_000)],
  ['every other word changed', listWords('a'), listWords('b')],
])('a text with %s is taken at once, and the caret stays by its words', (_, old, changed) => {
  const given = convertFromHTML(`<p>One two ${changed} end</p>`)
  // One caret stands before all the changes and must not move; the other stands behind them and
  // has to move with the end of the text.
  for (const text of [`One| two ${old} end`, `One two ${old} |end`]) {
    const start = performance.now()
    const next = replaceContent(stateWith(`<p>${text}</p>`), given, { isOfOthers: true })
    expect(performance.now() - start).toBeLessThan(1000)
    expect(next.doc.eq(given)).toBe(true)
    expect(type(next, '#').doc.textContent).toMatch(text.startsWith('One|') ? /^One# two/ : / #end$/)
  }
})

test.each([
  ['the same line', '<p>We go by bus today, all of us</p>', '<p>We go by bus, all of us</p>'],
  ['the next word', '<p>We go by bus today or by tram</p>', '<p>We go by bus or by tram</p>'],
  ['a line above', '<p>Friday</p><p>We go by bus today</p>', '<p>Friday</p><p>We go by bus</p>'],
  ['a new line below', '<p>We go by bus today</p><p>Friday</p>', '<p>We go by bus</p><p>Friday</p>'],
  ['bold type', '<p><strong>We</strong> go by bus today</p>', '<p><strong>We</strong> go by bus today</p>'],
])('an undo takes back the own words and leaves what somebody else has written in %s', (_, joined, left) => {
  let state = type(stateWith('<p>We go by bus|</p>'), ' today')
  // Marked as the work of others, this step stays out of the undo history, but the history still
  // has to map the typed " today" through it. That works only if the words around the change keep
  // their place.
  state = replaceContent(state, convertFromHTML(joined), { isOfOthers: true })
  undo(state, (tr) => {
    state = state.apply(tr)
  })
  // Compares node names, texts and marks; toString leaves out the attributes of nodes.
  expect(state.doc.toString()).toBe(convertFromHTML(left).toString())
})
