// @vitest-environment jsdom
import { act, type ReactNode } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { ImageUriUploadService } from '#drive/uploads/ImageUriUploadService.ts'
import type { User } from '#foundation/records/UserSchema.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'
import type { Component } from '../../model/Component.ts'
import { cardOf, cardPage, componentOf } from '../card/testCard.tsx'
import { EditorStateStore, type FocusedEditor } from '../views/EditorStateStore.ts'
import { StageKeyboardCapture } from './StageKeyboardCapture.tsx'

const { draw, find, events, handlers } = cardPage()

const [a, b] = [componentOf('a', 'shape'), componentOf('b', 'text', {}, { left: 300 })]
const group = componentOf('g', 'group', { components: ['a', 'b'] })

function show(selectedComponents: Component[], above?: ReactNode) {
  return draw(
    <>
      <StageKeyboardCapture {...handlers} card={cardOf('c', [a, b, group])} selectedComponents={selectedComponents} />
      <input />
      <button type="button" />
      <div role="dialog">
        <i />
      </div>
      {above}
    </>,
  )
}

/** Tells whether the key was left to the page. */
function press(keys: string, target: Element = document.body, more: KeyboardEventInit = {}): boolean {
  // The key is what follows the last plus. 'Shift' alone counts both as the key and as its
  // modifier, whereas Ctrl needs the plus.
  const init = {
    ...more,
    key: keys.split('+').at(-1),
    ctrlKey: keys.includes('Ctrl+'),
    shiftKey: keys.includes('Shift'),
  }
  // dispatchEvent answers false once a listener has prevented the default, which takes a
  // cancelable event.
  return target.dispatchEvent(new KeyboardEvent('keydown', { ...init, bubbles: true, cancelable: true }))
}

/**
 * Sends a copy, cut or paste to the capture element and returns the components of the first event
 * that follows, or an empty list if there is none.
 */
async function clipboard(type: string, data: Record<string, string> = {}): Promise<Component[]> {
  events.length = 0
  const clipboardData = { files: [], getData: (format: string) => data[format] ?? '', setData: vi.fn() }
  const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), { clipboardData })
  await act(async () => {
    find('#capture-element')!.dispatchEvent(event)
    // Pasted text loads typingStyle on demand, so the paste isn't finished when dispatchEvent
    // returns.
    await vi.dynamicImportSettled()
  })
  return (events[0]?.data?.components ?? []) as Component[]
}

beforeEach(() => {
  // jsdom doesn't provide CSS.escape, so a plain conversion to a string does its work.
  vi.stubGlobal('CSS', { escape: String })
  vi.useFakeTimers()
  // Set anew before each test, since the guest's test takes the user away.
  UserStore.user = { id: 'teacher' } as User
})

// The list is exact in its length, while each event needs only the fields named here. The last key
// is sent once more as a repeat, which must add nothing.
test.each<[string[], object[]]>([
  [['ArrowRight'], [{ data: { components: [{ component: { styles: { left: 11 } } }] } }]],
  [['Ctrl+z', 'Ctrl+z', 'Ctrl+z'], Array(3).fill({ type: 'card:history_change' })],
  [['Shift+ArrowUp'], [{ data: { components: [{ component: { styles: { top: -10 } } }] } }]],
  [['Backspace'], [{ type: 'component:remove' }]],
  [['Ctrl+z'], [{ type: 'card:history_change', data: { isRedo: false } }]],
  [['Ctrl+y'], [{ data: { isRedo: true } }]],
  [['Ctrl+d'], [{ type: 'component:create_duplicate' }, { type: 'component:select' }]],
  [['z', 'Ctrl+c'], []],
])('%j: each press counts, and a key that is held acts once', async (keys, expected) => {
  await show([a])
  for (const key of keys) press(key)
  press(keys.at(-1)!, document.body, { repeat: true })
  await vi.advanceTimersByTimeAsync(0)
  expect([events, document.activeElement!.id]).toMatchObject([expected, 'capture-element'])
})

test.each([
  ['Backspace', 'input'],
  ['Delete', '[role="dialog"] i'],
  ['Enter', 'button'],
  [' ', 'button'],
  ['Shift', 'button'],
  ['Alt', 'button'],
  ['Control', 'button'],
  ['Shift+Tab', 'button'],
])('%j is left to %s', async (key, selector) => {
  await show([a])
  expect(press(key, find(selector)!)).toBe(true)
  await vi.advanceTimersByTimeAsync(200)
  // Dispatching a key doesn't focus its target, so the body stays active unless something has
  // moved the focus.
  expect([events, document.activeElement]).toEqual([[], document.body])
})

test('while a text is open, what is written beside it goes into it, until Escape', async () => {
  await show([a])
  // An editor of two methods: focus counts how often a key sends the focus to the text, and
  // handleEditorBlur takes the editor out of the store again.
  const text = { focus: vi.fn(), handleEditorBlur: () => EditorStateStore.setFocusInstance(null) }
  EditorStateStore.editText('a')
  EditorStateStore.setFocusInstance(text as unknown as FocusedEditor)
  for (const key of ['3', 'Backspace', 'Delete']) press(key)
  expect([events, text.focus.mock.calls.length]).toEqual([[], 3])
  press('Escape')
  // The same key that went to the text before now removes the component, which shows that Escape
  // has closed the text.
  press('Delete')
  expect(events).toMatchObject([{ type: 'component:remove' }])
})

