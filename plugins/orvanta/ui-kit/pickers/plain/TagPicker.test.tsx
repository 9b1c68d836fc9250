// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { addTag, TagPicker } from './TagPicker.tsx'

Object.assign(lang, texts)

// In turn: separators alone add nothing, a tag already there isn't added twice, spaces around a
// comma collapse into it, and a tab inside a word is no separator.
test.each([
  [' , ,', ['maths']],
  ['  maths ', ['maths']],
  [' long , division ', ['maths', 'long,division']],
  ['a\tb', ['maths', 'a\tb']],
])('typing %j', (typed, tags) => {
  expect(addTag(['maths'], typed)).toEqual(tags)
})

test('it keeps its own tags until the owner gives another value', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const page = document.body.appendChild(document.createElement('div'))
  const root = createRoot(page)
  const onChange = vi.fn()
  const show = (value: string) =>
    act(async () => root.render(<TagPicker aria-label="Tags" value={value} onChange={onChange} />))
  const chips = () => [...page.querySelectorAll('.ov-chip')].map((chip) => chip.textContent)

  // Two commas in a row leave an empty tag between them, which is kept.
  await show('a,,b')
  expect(chips()).toEqual(['a', '', 'b'])
  await act(async () => page.querySelector<HTMLElement>('.ov-chip')!.click())
  // The same value again must not bring back the chip that was just removed; only a different one
  // replaces the picker's list.
  await show('a,,b')
  expect([chips(), onChange.mock.calls]).toEqual([['', 'b'], [[['', 'b']]]])
  await show('')
  expect(chips()).toEqual([])
})
