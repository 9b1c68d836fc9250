// @vitest-environment happy-dom
import { act, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { ReferenceDataService } from '#foundation/services/ReferenceDataService.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import { TaxonomyService } from '#foundation/services/TaxonomyService.ts'
import { root as texts } from '#strings/root.ts'
import { Form } from '../../elements/form/Form.tsx'
import { typeText } from '../../testing/typeText.ts'
import { PropertiesModal } from './PropertiesModal.tsx'
import { BloomsDropDown, StandardsSubsetDropdown, SubjectsCombobox } from './propertyPickers.ts'

// These pickers read their words when they draw, so filling `lang` after the imports is early
// enough.
Object.assign(lang, texts)

let show: (element: ReactNode) => Promise<void>
// The awaited `act` lets effects and the mocked answers settle before a test looks at the page.
// Vitest runs the returned function after each test; without that unmounting, `field` would find
// the button of an earlier test, as it takes the first in the document.
beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  show = (element) => act(async () => root.render(element))
  return () => act(async () => root.unmount())
})
const field = () => document.querySelector<HTMLButtonElement>('button.ov-choice__field')!

test('subsets are asked for when a set is shown or changes, and not at every draw', async () => {
  const ask = vi.spyOn(StandardsService, 'getStandards').mockResolvedValue([{ id: 'm', title: 'Maths' }])
  await show(<StandardsSubsetDropdown />)
  expect([field().textContent, field().disabled]).toEqual(['Please select a Standards Set first...', true])
  expect(document.querySelector('.p-icon-spinner')).toBeNull()
  // The key differs from the first draw's, so the picker is mounted afresh once and then kept for
  // all three draws. The changing class makes sure that the second draw with `a` really has new
  // props, and still only two questions may be asked.
  for (const [index, set] of ['a', 'a', 'b'].entries()) {
    await show(<StandardsSubsetDropdown key="with a set" jurisdictionID={set} wrapperCls={`draw-${index}`} />)
  }
  expect(ask.mock.calls).toEqual([['a'], ['b']])
  expect([field().textContent, field().disabled]).toEqual(['Please Select...', false])
})

// With `apply` the category is found by its id. `gone` matches nothing and falls back to the blank
// entry. In the last case a `value` is present, so `selectedItem` isn't looked at and the blank
// entry shows again.
test.each([
  [{ selectedItem: 'apply' }, 'Apply'],
  [{ selectedItem: 'gone' }, 'None'],
  [{ selectedItem: 'apply', value: 'apply' }, 'None'],
])('a category list with %j shows %s', async (props, shown) => {
  vi.spyOn(TaxonomyService, 'findCategories').mockResolvedValue([{ id: 'apply', name: 'Apply' }])
  await show(<BloomsDropDown {...props} />)
  expect(field().textContent).toBe(shown)
})

test('a choice reaches the owner, and the form under its other key', async () => {
  vi.spyOn(ReferenceDataService, 'getAllSubjects').mockResolvedValue([{ id: 'g', title: 'Geography' }])
  // The service gives only a title; the picker's list adds the same text as `name`, and both the
  // owner and the form receive that extended object.
  const geography = { id: 'g', title: 'Geography', name: 'Geography' }
  const [onLoad, onChange, form] = [vi.fn(), vi.fn(), {}]
  await show(
    <Form form={form}>
      <SubjectsCombobox label="Subject" altKey="subject" onLoad={onLoad} onChange={onChange} />
    </Form>,
  )
  // Since this picker suggests, three letters are enough to choose the entry. The nested brackets
  // below are the calls, the arguments of the one call, and the list.
  await act(async () => typeText(document.querySelector('input')!, 'geo'))
  expect(onLoad.mock.calls).toEqual([[[geography]]])
  expect([onChange.mock.calls[0]?.[0], form]).toEqual([geography, { subject: geography }])
})

test('the window has no footer but its owner’s', async () => {
  await show(<PropertiesModal active headerText="Properties" modalProps={{ titleText: 'Of the lesson' }} />)
  // The dialog takes its accessible name from `titleText`, while its whole text is the header, so
  // any footer button with words would fail this.
  expect(document.querySelector('[role=dialog][aria-label="Of the lesson"]')?.textContent).toBe('Properties')
})
