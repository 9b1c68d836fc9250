// @vitest-environment jsdom
import { undo } from 'prosemirror-history'
import { act, createRef, type ReactNode } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { clampHeight } from '../../elements/Folded.tsx'
import { Form } from '../../elements/form/Form.tsx'
import { applyCommand } from '../core/applyCommand.ts'
import type { EntityViewProps } from '../core/EditorPlugin.ts'
import { PluginEditor, type PluginEditorProps } from '../core/PluginEditor.tsx'
import { select } from '../core/selectedBlocks.ts'
import { STORED_FORMS } from '../core/storedForms.ts'
import { pretendLayout, type } from '../core/testing.ts'
import { type AttachmentPanelProps, drivePanels } from '../drivePanels.ts'
import { loadTypesetter } from '../math/typesetter.ts'
import { Attachment } from './Attachment.tsx'
import { createEditor } from './createEditor.tsx'
import { Editor, type RichTextEditorProps } from './Editor.ts'
import { FormEditor } from './FormEditor.tsx'
import { LinkifyPlugin } from './LinkifyPlugin.ts'
import { TextBold, TextNumberList } from './styleTools.tsx'

// React takes this flag as the sign that updates run inside act; without it each act call would
// log a warning.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// Fills the shared lang object in place, because the tests find tools by their titles, such as
// "Bold" or "Number List".
Object.assign(lang, texts)
pretendLayout()
// Awaited before the first test, so that the formula test can look for typeset output right after
// a synchronous draw.
await loadTypesetter()

let root: Root
const editor = createRef<Editor>()
const onChange = vi.fn()
/**
 * Draws into the same root each time, so a second call with the same component updates the mounted
 * editor and runs its componentDidUpdate instead of its constructor.
 */
const draw = (content: ReactNode) => act(() => root.render(content))
const show = (props: RichTextEditorProps) => draw(<Editor ref={editor} onChange={onChange} {...props} />)
const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
const text = () => find('.ov-rich-text')
/**
 * Hands an edited state straight to the editor, past the DOM. The edit starts from the state React
 * holds, which is current because each earlier step ended inside act.
 */
const change = (edit: typeof type, words = 'x') =>
  act(() => editor.current!.handleContentChange(edit(editor.current!.state.editorState, words)))
/**
 * Only the event is sent, so document.activeElement stays as it was; what counts is that the
 * editor's hasFocus becomes true.
 */
const focus = () => act(() => void text().dispatchEvent(new FocusEvent('focus')))
const blur = () => act(() => void text().dispatchEvent(new FocusEvent('blur')))

beforeEach(() => {
  root = createRoot(document.body.appendChild(document.createElement('div')))
  // Unmounting can report a waiting change after a test has ended, so the calls are cleared before
  // the next one starts.
  onChange.mockClear()
})
afterEach(() => act(() => root.unmount()))

test('opening a text and moving the caret report nothing; typing does', () => {
  show({ content: '<b>a</b>' })
  // The stored form differs from what the editor would write, yet equal content given twice counts
  // as dealt with and resets nothing.
  show({ content: '<b>a</b>' })
  change((state) => select(state, 2))
  expect(onChange).not.toHaveBeenCalled()
  change(type)
  expect(onChange.mock.calls).toEqual([['<p><strong>ax</strong></p>']])
  // The owner still passes its old content. It equals the content of the previous draw, so the
  // typed x survives.
  show({ content: '<b>a</b>' })
  expect(text().textContent).toBe('ax')
})

test('content from outside waits for the blur, and can be undone', () => {
  show({ content: 'a' })
  focus()
  // The new content is put off while the focus is in the text, and it isn't marked as taken, so a
  // later draw can still bring it in.
  show({ content: 'b' })
  expect(text().textContent).toBe('a')
  blur()
  // The blur changes only the editor's own state, and content is compared only when new props
  // arrive. Hence the second draw with the same b, which replaces the text without calling
  // onChange.
  show({ content: 'b' })
  expect([text().textContent, onChange.mock.calls]).toEqual(['b', []])
  change((state) => applyCommand(state, undo))
  expect(text().textContent).toBe('a')
})

