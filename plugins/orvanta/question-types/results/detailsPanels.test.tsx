// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import type { AssessmentResultSnapshot } from '#tenant-server/contract/assessmentEngine.ts'
import { ResultsDetails } from './detailsPanels.tsx'
import { ResultsStore } from './ResultsStore.ts'

// Both cases ask for scoring only. With one SCORABLE answer the filter leaves its student; with
// none the filtered list is empty, and the panel falls back to all students instead of showing
// nothing.
test.each([
  ['those that wait for one', ['SCORED', 'SCORABLE'], ['Student 2']],
  ['all of a question of which none waits', ['SCORED', 'SCORED'], ['Student 1', 'Student 2']],
])('while the answers without a score are asked for, a question shows %s', async (_, statuses, shown) => {
  const given = { questionId: 'q', responseStatus: 'ANSWERED', responseTime: '00:01', score: '', retries: [] }
  // Student and response share their place: the panel finds a response by the index of its
  // question, here 0.
  const studentResults = statuses.map((scoreStatus, place) => ({
    id: `student ${place}`,
    responses: [{ ...given, scoreStatus }],
  }))
  const entity = { sections: [], activities: [{ ...SAMPLES.short, id: 'q' }], studentResults }
  const store = new ResultsStore('token', false)
  const order = studentResults.map(({ id }) => id)
  // The fields are set directly in place of loading, and before the selection, which the panel
  // looks up in `entity`.
  Object.assign(store, { entity: entity as never as AssessmentResultSnapshot, order, arrivals: order })
  store.set({ scoringOnly: true, selected: { questionId: 'q' } })
  await render(<ResultsDetails store={store} />)
  expect(Array.from(document.querySelectorAll('section h3'), ({ textContent }) => textContent)).toEqual(shown)
})
