// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '../../testing/typeText.ts'
import { Multiselect } from './Multiselect.tsx'

// Without this flag React warns that the environment doesn't support `act`.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// Fills the shared `lang` object before the first render, for parts that read their texts from it.
Object.assign(lang, texts)

let root: Root
const onChange = vi.fn()
const onCreate = vi.fn()
beforeEach(() => {
  // The tests read `lastCall`, which would otherwise still hold a call from the case before.
  vi.clearAllMocks()
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
// The container stays in the body but is emptied, so `querySelector('input')` finds the field of
// the current test.
afterEach(() => act(() => root.unmount()))

/**
 * `Grade 1` is also the start of two others. The last two fold to the same key, so typing either
 * finds two entries and takes neither.
 */
const DATA = ['Grade 1', 'Grade 11', 'Grade 12', 'Twin', 'twin']
const enter = (field: HTMLElement) =>
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))
const leave = (field: HTMLElement) => field.blur()

// The columns are title, typed text, action, expected `onChange` value and expected `onCreate`
// text; undefined means no call. `grade 11 ` is trimmed and folded to the key of `Grade 11`, which
// is then added after the chosen `Grade 12`.
test.each<[string, string, (field: HTMLElement) => unknown, unknown[] | undefined, string?]>([
  ['Enter takes an entry that is typed in full', 'Grade 1', enter, ['Grade 12', 'Grade 1']],
  ['so does leaving the field, in any case', 'grade 11 ', leave, ['Grade 12', 'Grade 11']],
  ['one that is chosen already stays', 'Grade 12', enter, undefined],
  ['a text that is no entry is a new one', 'Grade', enter, undefined, 'Grade'],
  ['so is one that could be two', 'Twin', enter, undefined, 'Twin'],
])('%s', async (_, typed, act_, chosen, created) => {
  act(() =>
    root.render(
      <Multiselect aria-label="Grades" data={DATA} value={['Grade 12']} onChange={onChange} onCreate={onCreate} />,
    ),
  )
  const field = document.querySelector('input')!
  await act(async () => field.focus())
  // Typing has its own `act`, so that the state is settled and the next step meets handlers that
  // know the text.
  await act(async () => typeText(field, typed))
  await act(async () => void act_(field))
  expect([onChange.mock.lastCall?.[0], onCreate.mock.lastCall?.[0], field.value]).toEqual([chosen, created, ''])
})

// `de 12` is held by `Grade 12` alone, so Enter takes it, while `Grade` is held by three and stays
// in the field. Leaving the field compares whole texts only, so `de 12` isn't taken there.
test.each<[string, string, (field: HTMLElement) => unknown, unknown[] | undefined, string, boolean?]>([
  ['Enter takes the only entry that holds the text', 'de 12', enter, ['Grade 12'], ''],
  ['none of several', 'Grade', enter, undefined, 'Grade'],
  ['leaving the field drops the text', 'de 12', leave, undefined, ''],
  ['but not one that has to be dealt with', 'de 12', leave, undefined, 'de 12', true],
])('where nothing can be created, %s', async (_, typed, act_, chosen, left, keepsText = false) => {
  act(() =>
    root.render(<Multiselect aria-label="Grades" keepsText={keepsText} data={DATA} value={[]} onChange={onChange} />),
  )
  const field = document.querySelector('input')!
  await act(async () => field.focus())
  await act(async () => typeText(field, typed))
  await act(async () => void act_(field))
  expect([onChange.mock.lastCall?.[0], field.value]).toEqual([chosen, left])
})

test('the list finds a name without its accents, and with either i of Turkish', async () => {
  act(() => root.render(<Multiselect aria-label="Students" data={['Işıl Irmak', 'Jürgen Groß']} value={[]} />))
  const field = document.querySelector('input')!
  await act(async () => field.focus())
  const listed = async (typed: string) => {
    await act(async () => typeText(field, typed))
    return Array.from(document.querySelectorAll('[role="option"]'), ({ textContent }) => textContent)
  }
  expect(await listed('ISIL')).toEqual(['Işıl Irmak'])
  expect(await listed('gross')).toEqual(['Jürgen Groß'])
})
