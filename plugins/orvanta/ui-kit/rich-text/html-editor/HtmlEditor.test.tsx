// @vitest-environment jsdom
import { NodeSelection } from 'prosemirror-state'
import { act, createRef } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { HouseIdPool } from '#foundation/users/HouseIdPool.ts'
import { root as texts } from '#strings/root.ts'
import { ObservableRecord } from '../../legacy/core/ObservableRecord.ts'
import { PromptablePanel } from '../../legacy/windows/PromptablePanel.tsx'
import { convertToHTML } from '../core/convertToHTML.ts'
import { select } from '../core/selectedBlocks.ts'
import { STORED_FORMS } from '../core/storedForms.ts'
import { pretendLayout, stateWith, type } from '../core/testing.ts'
import { drivePanels } from '../drivePanels.ts'
import { loadTypesetter } from '../math/typesetter.ts'
import { bindEditor } from './bindEditor.ts'
import { EditorConfigurations, type EditorKind } from './EditorConfigurations.ts'
import type { HtmlEditor } from './HtmlEditor.ts'
import { PROMPT_ANSWER_CHANGE, PROMPT_TEXT_CHANGE, type PromptMap } from './plugins/cloze.ts'
import { closeDialog } from './plugins/equationedit.ts'
import { RichTextField, type RichTextFieldProps } from './RichTextField.tsx'
import type { BoundElement } from './richTextBinding.ts'
import { readAddress, setLink } from './tools/editLink.ts'
import type { HtmlEditorConfig } from './types.ts'

// The tests run at the top level of the module, so texts, layout and typesetter have to be ready
// before the first one opens an editor.
Object.assign(lang, texts)
pretendLayout()
await loadTypesetter()

/**
 * What each test has to undo. `splice(0)` empties the list while handing it over, so nothing is
 * ended twice.
 */
const ends: (() => void)[] = []
// Only these two timers are faked. Promises and `Date` stay real, so tests can still await
// microtasks.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
// Editors end while the fake timers and the document are still there, as their ending may use
// both.
afterEach(() => {
  for (const end of ends.splice(0)) end()
  vi.useRealTimers()
  document.body.replaceChildren()
})

const newElement = (): BoundElement => document.body.appendChild(document.createElement('div'))

/**
 * `readOnly` is left out of the kinds because it makes no editor. The editor is registered for its
 * end at once, so that a failing test leaves none behind.
 */
function open(kind: Exclude<EditorKind, 'readOnly'>, value = '', settings?: HtmlEditorConfig): HtmlEditor {
  const editor = EditorConfigurations[kind](Object.assign(newElement(), { value }), settings)
  ends.push(() => editor.destroy())
  return editor
}

/**
 * Types through the state, at the present selection, without any key events.
 */
const write = (editor: HtmlEditor, text = 'x') => editor.setState(type(editor.state, text))
/**
 * Positions are those of ProseMirror: in '<p>abc</p>' the text begins at 1, so 4 is behind the c.
 */
const selectIn = (editor: HtmlEditor, from: number, to = from) => editor.setState(select(editor.state, from, to))
const sized = (size: number, text: string) => `<span style="font-size: ${size}px">${text}</span>`

test('whoever is back from a dialog goes on where they were, however busy the device is', async () => {
  const editor = open('assessmentEditor', '<p>abc</p>')
  // Behind the c, which is the place that has to survive the dialog.
  selectIn(editor, 4)
  const text = document.querySelector<HTMLElement>('[contenteditable="true"]')!
  // Stands for the dialog that takes the focus away.
  document.body.appendChild(document.createElement('input')).focus()
  // So does a browser.
  text.addEventListener('focus', () => getSelection()!.collapse(text.querySelector('p')!.firstChild), { capture: true })
  text.focus()
  await Promise.resolve()
  // The selection event is made to seem a second late, so a solution that trusts events after a
  // fixed time would fail here.
  const late = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 1000)
  document.dispatchEvent(new Event('selectionchange'))
  late.mockRestore()
  // Had the caret that the focus put before the a been taken over, the result would be 'dabc'.
  write(editor, 'd')
  expect(editor.getData()).toContain('abcd')
})

test('a program that gives a text the focus and selects a word there has that word replaced', async () => {
  const editor = open('assessmentEditor', '<p>one too three</p>')
  const text = document.querySelector<HTMLElement>('[contenteditable="true"]')!
  const words = text.querySelector('p')!.firstChild!
  text.focus()
  // Offsets 4 to 7 of 'one too three' are 'too'. In contrast to the test above, this selection is
  // set after the focus and must be adopted.
  getSelection()!.setBaseAndExtent(words, 4, words, 7)
  await Promise.resolve()
  document.dispatchEvent(new Event('selectionchange'))
  write(editor, 'two')
  expect(editor.getData()).toContain('one two three')
})

