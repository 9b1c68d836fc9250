// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { mayLeavePage } from '#foundation/routing/guardLeaving.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '../../testing/typeText.ts'
import { EditableTitle, type EditableTitleProps } from './EditableTitle.tsx'

// React expects this flag wherever `act` is used, and warns without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// The component reads its default placeholder and labels from `lang` while rendering, so the texts
// have to be there before the first test.
Object.assign(lang, texts)

// Each row holds the old title, what is typed, the closing key, extra props and the titles the
// owner is told. In the last row the emptied title turns back into "Untitled", which is what it
// was, so nothing is told.
test.each<[string, string, string, EditableTitleProps, string[]]>([
  ['Angles', 'Triangles', 'Enter', {}, ['Triangles']],
  ['Angles', 'Triangles', 'Escape', {}, []],
  ['Angles', 'Angles', 'Enter', {}, []],
  ['Angles', '', 'Enter', {}, ['']],
  ['Angles', ' ', 'Enter', { usePlaceholderWhenEmpty: true }, ['Untitled']],
  ['Untitled', '', 'Enter', { usePlaceholderWhenEmpty: true }, []],
])('%s, typed "%s" and %s with %o', async (title, typed, key, options, told) => {
  const handleChange = vi.fn()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  await act(async () =>
    root.render(
      <EditableTitle
        canEditTitle
        title={title}
        placeholderTxt="Untitled"
        onTitleDidChange={handleChange}
        {...options}
      />,
    ),
  )
  const input = document.querySelector('input')!
  await act(async () => input.focus())
  await act(async () => typeText(input, typed))
  // The component acts on `keyup`: it blurs the field, and the blur either commits or, after
  // Escape, restores the old title.
  await act(async () => input.dispatchEvent(new KeyboardEvent('keyup', { key, bubbles: true })))

  // Flattening the argument lists leaves just the titles, so a surplus call would fail the test as
  // well.
  expect(handleChange.mock.calls.flat()).toEqual(told)
  if (key === 'Escape') expect(input.value).toBe(title)
  // Takes the field out of the shared document; otherwise `querySelector` in the next test would
  // find this one first.
  await act(async () => root.unmount())
})

test('the first press selects the old name, the next one places the caret, and Enter leads on', async () => {
  const handleEnter = vi.fn()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  await act(async () => root.render(<EditableTitle canEditTitle title="Untitled" onEnter={handleEnter} />))
  const input = document.querySelector('input')!
  const press = () =>
    act(async () => input.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true })))
  // `dispatchEvent` returns false when a handler has called `preventDefault`. The first press does
  // so and focuses the field itself, so the browser can't drop the selection by placing the caret.
  expect(await press()).toBe(false)
  expect([input.selectionStart, input.selectionEnd]).toEqual([0, 'Untitled'.length])
  expect(await press()).toBe(true)
  // Nothing was typed here, yet `onEnter` is still due: it depends on the key and not on a change.
  await act(async () => input.dispatchEvent(new KeyboardEvent('keyup', { key: 'Enter', bubbles: true })))
  expect(handleEnter).toHaveBeenCalledOnce()
  await act(async () => root.unmount())
})

test.each<[string, (input: HTMLElement) => unknown]>([
  ['the field', (input) => input.blur()],
  ['the page', mayLeavePage],
])('a title that is being typed outlasts a new one from elsewhere, and counts when %s is left', async (_, leave) => {
  const handleChange = vi.fn()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const show = (title: string) =>
    act(async () => root.render(<EditableTitle canEditTitle title={title} onTitleDidChange={handleChange} />))
  await show('Angles')
  const input = document.querySelector('input')!
  await act(async () => input.focus())
  // The field has the focus but still holds "Angles", the title it was given, so the new title may
  // replace it.
  await show('Lines')
  expect(input.value).toBe('Lines')
  await act(async () => typeText(input, 'Triangles'))
  // Now the field differs from the last given title, "Lines", so "Circles" must not overwrite it.
  await show('Circles')
  expect(input.value).toBe('Triangles')
  await act(async () => leave(input))
  expect(handleChange).toHaveBeenCalledExactlyOnceWith('Triangles')
  await act(async () => root.unmount())
})
