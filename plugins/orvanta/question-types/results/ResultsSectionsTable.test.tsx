// @vitest-environment jsdom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import type { AssessmentResultSnapshot } from '#tenant-server/contract/assessmentEngine.ts'
import { ResultsSectionsTable } from './ResultsSectionsTable.tsx'
import { ResultsStore } from './ResultsStore.ts'

test('the answers of hundreds of guests are drawn while they are on the screen, and for printing', async () => {
  let note: (entries: { target: Element; isIntersecting: boolean }[]) => void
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
  await render(<ResultsSectionsTable store={store} entity={entity} />)
  const rows = document.querySelectorAll('tbody tr')
  const drawn = () => Array.from(rows).filter((row) => row.querySelector('td button')).length
  expect([rows.length, drawn()]).toEqual([600, 100])
  act(() => note([{ target: rows[400]!, isIntersecting: true }]))
  expect(drawn()).toBe(101)
  act(() => note([{ target: rows[400]!, isIntersecting: false }]))
  expect(drawn()).toBe(100)
  act(() => void window.dispatchEvent(new Event('beforeprint')))
  expect(drawn()).toBe(600)
})