test('loading is no change, and a letter leaves all else as it was', () => {
  // Content that has to come through loading and typing unchanged, to the letter.
  const rest = [STORED_FORMS.table, STORED_FORMS.picture, STORED_FORMS.sound, STORED_FORMS.prompt].join('')
  const editor = open('assessmentEditor')
  const onChange = vi.fn()
  editor.on('change', onChange)
  editor.setData(`<b>a</b>${rest}${STORED_FORMS.wrappedFormula}`)
  // Position 2 is behind the a. Selecting is covered by the check that follows: it isn't a change
  // either.
  selectIn(editor, 2)
  expect(onChange).not.toHaveBeenCalled()
  write(editor)
  expect(onChange).toHaveBeenCalledOnce()
  // The loose bold letter is put into a paragraph and `b` becomes `strong`; the stored forms
  // behind it keep their spelling.
  expect(editor.getData()).toBe(`<p><strong>ax</strong></p>${rest}${STORED_FORMS.wrappedFormula}`)
})

// Index 1 of this toolbar is the group with Undo and Redo. The kinds share that array, so the
// second editor shows whether the first one changed it in place. 'None' names no tool there and
// does no harm.
test('tools are switched off for one editor only', () => {
  expect(open('assessmentEditor', '', { disabledTools: ['Undo', 'Redo', 'None'] }).config.toolbar![1]).toEqual([])
  expect(open('assessmentEditor').config.toolbar![1]).toEqual(['Undo', 'Redo'])
})

// Two separate obstacles: the first command is disabled by itself, the second is stopped by the
// read-only state.
test('a disabled command and a read-only editor change nothing', () => {
  const editor = open('notes', 'a')
  editor.getCommand('bulletedlist')!.disable()
  editor.execCommand('bulletedlist')
  editor.setReadOnly()
  editor.execCommand('numberedlist')
  expect(editor.getData()).toBe('<p>a</p>')
})

// Each row gives a name, the arguments of `open` and the beginning of the expected HTML. The rest
// of the output isn't compared.
test.each<[string, Parameters<typeof open>, string]>([
  [
    'bullets take the largest size',
    ['notes', `<ul><li>${sized(24, 'a')}</li><li>${sized(36, 'b')}</li></ul>`],
    '<ul style="font-size: 36px; padding: 0px 0px 0px 36px">',
  ],
  [
    'numbers need twice the room',
    ['notes', `<ol><li>${sized(36, 'a')}</li></ol>`],
    '<ol style="font-size: 36px; padding: 0px 0px 0px 72px">',
  ],
  [
    'an outer list takes nothing from an inner one',
    ['notes', `<ul><li>a<ul><li>${sized(36, 'b')}</li></ul></li></ul>`],
    '<ul><li>a<ul style',
  ],
  ['lists of an inline editor stay', ['optionEditor', `<ul><li>${sized(36, 'a')}</li></ul>`], '<ul><li>'],
  [
    'a run gets the family and keeps its size',
    ['rubricEditor', sized(9, 'a')],
    '<p><span style="font-size: 9px; font-family: Open Sans">a</span></p>',
  ],
  [
    'the default font is that of the settings',
    ['rubricEditor', 'a', { font_names: 'V/Verdana, serif', font_defaultLabel: 'V', fontSize_defaultLabel: '16' }],
    '<p><span style="font-size: 16px; font-family: Verdana, serif">a</span></p>',
  ],
])('%s', (_, settings, start) => {
  expect(
    open(...settings)
      .getData()
      .slice(0, start.length),
  ).toBe(start)
})

// Position 2 lies between a and b, so bold has to reach both paragraphs and leave the caret at 2.
// The range from 1 to 2 is just the a, so italic stays within it.
test('with formatAll a caret stands for the whole text, and comes back', () => {
  const editor = open('notes', '<p>ab</p><p>c</p>', { extraPlugins: 'formatAll' })
  selectIn(editor, 2)
  editor.execCommand('bold')
  expect([editor.state.selection.from, editor.state.selection.to]).toEqual([2, 2])
  selectIn(editor, 1, 2)
  editor.execCommand('italic')
  expect(editor.getData()).toBe('<p><strong><em>a</em>b</strong></p><p><strong>c</strong></p>')
})

