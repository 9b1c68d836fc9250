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
  return <ReportMultiselect dimension="TEACHER" value={chosen} onSelectionDidChange={setChosen} />
}

test('teachers are listed at a press, and the list ends with a choice, whether something was typed or not', async () => {
  const maya = { id: 'm', fullName: 'Maya Lindqvist' } as unknown as Entry
  const { promise, resolve: letCome } = withResolvers<Entry[]>()
  vi.spyOn(ReportFilterService, 'findTeachersMulti').mockResolvedValue([maya]).mockReturnValueOnce(promise)
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  await act(async () => page.render(<Filter />))
  const field = document.querySelector('input')!
  const options = () => [...document.querySelectorAll<HTMLElement>('[role=option]')]
  await act(async () => field.focus())
  await act(async () => field.click())
  expect(document.querySelector('[role=listbox]')!.textContent).toBe('')
  await act(async () => letCome([maya]))
  expect(options().map(({ textContent }) => textContent)).toEqual(['Maya Lindqvist'])
  await act(async () => typeText(field, 'lind'))
  await act(async () => options()[0]!.click())
  expect(document.querySelector('[role=listbox]')).toBeNull()
  expect(document.body.textContent).toContain('Maya Lindqvist')
  await act(async () => page.unmount())
})
