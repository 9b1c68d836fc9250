// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import type { AssessmentResultSnapshot } from '#tenant-server/contract/assessmentEngine.ts'
import { ResultsSectionsTable } from './ResultsSectionsTable.tsx'
import { ResultsStore } from './ResultsStore.ts'

test('what is left to score is scrolled to, as it may lie far down', async () => {
  const scrollTo = vi.spyOn(Element.prototype, 'scrollIntoView').mockReturnValue()
  const given = { questionId: 'q', responseStatus: 'ANSWERED', responseTime: '00:01', score: '', retries: [] }
  const studentResults = ['SCORED', 'SCORABLE', 'SCORABLE'].map((scoreStatus, place) => ({
    id: `student ${place}`,
    responses: [{ ...given, scoreStatus }],
  }))
  const activities = [{ id: 'q', scoringEnabled: true }]
  const entity = { sections: [], activities, studentResults } as never as AssessmentResultSnapshot
  const store = new ResultsStore('token', false)
  // `order` is private and otherwise filled by `load`. The store lists only students whose ids are
  // in it, so without it the table would have no rows.
  Object.assign(store, { entity, order: studentResults.map(({ id }) => id) })
  await render(<ResultsSectionsTable store={store} entity={entity} />)
  act(() => store.toggle('scoringOnly'))
  const rows = [...document.querySelectorAll('tbody tr')]
  // Each scrolled cell is turned into the place of its row. Rows 1 and 2 both wait for a score, so
  // [1] proves that only the first is scrolled to, and that the first render scrolled nothing.
  expect(scrollTo.mock.contexts.map((cell) => rows.indexOf((cell as Element).closest('tr')!))).toEqual([1])
})
