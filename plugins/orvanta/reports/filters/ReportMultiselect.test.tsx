// @vitest-environment happy-dom
import { act, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import type { Entry } from '../model/ReportFilters.ts'
import { ReportFilterService } from '../services/ReportFilterService.ts'
import { ReportMultiselect } from './ReportMultiselect.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
Object.assign(lang, texts)

function Filter() {
  const [chosen, setChosen] = useState<Entry[]>([])
  // Teachers are listed in full at a press, which schools would not be.
  return <ReportMultiselect dimension="TEACHER" value={chosen} onSelectionDidChange={setChosen} />
}

test('teachers are listed at a press and once a typed text is gone, and the list ends with a choice', async () => {
  const all = [
    { id: 'm', fullName: 'Maya Lindqvist' },
    { id: 'r', fullName: 'Ravi Moreau' },
  ] as unknown as Entry[]
  // Holds back the first answer until `letCome` is called, so that the waiting state can be looked
  // at.
  const { promise, resolve: letCome } = withResolvers<Entry[]>()
  // The first call gets the held promise and later calls the implementation, in which any text
  // finds Maya alone and an empty one finds both.
  vi.spyOn(ReportFilterService, 'findTeachersMulti')
    .mockImplementation(async (text) => (text ? all.slice(0, 1) : all))
    .mockReturnValueOnce(promise)
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  await act(async () => page.render(<Filter />))
  const field = document.querySelector('input')!
  const options = () => [...document.querySelectorAll<HTMLElement>('[role=option]')]
  const listed = () => options().map(({ textContent }) => textContent)
  await act(async () => field.focus())
  await act(async () => field.click())
  // The list is open but the answer is pending: it has no options and shows no message about being
  // empty either.
  expect(document.querySelector('[role=listbox]')!.textContent).toBe('')
  await act(async () => letCome(all))
  expect(listed()).toEqual(['Maya Lindqvist', 'Ravi Moreau'])
  await act(async () => typeText(field, 'lind'))
  expect(listed()).toEqual(['Maya Lindqvist'])
  await act(async () => typeText(field, ''))
  // The list was opened by a press, so erasing the text searches for everything again instead of
  // closing it.
  expect(listed()).toEqual(['Maya Lindqvist', 'Ravi Moreau'])
  await act(async () => typeText(field, 'lind'))
  await act(async () => options()[0]!.click())
  // The list is gone only if the text is empty and the full listing is over; either one would hold
  // it open.
  expect(document.querySelector('[role=listbox]')).toBeNull()
  expect(document.body.textContent).toContain('Maya Lindqvist')
  // A text that opens the list itself.
  await act(async () => typeText(field, 'lind'))
  // After the choice nothing is listed in full any more, so here the text alone opens the list.
  expect(listed()).toEqual(['Maya Lindqvist'])
  await act(async () => page.unmount())
})