// The a takes 1 to 2 and the formula 2 to 3, so the node selection at 2 holds the formula. If it
// were still selected after closing, the typed x would replace it; the x has to land between
// formula and b.
test('whoever leaves the formula window without a change writes on behind the formula', () => {
  const editor = open('assignmentInstructionsEditor', 'a<span class="mathquill-embedded-latex">y</span>b')
  const { doc, tr } = editor.state
  // Set by hand, as no real focus event takes place here.
  editor.hasFocus = true
  editor.view.dispatch(tr.setSelection(NodeSelection.create(doc, 2)))
  editor.execCommand('equationEdit')
  closeDialog(editor)
  write(editor)
  expect(editor.getData()).toMatch(/^<p>a<span.*>y<.*span>xb<.p>$/)
})

// The caret is in the first cell after loading. With no row left, the table itself has to go, and
// the paragraph behind it stays.
test('a table without its only row is gone', () => {
  const editor = open('notes', '<table><tr><td>a</td><td>b</td></tr></table><p>c</p>')
  editor.execCommand('deleteRow')
  expect(editor.getData()).toBe('<p>c</p>')
})

describe('links', () => {
  // A missing scheme is added, spaces around the address are dropped, and undefined means refused.
  // The script address holds a host name in quotes, so looking for a host alone wouldn't be
  // enough.
  test.each([
    ['www.example.org/a', 'https://www.example.org/a'],
    [' ann@example.org ', 'mailto:ann@example.org'],
    ['http://intranet', 'http://intranet'],
    ['javascript:go("example.org")', undefined],
    ['two words', undefined],
  ])('"%s" means %s', (typed, address) => expect(readAddress(typed)).toBe(address))

  // The bar marks the caret. The middle link is cut in two by the bold, yet both parts lose it;
  // the neighbours have the same address but are divided by plain spaces and keep theirs.
  test('the caret stands for the whole link that it is in', () => {
    const state = stateWith('<a href="http://a">a</a> <a href="http://a">b<b>c|d</b></a> <a href="http://a">e</a>')
    expect(convertToHTML(setLink(state, undefined))).toBe(
      '<p><a href="http://a">a</a> b<strong>cd</strong> <a href="http://a">e</a></p>',
    )
  })
})

/**
 * A bare panel with the one event that the editor listens for, in place of the real picker.
 */
class Panel extends PromptablePanel {
  override get EVENTS() {
    return { ...super.EVENTS, RESOURCE_SELECT: 'chosen' }
  }
}

test('the picker and its panels open through the owner, and its choice is inserted in the line', async () => {
  drivePanels.loadResourcePicker = async () => Panel
  const editor = open('optionEditor', 'ab')
  // Without a `sourceComponent` there is no owner to open the picker, so the command reports
  // failure.
  expect(editor.execCommand('openResources')).toBe(false)
  const source = { prompt: vi.fn() }
  editor.sourceComponent = source
  selectIn(editor, 2)
  editor.execCommand('openResources')
  // Lets the promise of `loadResourcePicker` settle, after which the picker has been handed to the
  // owner.
  await vi.advanceTimersByTimeAsync(0)
  const [picker, upload, deeper] = [source.prompt.mock.lastCall![0] as Panel, new Panel(), new Panel()]
  // The limits that the `optionEditor` kind sets for itself, half of those for the framed kinds.
  expect([picker.get('maxResourceWidth'), picker.get('maxResourceHeight')]).toEqual([300, 125])
  picker.prompt(upload)
  upload.prompt(deeper)
  // One call for the picker, one for the panel opened from it and one for the panel opened from
  // that.
  expect(source.prompt).toHaveBeenCalledTimes(3)
  picker.trigger('chosen', {
    htmlValue: '<span class="cke-audio"><audio controls><source src="a.mp3"></audio><p></p></span>',
  })
  // Position 2 was between a and b, and the paragraph isn't split. The empty paragraph in the
  // picker's HTML is dropped.
  expect(editor.getData()).toBe('<p>a<span class="cke-audio"><audio controls><source src="a.mp3"></audio></span>b</p>')
})

