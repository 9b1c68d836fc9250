// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '../../testing/typeText.ts'
import { createOlderPicker, pickerOf } from './createOlderPicker.tsx'

Object.assign(lang, texts)

test('a list is read until it has arrived once, and then serves all pickers of its kind', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const subjects = [{ id: 's1', title: 'Art' }]
  // Fails once and then delivers, so the number of calls tells which pickers read the list.
  const source = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(subjects)
  const Subject = createOlderPicker('subject', { list: { source, isShared: true }, textField: 'title' })
  const page = document.body.appendChild(document.createElement('div'))
  const root = createRoot(page)
  // A new key makes a new picker each time. The first load fails and is not kept, the second
  // arrives, and the third picker uses that list: two calls in all.
  for (const key of ['offline', 'online', 'kept']) {
    await act(async () => root.render(<Subject key={key} aria-label="Subject" value="s1" />))
  }
  expect(source).toHaveBeenCalledTimes(2)
  const picker = pickerOf(page.querySelector('[data-role=subject]'))
  // Nothing was chosen by hand here, so the record behind 's1' can only come from the list that
  // was kept.
  expect([picker?.value(), picker?.dataItems()]).toEqual(['s1', subjects])
  expect(page.querySelector('input')?.value).toBe('Art')

  const onChange = vi.fn()
  await act(async () => root.render(<Subject key="typed" aria-label="Subject" onChange={onChange} />))
  const field = page.querySelector('input')!
  await act(async () => field.focus())
  // Typing 'ar' and Enter takes Art, and the handler gets its id instead of the record or the
  // text.
  await act(async () => typeText(field, 'ar'))
  await act(async () => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })))
  expect(onChange).toHaveBeenLastCalledWith('s1')
  vi.unstubAllGlobals()
})

test('a picker that is left by a click takes what the typed text names, and keeps what it had while that may mean several', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const subjects = ['Art History', 'Art', 'The Arts', 'Music'].map((title) => ({ id: title, title }))
  const source = async () => subjects
  const Subject = createOlderPicker('subject', { list: { source, isShared: true }, textField: 'title' })
  const page = document.body.appendChild(document.createElement('div'))
  const root = createRoot(page)
  // Starts a new picker on Art, types over it, leaves the field and returns the id that is then
  // chosen.
  const leaveAfter = async (typed: string) => {
    // No value is passed, so the picker keeps its own, which the handle can set.
    await act(async () => root.render(<Subject key={typed} aria-label="Subject" />))
    // Looked up at each use, because every drawing registers a new handle. One held from before
    // the blur would still return the earlier value.
    const picker = () => pickerOf(page.querySelector('[data-role=subject]'))!
    await act(async () => void picker().value('Art'))
    const field = page.querySelector('input')!
    await act(async () => field.focus())
    await act(async () => typeText(field, typed))
    await act(async () => field.blur())
    return picker().value()
  }
  // 'mus' and 'the' each fit one title. 'art' is exactly Art, although Art History begins with it
  // too. 'ar' fits several, so the earlier Art stays. 'xyz' names nothing and an emptied field
  // means no choice, so both end as an empty string.
  const typed = ['mus', 'art', 'the', 'ar', 'xyz', '']
  const taken: unknown[] = []
  for (const text of typed) taken.push(await leaveAfter(text))
  expect(taken).toEqual(['Music', 'Art', 'The Arts', 'Art', '', ''])
  vi.unstubAllGlobals()
})
