// @vitest-environment jsdom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import type { AssessmentResultSnapshot } from '#tenant-server/contract/assessmentEngine.ts'
import { ResultsDetails } from './detailsPanels.tsx'
import { ResultsSectionsTable } from './ResultsSectionsTable.tsx'
import { ResultsStore } from './ResultsStore.ts'

/** One observer serves the whole page. */
let note: (entries: { target: Element; isIntersecting: boolean }[]) => void

/** Of 600 guests with an answer each. */
function openFlood() {
  class Observer {
    constructor(callback: typeof note) {
      note = callback
    }
    observe() {}
    unobserve() {}
  }
  vi.stubGlobal('IntersectionObserver', Observer)
  const response = { questionId: 'a', responseStatus: 'ANSWERED', responseTime: '00:01', score: '', retries: [] }
  const studentResults = Array.from({ length: 600 }, (_, place) => ({ id: `guest ${place}`, responses: [response] }))
  const entity = { sections: [], activities: [{ id: 'a' }], studentResults } as never as AssessmentResultSnapshot
  const store = new ResultsStore('token', false)
  Object.assign(store, { entity, order: studentResults.map(({ id }) => id) })
  const show = (target: Element, isIntersecting: boolean) => act(() => note([{ target, isIntersecting }]))
  return { store, entity, show }
}

test('the answers of hundreds of guests are drawn while they are on the screen, and for printing', async () => {
  const { store, entity, show } = openFlood()
  await render(<ResultsSectionsTable store={store} entity={entity} />)
  const rows = document.querySelectorAll('tbody tr')
  const drawn = () => Array.from(rows).filter((row) => row.querySelector('td button')).length
  expect([rows.length, drawn()]).toEqual([600, 100])
  show(rows[400]!, true)
  expect(drawn()).toBe(101)
  show(rows[400]!, false)
  expect(drawn()).toBe(100)
  act(() => void window.dispatchEvent(new Event('beforeprint')))
  expect(drawn()).toBe(600)
})

test('beside them, the first hundred answers to a question are drawn at once', async () => {
  const { store, show } = openFlood()
  store.set({ selected: { questionId: 'a' } })
  await render(<ResultsDetails store={store} />)
  const drawn = () => document.querySelectorAll('.ov-results__attempt').length
  expect(drawn()).toBe(100)
  show(document.querySelector('section:last-child > div')!, true)
  expect(drawn()).toBe(101)
})
