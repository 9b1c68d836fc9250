// @vitest-environment happy-dom
import { act, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import type { Entry } from '../model/ReportFilters.ts'
import { ReportFilterService } from '../services/ReportFilterService.ts'
import type { Typed } from './FiltersStore.ts'
import { ReportCombobox } from './ReportCombobox.tsx'

// React warns about updates inside `act` unless this flag is set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// The components read their texts from `lang` while they render, so it is filled first.
Object.assign(lang, texts)

const COURSES: Entry[] = [
  { id: 'm', name: 'Mathematics 5' },
  { id: 's', name: 'Science 5' },
]

function Filter() {
  // Starts with an entry rather than a text, as a saved filter would.
  const [course, setCourse] = useState<Typed>(COURSES[0])
  return <ReportCombobox kind="course" value={course} onChange={setCourse} />
}

test('beside a course that was chosen, now or before, all are listed', async () => {
  // An empty text is part of every name and so finds both courses. Only the names are put in lower
  // case, so the test has to type in lower case.
  vi.spyOn(ReportFilterService, 'findCourses').mockImplementation(async (text) =>
    COURSES.filter(({ name }) => name!.toLowerCase().includes(text)),
  )
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  await act(async () => page.render(<Filter />))
  const field = document.querySelector('input')!
  const options = () => [...document.querySelectorAll<HTMLElement>('[role=option]')]
  const listed = () => options().map(({ textContent }) => textContent)
  await act(async () => field.focus())
  await act(async () => field.click())
  expect(listed()).toEqual(['Mathematics 5', 'Science 5'])
  await act(async () => typeText(field, 'sci'))
  expect(listed()).toEqual(['Science 5'])
  await act(async () => options()[0]!.click())
  // The choice closes the list, hence no options, and the field shows the entry's name.
  expect([field.value, listed()]).toEqual(['Science 5', []])
  await act(async () => field.click())
  // The chosen name isn't used as a search text: opening the list again shows Mathematics 5 as
  // well.
  expect(listed()).toEqual(['Mathematics 5', 'Science 5'])
  await act(async () => page.unmount())
})
