// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import type { AssessmentResultSnapshot } from '#tenant-server/contract/assessmentEngine.ts'
import { steerView } from '#ui-kit/testing/steerView.ts'
import { ResultsDetails } from './detailsPanels.tsx'
import { ResultsSectionsTable } from './ResultsSectionsTable.tsx'
import { ResultsStore } from './ResultsStore.ts'

/** One observer serves the whole page. */
const note = steerView()

/** Of guests with ten answers each. Only the last has one that waits for a score. */
function openFlood(guests = 310, questions = 10) {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      unobserve() {}
    },
  )
  const activities = Array.from({ length: questions }, (_, place) => ({ id: String(place), scoringEnabled: true }))
  const given = { responseStatus: 'ANSWERED', responseTime: '00:01', score: '', retries: [] }
  const studentResults = Array.from({ length: guests }, (_, place) => ({
    id: `guest ${place}`,
    responses: activities.map(({ id }) => ({
      ...given,
      questionId: id,
      ...(id === '9' && { answer: 'Rome' }),
      studentAssessmentToken: `token ${place}`,
      scoreStatus: place === 309 && id === '9' ? 'SCORABLE' : 'NOT_SCORED',
    })),
  }))
  const entity = { sections: [], activities, studentResults } as never as AssessmentResultSnapshot
  const store = new ResultsStore('token', false)
  Object.assign(store, { entity, order: studentResults.map(({ id }) => id) })
  const show = (target: Element, isIntersecting: boolean) => act(() => note([{ target, isIntersecting }]))
  return { store, entity, show }
}

test('the answers of hundreds of guests are drawn while they are on the screen, and for printing', async () => {
  const { store, entity, show } = openFlood()
  const scrollTo = vi.fn()
  vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(function (this: Element) {
    scrollTo(this.closest('tr'))
  })
  await render(<ResultsSectionsTable store={store} entity={entity} />)
  const rows = document.querySelectorAll('tbody tr')
  const drawn = () => Array.from(rows).filter((row) => row.querySelector('td button')).length
  expect([rows.length, drawn()]).toEqual([310, 300])
  show(rows[305]!, true)
  expect(drawn()).toBe(301)
  show(rows[305]!, false)
  expect(drawn()).toBe(300)
  // The keyboard goes on from a cell that was scrolled away.
  show(rows[305]!, true)
  act(() => rows[305]!.querySelector<HTMLElement>('td button')!.focus())
  show(rows[305]!, false)
  expect(rows[305]!.contains(document.activeElement)).toBe(true)
  // What is left to score may lie far down.
  act(() => store.toggle('scoringOnly'))
  expect(scrollTo).toHaveBeenCalledExactlyOnceWith(rows[309])
  act(() => void window.dispatchEvent(new Event('beforeprint')))
  expect(drawn()).toBe(310)
})

test('of hundreds of questions, a student’s answers are drawn as they come into view, or where one is selected', async () => {
  const { store, entity, show } = openFlood(2, 510)
  await render(<ResultsSectionsTable store={store} entity={entity} />)
  const rows = [...document.querySelectorAll('tbody tr')]
  const drawn = () => rows.map((row) => row.querySelectorAll('td button').length)
  expect(drawn()).toEqual([500, 500])
  show(rows[0]!.lastElementChild!, true)
  expect(drawn()).toEqual([510, 500])
  await act(() => store.select({ studentId: 'guest 1', questionId: '505' }))
  await act(() => store.select())
  expect(drawn()).toEqual([510, 510])
})

test('beside them, Tab goes through the points of all answers to a question, the last of which aren’t drawn yet', async () => {
  const { store, show } = openFlood()
  store.set({ selected: { questionId: '9' } })
  await render(<ResultsDetails store={store} />)
  const counts = () => [document.querySelectorAll('input').length, document.body.textContent!.match(/Rome/g)!.length]
  expect(counts()).toEqual([310, 200])
  show(document.querySelector('section:last-child .ov-results__attempt > div')!, true)
  expect(counts()).toEqual([310, 201])
})