test('a box that was empty at first is emptied again by its owner', () => {
  show({ content: '' })
  focus()
  change(type)
  // The owner gives back what was just reported. This must overwrite the remembered empty content
  // from the start, or the null below would look like content already dealt with and the x would
  // stay.
  show({ content: '<p>x</p>' })
  show({ content: null, updateWithForce: true })
  expect(text().textContent).toBe('')
})

/**
 * Builds a paste from a plain event that carries its own clipboardData. As in a browser, getData
 * answers with an empty string for a type that isn't there.
 */
const paste = (texts: Record<string, string>, ...files: { type: string }[]) => {
  const clipboardData = { getData: (type: string) => texts[type] ?? '', files }
  const event = new Event('paste', { bubbles: true, cancelable: true })
  act(() => void text().dispatchEvent(Object.assign(event, { clipboardData })))
}

test('a plain text is pasted with its empty lines, and of a picture the user hears that it stays out', () => {
  show({ content: '' })
  // Text and a picture come together here: the text wins and no notice appears. The blank line
  // between a and b becomes a paragraph of its own.
  paste({ 'text/plain': 'a\r\n\r\nb' }, { type: 'image/png' })
  expect([onChange.mock.lastCall, find('.ov-notice')]).toEqual([['<p>a</p><p><br></p><p>b</p>'], null])
  paste({}, { type: 'image/png' })
  // The caret still stands after b, so c joins that paragraph, while the img is dropped from the
  // HTML.
  paste({ 'text/html': '<p>c<img src="c.png"></p>' })
  expect(onChange.mock.lastCall).toEqual(['<p>a</p><p><br></p><p>bc</p>'])
  expect(find('.ov-notice').textContent).toContain(lang.elementEditor.picturesLeftOut)
})

test('changes can wait for the blur, or for the removal', () => {
  show({ content: '', fireChangeOnBlur: true })
  focus()
  // This blur reports although nothing was typed, which gives the first call with an empty string.
  blur()
  focus()
  change(type)
  expect(onChange.mock.calls).toEqual([['']])
  // Removing the editor while it has the focus sends no blur, so componentWillUnmount has to
  // report the x that was held back.
  draw(null)
  expect(onChange.mock.calls).toEqual([[''], ['<p>x</p>']])
})

test('the toolbar shows with the focus, and never for reading', () => {
  const tools = [[TextBold], [TextNumberList]]
  show({ content: 'a', tools })
  expect(find('.text-editor-toolbar.mod-rows-1').hidden).toBe(true)
  // The toolbar answers to focusin, which bubbles, and not to the focus event that the helper
  // above sends.
  act(() => void text().dispatchEvent(new FocusEvent('focusin', { bubbles: true })))
  expect(find('.text-editor-toolbar').hidden).toBe(false)
  act(() => find('[title="Number List"]').click())
  // With a bare caret, Bold changes only how the next letters are typed. The HTML stays equal, so
  // there is no second report, but the button shows as selected.
  act(() => find('[title="Bold"]').click())
  expect(onChange.mock.calls).toEqual([['<ol><li>a</li></ol>']])
  expect(find('.selected').title).toBe('Bold')
  show({ content: 'a', tools, readOnly: true })
  expect([find('.text-editor-toolbar'), text().getAttribute('contenteditable')]).toEqual([null, 'false'])
})

test('formulas are typeset, and one that cannot be read shows its source', () => {
  // The second formula has an unclosed brace, so it can't be typeset and its LaTeX must appear as
  // it stands.
  show({ content: `${STORED_FORMS.formula}<span class="mathquill-embedded-latex">\\frac{1</span>`, readOnly: true })
  const [good, bad] = document.querySelectorAll<HTMLElement>('.ov-formula')
  expect([good!.querySelector('.katex-html')?.textContent, bad!.textContent]).toEqual(['x<1', '\\frac{1'])
  act(() => good!.click())
  expect(find('.ov-formula-modal')).toBeNull()
})

