// @vitest-environment jsdom
import { AllSelection, type EditorState, NodeSelection } from 'prosemirror-state'
import { afterEach, describe, expect, test } from 'vitest'
import { applyCommand } from './applyCommand.ts'
import { applyEntity } from './entities.ts'
import { insertMedia } from './insertBlock.ts'
import { EDITING_KEYS } from './keys.ts'
import * as Text from './RichTextStyles.ts'
import { stateWith, type } from './testing.ts'

/**
 * A copy, because the tools write into the shared object itself; a mere reference would change
 * along with it.
 */
const initial = { ...Text.DefaultEditorStyle }
// Puts the shared style back, so a tool used in one test doesn't style the text of the next.
afterEach(() => void Object.assign(Text.DefaultEditorStyle, initial))

const sized = (size: number, text: string) => `<span style="font-size: ${size}px">${text}</span>`
const formula = (latex: string) => `<span class="mathquill-embedded-latex">${latex}</span>`
/**
 * Non-breaking, as ordinary blanks in a row would collapse in HTML.
 */
const INDENT = '\u00a0'.repeat(4)

/**
 * Returns a change that waits for its state, which is the form the table below needs. The `true`
 * keeps the style out of the shared default, as the underline in "follows the tools, but for the
 * family" shows.
 */
const inline =
  (name: string, force = false) =>
  (state: EditorState) =>
    Text.toggleInlineStyle(state, name, true, force)
const block = (name: string) => (state: EditorState) => Text.toggleBlockType(state, name)
/**
 * Runs the command bound to a key straight on the state, so no view or keyboard event is needed.
 * The name has to be one of `EDITING_KEYS`.
 */
const key = (name: string) => (state: EditorState) => applyCommand(state, EDITING_KEYS[name]!)
/**
 * Types an "x" after the change. Where it lands in the stored HTML shows where the caret went, and
 * what surrounds it shows which styles are active there.
 */
const thenType = (change: (state: EditorState) => EditorState) => (state: EditorState) => type(change(state), 'x')