describe('cloze prompts', () => {
  // One input for each id, with nothing between them, so each takes one position: for 'abc' they
  // begin at 1, 2 and 3.
  const prompts = (...ids: string[]) => ids.map((id) => `<input class="cloze-prompt" data-cloze="${id}" />`).join('')
  const labels = ({ view }: HtmlEditor) => [...view.dom.querySelectorAll('input')].map(({ value }) => value)
  const handIn = (detail: object) => document.dispatchEvent(new CustomEvent(PROMPT_ANSWER_CHANGE, { detail }))
  // Listens first and then moves the clock by 500 ms, as the map is sent with a delay. The result
  // is undefined if nothing was sent.
  function nextMap(editor: HtmlEditor): PromptMap | undefined {
    let map: PromptMap | undefined
    editor.element.addEventListener(
      PROMPT_TEXT_CHANGE,
      (event) => {
        map = (event as CustomEvent).detail
      },
      { once: true },
    )
    vi.advanceTimersByTime(500)
    return map
  }

  test('a prompt takes the selected words as its answer, and the seventh is refused', async () => {
    // The ids are fixed so that the new prompt can be looked up as f; g is ready for the seventh,
    // which must not appear.
    vi.spyOn(HouseIdPool, 'next').mockResolvedValueOnce('f').mockResolvedValueOnce('g')
    const editor = open('clozeEditor', `ice cold${prompts(...'abcde')}`)
    // The eight characters of 'ice cold' take 1 to 9.
    selectIn(editor, 1, 9)
    editor.execCommand('insertClozeAnswer')
    // Called again before the first id has arrived, so the limit has to hold for requests under
    // way too: five prompts are there and only one more fits.
    editor.execCommand('insertClozeAnswer')
    await vi.advanceTimersByTimeAsync(0)
    const map = nextMap(editor)!
    expect(Object.keys(map)).toEqual([...'abcdef'])
    expect(map.f).toEqual({
      id: '_tmpf',
      metadata: { clozeId: 'f' },
      activityOptions: [{ correct: true, optionText: 'ice cold' }],
      correct: false,
      label: 'Prompt 6',
    })
    // The words have moved out of the text into the answer, and with six prompts the command is
    // switched off.
    expect([editor.state.doc.textContent, editor.getCommand('insertClozeAnswer')!.isEnabled]).toEqual(['', false])
  })

  test('a deleted prompt makes the others move up, and an undo brings its answers back', () => {
    const editor = open('clozeEditor', prompts(...'abc'))
    // Answers are handed in without labels; the editor adds those by the order in the text.
    handIn({ a: { id: 'A' }, b: { id: 'B' }, c: { id: 'C' } })
    // From 2 to 3 is the prompt b, so c moves up from third to second.
    editor.view.dispatch(editor.state.tr.delete(2, 3))
    expect(nextMap(editor)).toEqual({ a: { id: 'A', label: 'Prompt 1' }, c: { id: 'C', label: 'Prompt 2' } })
    expect(labels(editor)).toEqual(['Prompt 1', 'Prompt 2'])
    editor.execCommand('undo')
    // The id B was handed in once only, so it must have been kept while the prompt was gone.
    expect(nextMap(editor)!.b).toMatchObject({ id: 'B' })
  })

  // The map names a prompt z that this text doesn't hold, and the pasted input repeats the id a.
  // Neither may add an entry or a label.
  test("another editor's map and a pasted copy change nothing", () => {
    const editor = open('clozeEditor', prompts('a'))
    handIn({ z: { id: 'Z' } })
    editor.insertHtml(`x${prompts('a')}`)
    expect([Object.keys(nextMap(editor)!), labels(editor)]).toEqual([['a'], ['Prompt 1']])
  })
})