test('an open dialog keeps the card from the keys, also while nothing in it has the focus', async () => {
  await show([a], <OVAriaModal active>Discard changes?</OVAriaModal>)
  // The key goes to the body, outside the dialog, so its target alone can't tell that a dialog is
  // open.
  press('Delete')
  expect(events).toEqual([])
})

test('a copied group is pasted with its members under new ids, each time a little further on', async () => {
  await show([group])
  await clipboard('copy')
  const [copy, ...members] = await clipboard('paste')
  expect(copy!.blob.components).toEqual(members.map(({ id }) => id))
  // The originals' ids are one letter long, so a longer one is new. Component b lay at 300 and
  // comes out at 315, which is 15 further right.
  expect(members.map(({ id, styles }) => [id.length > 1, styles.left])).toEqual([
    [true, 25],
    [true, 315],
  ])
  // The second paste adds another 15: 25 becomes 40 and 315 becomes 330. The plain text given here
  // neither replaces the copied group nor starts the cascade afresh.
  expect((await clipboard('paste', { 'text/plain': '[{}]' })).map(({ styles }) => styles.left)).toEqual([40, 40, 330])
})

test('a cut removes what it copies, and with nothing selected nothing', async () => {
  await show([])
  expect([await clipboard('cut'), await clipboard('paste'), events]).toEqual([[], [], []])
  await show([a])
  await clipboard('cut')
  expect(events).toMatchObject([{ type: 'component:remove' }])
  expect(await clipboard('paste')).toMatchObject([{ type: 'shape' }])
})

test('what was copied can be pasted on the next stage', async () => {
  await show([a])
  await clipboard('copy')
  // Takes the whole stage off the page; what was copied has to outlive it.
  await draw(null)
  await show([])
  expect(await clipboard('paste')).toMatchObject([{ type: 'shape' }])
})

test('what another tab has copied since is pasted, not what this one had copied', async () => {
  await show([a])
  await clipboard('copy')
  // Data in the component format wins over what ComponentClipboard remembers, so b, a text,
  // arrives and not the shape a.
  expect(await clipboard('paste', { 'text/x-component': JSON.stringify([b]) })).toMatchObject([{ type: 'text' }])
})

// An address that ends in .png or comes from an img becomes a picture, the other one something to
// embed. Plain text is escaped and its second line gets a paragraph, while HTML keeps its bold but
// loses handler, style and script. The bare 123 would also parse as JSON, yet has to arrive as
// text.
test.each<[Record<string, string>, object]>([
  [{ 'text/plain': 'https://example.org/a.png' }, { type: 'image', blob: { url: 'https://example.org/a.png' } }],
  [{ 'text/html': '<img src="https://example.org/b">' }, { type: 'image', blob: { url: 'https://example.org/b' } }],
  [{ 'text/plain': 'https://example.org/page?a=1' }, { type: 'embeddable' }],
  [{ 'text/plain': '123' }, { type: 'text', blob: { content: expect.stringContaining('123') } }],
  [
    { 'text/plain': 'a <b>\nc' },
    { type: 'text', blob: { content: expect.stringMatching(/36px.*a &lt;b&gt;.*<p>.*c/) } },
  ],
  [
    { 'text/plain': 'Hi', 'text/html': '<b onclick="x()">Hi</b><style>*{}</style><script>x()</script>' },
    { blob: { content: expect.stringMatching(/^<p><span [^<]*><strong>Hi<.strong><.span><.p>$/) } },
  ],
  [
    { 'text/plain': 'data:image/png;base64,AAAA' },
    { type: 'image', blob: { url: expect.stringContaining('resourceId=r1') } },
  ],
])('pasting %j', async (data, component) => {
  vi.spyOn(ImageUriUploadService, '_createResourceFromBase64').mockResolvedValue({ id: 'r1' })
  await show([])
  expect(await clipboard('paste', data)).toMatchObject([component])
})

test('a guest’s picture stays inside the card', async () => {
  // Without a user, store hands the data address back before it reaches the upload.
  UserStore.user = null
  await show([])
  const url = 'data:image/png;base64,AAAA'
  expect(await clipboard('paste', { 'text/plain': url })).toMatchObject([{ type: 'image', blob: { url } }])
})

test('a picture that cannot be uploaded says so', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // store catches this rejection, shows the refusal and returns nothing, so no component is added.
  vi.spyOn(ImageUriUploadService, '_createResourceFromBase64').mockRejectedValue(new Error('offline'))
  await show([])
  expect(await clipboard('paste', { 'text/plain': 'data:image/png;base64,AAAA' })).toEqual([])
  expect(find('.ov-notice')!.textContent).toContain("couldn't be pasted")
})