// Each row has a name, the HTML to start from, the change, and the HTML that must be stored. In
// the starting HTML, square brackets enclose the selection and a bar is the caret. A formula's key
// is its position in the document: in "a" followed by a formula, the paragraph opens at 0, the
// letter takes 1, and the formula stands at 2, which is the key that the rows for replacing and
// emptying pass. A formula that comes first in its paragraph stands at 1, as in the row that
// selects one.
test.each<[string, string, (state: EditorState) => EditorState, string]>([
  [
    'a size replaces the old one',
    sized(36, 'a[b]'),
    inline('font-size_20px'),
    `<p>${sized(36, 'a')}${sized(20, 'b')}</p>`,
  ],
  ['the same size again goes', sized(20, '[a]'), inline('font-size_20px'), '<p>a</p>'],
  [
    'a size at the caret is for what is typed',
    sized(36, 'a|'),
    thenType(inline('font-size_20px')),
    `<p>${sized(36, 'a')}${sized(20, 'x')}</p>`,
  ],
  ['bold goes by the start of the selection', '[a<b>b]</b>', inline('BOLD'), '<p><strong>ab</strong></p>'],
  ['forced bold stays', '<b>[a]</b>', inline('BOLD', true), '<p><strong>a</strong></p>'],
  [
    'paragraphs become one list',
    '<ul><li>a</li></ul><p>[b</p><h1>c]</h1>',
    block('unordered-list-item'),
    '<ul><li>a</li><li>b</li><li>c</li></ul>',
  ],
  ['a list changes its kind', '<ul><li>a|</li></ul>', block('ordered-list-item'), '<ol><li>a</li></ol>'],
  [
    'a nested item becomes a paragraph',
    '<ul><li>a<ul><li>b|</li></ul></li></ul>',
    block('unordered-list-item'),
    '<ul><li>a</li></ul><p>b</p>',
  ],
  [
    'selected items become paragraphs',
    '<ol><li>[a</li><li>b]</li></ol>',
    thenType(block('ordered-list-item')),
    '<p>x</p>',
  ],
  [
    'a heading keeps its alignment',
    '<p style="text-align: center">a|</p>',
    block('header-two'),
    '<h2 style="text-align: center">a</h2>',
  ],
  ['a quote', '<p>a|</p>', block('blockquote'), '<blockquote>a</blockquote>'],
  [
    'block data replaces the old',
    '<p style="margin-top: 2px">[a</p><p>b]</p><p>c</p>',
    (state) => Text.setBlockData(state, { 'text-align': 'right' }),
    '<p style="text-align: right">a</p><p style="text-align: right">b</p><p>c</p>',
  ],
  [
    'the caret moves with an indent',
    '<p>abc|d</p>',
    thenType((state) => Text.insertAtBlockStart(state, Text.DEFAULT_INDENTATION)),
    `<p>${INDENT}abcxd</p>`,
  ],
  [
    'an outdent takes four blanks at most',
    `<p>${INDENT}\u00a0[a</p><p>\u00a0b</p><p>c]</p>`,
    (state) => Text.removeAtBlockStart(state),
    '<p>\u00a0a</p><p>b</p><p>c</p>',
  ],
  [
    'writing goes on behind a formula',
    '<p>a|b</p><p>c</p>',
    thenType((state) => Text.insertMath(state, 'x<1')),
    `<p>a${formula('x&lt;1')}xb</p><p>c</p>`,
  ],
  [
    'a formula is followed by a space',
    '',
    thenType((state) => Text.insertMath(state, 'y')),
    `<p>${formula('y')} x</p>`,
  ],
  [
    'a formula is replaced by its key',
    `a${formula('y')}`,
    (state) => Text.insertMath(state, 'z', 2),
    `<p>a${formula('z')}</p>`,
  ],
  [
    'a selected formula is replaced',
    formula('y'),
    (state) => Text.insertMath(state.apply(state.tr.setSelection(NodeSelection.create(state.doc, 1))), 'z'),
    `<p>${formula('z')}</p>`,
  ],
  ['an emptied formula goes', `a${formula('y')}`, (state) => Text.insertMath(state, '', 2), '<p>a</p>'],
  [
    'a picture parts its paragraph',
    'a[b]c',
    thenType((state) => insertMedia(state, 'p.png')),
    '<p>a</p><figure><img src="p.png"></figure><p>xc</p>',
  ],
  [
    'text goes on below a last picture',
    '',
    thenType((state) => insertMedia(state, 'p.png')),
    '<figure><img src="p.png"></figure><p>x</p>',
  ],
  [
    'words become an entity',
    'a [b]',
    thenType((state) => Text.selectByRange(applyEntity(state, { type: 'BLANK', data: { index: 0 } }), 9, 9)),
    '<p>a <span contenteditable="false" class="cloze-prompt" data-index="0" >b</span> x</p>',
  ],
  [
    'so does the first block after "select all"',
    '<p>a|</p><p>b</p>',
    (state) =>
      applyEntity(state.apply(state.tr.setSelection(new AllSelection(state.doc))), {
        type: 'BLANK',
        data: { index: 0 },
      }),
    '<p><span contenteditable="false" class="cloze-prompt" data-index="0" >a</span></p><p>b</p>',
  ],
  [
    'Enter keeps style and alignment',
    `<p style="text-align: right">${sized(20, 'a|')}</p>`,
    thenType(key('Enter')),
    `<p style="text-align: right">${sized(20, 'a')}</p><p style="text-align: right">${sized(20, 'x')}</p>`,
  ],
  ['an emptied line keeps its style', sized(20, '[a]'), thenType(key('Backspace')), `<p>${sized(20, 'x')}</p>`],
  [
    'what is typed once all was deleted has the style and the side of the first words',
    `<p style="text-align: center">${sized(20, 'a|')}</p><p>b</p>`,
    thenType((state) => ['Mod-a', 'Backspace', 'Mod-a'].reduce((next, name) => key(name)(next), state)),
    `<p style="text-align: center">${sized(20, 'x')}</p>`,
  ],
  [
    'no heading is left once all was deleted',
    `<h2>${sized(20, 'a|')}</h2><p>b</p>`,
    thenType((state) => ['Mod-a', 'Backspace'].reduce((next, name) => key(name)(next), state)),
    `<p>${sized(20, 'x')}</p>`,
  ],
  ['Tab nests an item', '<ul><li>a</li><li>b|</li></ul>', key('Tab'), '<ul><li>a<ul><li>b</li></ul></li></ul>'],
  [
    'Tab goes to the next cell of a table in a list',
    '<ul><li>a</li><li>b<table><tr><td>c|</td><td></td></tr></table></li></ul>',
    thenType(key('Tab')),
    '<ul><li>a</li><li>b<table><tbody><tr><td>c</td><td>x</td></tr></tbody></table></li></ul>',
  ],
  ['a soft break', 'a|', thenType(key('Shift-Enter')), '<p>a<br>x</p>'],
])('%s', (_, html, change, stored) => {
  // Compares the whole string exactly, so the order of attributes counts, and even the blank
  // before the closing bracket of an entity's tag.
  expect(Text.convertToHTML(change(stateWith(html)))).toBe(stored)
})