describe('richTextBinding', () => {
  // Binds the editor's value to `text` and its read-only state to `isLocked`. What `bindEditor`
  // returns ends the binding, so it goes on the list as it is.
  function bound(kind: EditorKind, fields: object) {
    const model = new ObservableRecord(fields)
    const element = newElement()
    ends.push(bindEditor(element, model, { editor: kind, value: 'text', disabled: 'isLocked' }))
    return { model, element, editor: element.richTextEditor! }
  }

  test.each<[EditorKind, string]>([
    ['assessmentEditor', '<p>x<a>a</a></p>'],
    ['publisherProfileEditor', '<p>x<a href="https://example.org">a</a></p>'],
  ])('%s stores links as %s, and what is typed can be undone', (kind, stored) => {
    // One kind strips links and the other sets `stripLink` to false, hence the two stored forms.
    const { model, editor } = bound(kind, { text: '<a href="https://example.org">a</a>' })
    write(editor)
    // What is typed reaches the model after a delay, which the fake clock skips.
    vi.advanceTimersByTime(100)
    expect([model.get('text'), editor.getCommand('undo')!.isEnabled]).toEqual([stored, true])
  })

  test('of a burst of values the last arrives, wins over typing and cannot be undone', () => {
    const { model, editor } = bound('notes', { text: 'a' })
    // Three values arrive before any is handled, and a letter is typed before the delay ends. Only
    // 'd' may remain, with no history leading back to 'a' or to the typed letter.
    for (const text of 'bcd') model.set('text', text)
    write(editor)
    vi.advanceTimersByTime(100)
    expect([model.get('text'), editor.getData(), editor.execCommand('undo')]).toEqual(['d', '<p>d</p>', false])
  })

  test('the value that was saved last leaves the text alone; an absent one empties it', () => {
    // The binding compares an arriving value with `lastBlob.content`, so 'saved' is taken as an
    // echo and not as new text.
    const { model, editor } = bound('notes', { text: 'a', data: { lastBlob: { content: 'saved' } } })
    model.set('text', 'saved')
    vi.advanceTimersByTime(100)
    expect(editor.getData()).toBe('<p>a</p>')
    model.set('data', undefined)
    model.set('text', undefined)
    vi.advanceTimersByTime(100)
    expect(editor.getData()).toBe('')
  })

  // Checked in both directions, so the flag has to be followed after the editor is made and not
  // just read at the start.
  test('a flag makes the editor read-only', () => {
    const { model, editor } = bound('notes', { isLocked: true })
    expect(editor.view.editable).toBe(false)
    model.set('isLocked', false)
    expect(editor.view.editable).toBe(true)
  })

  // The handler is gone from the picture and `decoding` is added. The fallback font is set in the
  // first case only, because the second text brings a font of its own.
  test.each([
    ['<p>a<img src="x" onerror="go()"></p>', '<p>a<img src="x" decoding="async"></p>', 'Verdana'],
    ['<p><span style="font-family: Arial">a</span></p>', '<p><span style="font-family: Arial">a</span></p>', ''],
  ])('read-only text %s is shown safely', (text, shown, family) => {
    const { element } = bound('readOnly', { text })
    expect([element.innerHTML, element.style.fontFamily.split(',')[0]]).toEqual([shown, family])
  })
})

describe('RichTextField', () => {
  // React's `act` expects this flag. It is taken back after each test so that the other groups run
  // without it.
  beforeEach(() => void Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true }))
  afterEach(() => void Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false }))

  function field(first: RichTextFieldProps) {
    const root = createRoot(newElement())
    const ref = createRef<RichTextField>()
    const reports: string[] = []
    // Records name and content together, so that a test sees how often and with what the field
    // reported.
    const onChange: RichTextFieldProps['onChange'] = (_, editor, name) => reports.push(`${name} ${editor.getData()}`)
    // `props` comes last, so a test can change single props between draws and keep the others from
    // `first`.
    const show = (props: RichTextFieldProps) =>
      act(async () => root.render(<RichTextField ref={ref} name="n" onChange={onChange} {...first} {...props} />))
    const remove = () => act(async () => root.unmount())
    return { show, remove, reports, ref, write: (text: string) => act(() => write(ref.current!.editor!, text)) }
  }

  test('a change waits for a pause, but neither for a blur nor for the removal', async () => {
    const { show, remove, write, reports, ref } = field({ changeTimeout: 400 })
    await show({})
    write('a')
    // Both letters fall within the 400 ms and must give one report, sent once the pause is over.
    write('b')
    expect(reports).toEqual([])
    vi.advanceTimersByTime(400)
    write('c')
    // The c is reported at once without the clock moving, and the d below by the removal. Three
    // entries in all show that nothing is reported twice.
    ref.current!.editor!.fire('blur')
    write('d')
    await remove()
    expect(reports).toEqual(['n <p>ab</p>', 'n <p>abc</p>', 'n <p>abcd</p>'])
  })

  test('its own report coming back loses nothing, in whatever spelling; a forced value is taken', async () => {
    const { show, remove, write, ref } = field({ changeTimeout: 400, forceUpdate: true })
    await show({ value: '' })
    write('a')
    vi.advanceTimersByTime(400)
    write('b')
    // The owner answers with the report of 'a' although 'ab' stands there by now. Taking it over
    // would lose the b, even with `forceUpdate`.
    await show({ value: '<p>a</p>' })
    expect(ref.current!.getData()).toBe('<p>ab</p>')
    // The same content as the text, spelt differently. Undo still works afterwards, which shows
    // that the text wasn't loaded anew.
    await show({ value: '<p >ab</p>' })
    expect(ref.current!.editor!.getCommand('undo')!.isEnabled).toBe(true)
    // Matches neither a report nor the present text, so it replaces the content and clears the
    // history.
    await show({ value: 'other' })
    expect(ref.current!.getData()).toBe('<p>other</p>')
    expect(ref.current!.editor!.getCommand('undo')!.isEnabled).toBe(false)
    await remove()
  })
})
