// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { flushWholePage } from '#lesson/stage/card/pendingChanges.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { press, render } from '../testing/render.ts'
import LessonPropertiesPanel from './LessonPropertiesPanel.tsx'

const lesson = { id: 'fractions', name: 'Fractions', cards: [] }
/**
 * dispatchEvent returns false when a listener has cancelled the event, so true here means that the
 * page would ask.
 */
const asksBeforeLeaving = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

test('the page isn’t left unasked while what was written in the properties is neither saved nor given up', async () => {
  const onSave = vi.fn()
  await render(<LessonPropertiesPanel lesson={lesson} isLocalApp={false} onSave={onSave} onCancel={vi.fn()} />)
  // Both ways out run on the same mounted panel, so the check at the start of the second round
  // also proves that saving left nothing unsaved.
  for (const way of ['Save', 'Cancel']) {
    expect(asksBeforeLeaving()).toBe(false)
    await act(async () => typeText(document.querySelector('textarea')!, 'Halves'))
    expect(asksBeforeLeaving()).toBe(true)
    // The lesson has no description, and an emptied field has to count as equal to that, not as a
    // change.
    await act(async () => typeText(document.querySelector('textarea')!, ''))
    expect(asksBeforeLeaving()).toBe(false)
    await act(async () => typeText(document.querySelector('textarea')!, 'Halves'))
    await press(way)
  }
  // One call for two rounds: Cancel saves nothing. The second argument is the description from
  // which the change was made, empty as the lesson has none.
  expect([asksBeforeLeaving(), onSave.mock.calls]).toEqual([false, [[{ description: 'Halves' }, { description: '' }]]])
})

test('what is written in the properties outlasts a page that a tablet throws away, until it is saved', async () => {
  const onSave = vi.fn()
  // Each is another page of the tab: none comes to its end.
  const open = () =>
    render(<LessonPropertiesPanel lesson={lesson} isLocalApp={false} onSave={onSave} onCancel={vi.fn()} />)
  // Earlier renders stay in the document, so index 0, 1 and 2 are the description fields of the
  // first, second and third page.
  const findFields = () => [...document.querySelectorAll<HTMLTextAreaElement>('textarea.form-control')]
  await open()
  await act(async () => typeText(findFields()[0]!, 'Halves'))
  await open()
  // The second panel gets the same lesson without a description, so this text can only come from
  // the kept draft.
  expect(findFields()[1]!.value).toBe('Halves')
  await press('Save')
  await open()
  // Saving has dropped the draft, so the third page shows the lesson's own empty description
  // again.
  expect([findFields()[2]!.value, onSave.mock.calls]).toEqual(['', [[{ description: 'Halves' }, { description: '' }]]])
})

test('a lesson file that is saved or left gets what was written in its properties, unless that was given up', async () => {
  const onSave = vi.fn()
  await render(<LessonPropertiesPanel lesson={lesson} isLocalApp onSave={onSave} onCancel={vi.fn()} />)
  const write = () => act(async () => typeText(document.querySelector('textarea')!, 'Halves'))
  await write()
  await press('Cancel')
  await act(async () => flushWholePage())
  // Cancel empties the changes, and a panel without changes has no form registered that the flush
  // could save.
  expect(onSave).not.toHaveBeenCalled()
  await write()
  await act(async () => flushWholePage())
  // The second flush must find nothing: the first save has emptied the changes, and a repeat would
  // show as a second call below.
  await act(async () => flushWholePage())
  expect(onSave.mock.calls).toEqual([[{ description: 'Halves' }, { description: '' }]])
})