test('pictures that are not shown stay in the text', () => {
  show({ content: `<p>a</p>${STORED_FORMS.pictureBlock}`, textOnly: true })
  // The HTML is written from the document and not from what is drawn, so the hidden picture must
  // come back unchanged after an edit.
  change(type)
  expect([find('img[src]'), onChange.mock.lastCall]).toEqual([null, [`<p>xa</p>${STORED_FORMS.pictureBlock}`]])
})

/**
 * A panel reduced to one button. Its value spells out the filter it was given, and a click submits
 * two pictures, of which only the first may be used.
 */
const Panel = ({ filter, onPanelSubmit }: AttachmentPanelProps) => (
  <input
    type="button"
    value={filter?.objectTypes?.join()}
    onClick={() => onPanelSubmit?.([{ url: 'a.png' }, { url: 'b.png' }])}
  />
)

test('the first picture that is chosen in the attachment panel is inserted', async () => {
  // Replaced on the shared object before the tool is drawn, since Attachment reads the loader from
  // there when it renders.
  drivePanels.loadAttachmentPanel = async () => Panel
  show({ tools: [Attachment] })
  // The panel arrives through a promise, so this act must be awaited before its button can be
  // found.
  await act(async () => find('[title="Attachment"]').click())
  act(() => find('[value="JPG,PNG"]').click())
  expect([find('input'), onChange.mock.calls]).toEqual([null, [['<figure><img src="a.png"></figure><p><br></p>']]])
})

test('addresses are shown as links', () => {
  show({ content: `See example.org ftp://a.org ${STORED_FORMS.link}`, plugins: [LinkifyPlugin({ target: '_blank' })] })
  // The href property gives the resolved address, hence the added https and the slash. The ftp
  // address gets no link, and the stored link appears once, with the plug-in's target.
  expect([...document.querySelectorAll('a')].map(({ href, target }) => `${href} ${target}`)).toEqual([
    'https://example.org/ _blank',
    'https://example.org/?a=1&b=2 _blank',
  ])
})

/**
 * Lives outside React, so a change to it shows only when something else makes the view draw again.
 */
const inputs = { answer: 'a' }
const BLANK = ({ entity }: EntityViewProps) => <output title={inputs.answer}>{entity.text}</output>

test("a plug-in's view draws again with the owner and keeps its elements", () => {
  const factory = vi.fn(() => ({ views: { BLANK } }))
  // Made once and used for both draws: a new class would be a new component type, and React would
  // replace the elements.
  const BlankEditor = createEditor<PluginEditorProps>(PluginEditor, [], [factory])
  draw(<BlankEditor readOnly content={STORED_FORMS.blank} />)
  const shown = find('output')
  inputs.answer = 'b'
  draw(<BlankEditor readOnly content={STORED_FORMS.blank} />)
  expect([shown.isConnected, shown.title, shown.textContent]).toEqual([true, 'b', 'cold & hard'])
  expect(factory).toHaveBeenCalledOnce()
})

test('a form stores the text of its editor under the other key', async () => {
  const form = {}
  // Loaded ahead, so that the field's own import finds the module ready.
  await import('./FormEditorField.tsx')
  await act(async () =>
    root.render(
      <Form form={form} formDidChange={() => {}}>
        <FormEditor id="s1" altKey="summary" content="a" onChange={onChange} />
      </Form>,
    ),
  )
  // Until the toolbar is there, find gives null and the click throws, which makes waitFor try
  // again.
  await vi.waitFor(() => act(() => find('[title="Bullet List"]').click()))
  // The altKey wins over the id s1. Only the first argument is compared, because FormEditor passes
  // itself as the second.
  expect([form, onChange.mock.lastCall?.[0]]).toEqual([{ summary: '<ul><li>a</li></ul>' }, '<ul><li>a</li></ul>'])
})

// Four lines of 24px make 96px, so a text of exactly 96px stays whole and gives undefined, while
// one of 200px is cut to 91. The last row has a line height without a number and must still give a
// cut.
test.each([
  [200, '24px', 91],
  [96, '24px', undefined],
  [41, 'normal', 35],
])('a text %i px high with lines of %s is cut to %s', (height, lineHeight, cut) => {
  expect(clampHeight(height, lineHeight, 4)).toBe(cut)
})