describe('the default style', () => {
  test('fills in what the text says nothing about', () => {
    // An empty text leaves just the two defaults that have a value: the empty colours and the
    // flags that are false give no name. The size has no unit here, as the default is a plain
    // number.
    expect([...Text.currentStyles(Text.applyDefaultTextStyle(stateWith('')))]).toEqual([
      'font-size_36',
      'font-family_Open Sans',
    ])
    // The text's own size wins and keeps its unit, while the family that it doesn't mention is
    // still filled in.
    expect([...Text.currentStyles(Text.applyDefaultTextStyle(stateWith(sized(9, 'a|'))))]).toEqual([
      'font-size_9px',
      'font-family_Open Sans',
    ])
  })

  test('follows the tools, but for the family', () => {
    // Italic is toggled twice and so ends where it began. The family and the margin must leave no
    // trace in the default style.
    const names = ['font-family_Arial', 'font-size_20px', 'BOLD', 'ITALIC', 'ITALIC', 'margin-left_4px']
    // The inner `reduce` runs first and does what the tools do. The underline comes last and with
    // `true`, so it changes the text but not the default.
    Text.toggleInlineStyle(
      names.reduce((state, name) => Text.toggleInlineStyle(state, name), stateWith('[a]')),
      'UNDERLINE',
      true,
    )
    // Compares the whole record, so a margin that had slipped in as a new key would fail the test
    // too. The size is now the text "20px" where it was a number.
    expect(Text.DefaultEditorStyle).toEqual({ ...initial, 'font-size': '20px', BOLD: true })
  })
})

test('style names are read as records', () => {
  const styles = Text.currentStyles(stateWith(`<li><sup style='font-size: 24px; font-family: "A B"'>a|</sup></li>`))
  // The superscript's 24px is drawn at three quarters, 24 × 0.75 = 18, while the style name below
  // still says 24px. The quotes around the family are gone.
  expect(Text.extractStyle(styles)).toEqual({ fontSize: '18px', fontFamily: 'A B' })
  expect(Text.retrieveCustomStyle(styles, 'font-size')).toBe('font-size_24px')
  // A style with a value is found by its property alone: the text is 24px, yet asking for
  // "font-size_9px" gives true. The list item counts as a style as well, whereas a colour or bold
  // that the text lacks doesn't.
  expect(['font-size_9px', 'LIST_ITEM', 'color', 'BOLD'].map((name) => Text.hasInlineStyle(styles, name))).toEqual([
    true,
    true,
    false,
    false,
  ])
})

test('a block after an inner list belongs to the outer one', () => {
  // Five blocks, a to e, give one type each in the order of the text. The third is the one to
  // watch: "c" follows the inner bullets but must count as ordered again.
  const list = '<ol><li><p>[a</p><ul><li>b</li></ul><p>c</p></li></ol><blockquote><p>d</p></blockquote><p>e]</p>'
  const { ORDERED_LIST_ITEM, UNORDERED_LIST_ITEM, BLOCKQUOTE, UNSTYLED } = Text.BLOCK_TYPE
  expect(Text.selectedBlockTypes(stateWith(list))).toEqual([
    ORDERED_LIST_ITEM,
    UNORDERED_LIST_ITEM,
    ORDERED_LIST_ITEM,
    BLOCKQUOTE,
    UNSTYLED,
  ])
})

test('a modifier gets each block with its part of the selection', () => {
  const parts: string[] = []
  const state = Text.callModifierForSelectedBlocks(stateWith('<p>a[b</p><p>cd</p><p>e]f</p><p>g</p>'), (next, part) => {
    // Read from the state handed to the modifier, not from the first one. Each ">" pushes later
    // blocks on by one: "cd" lies at 5 to 7 at first and at 6 to 8 after one insertion, where the
    // old range would give just "c".
    parts.push(next.doc.textBetween(part.from, part.to))
    return Text.insertAtBlockStart(next, '>', part)
  })
  // The first and last blocks are selected only in part, so "a" and "f" are left out, and the
  // fourth paragraph isn't visited at all.
  expect(parts).toEqual(['b', 'cd', 'e'])
  expect(state.doc.textBetween(state.selection.from, state.selection.to)).toBe('ab>cd>')
})
