// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { ResultsStore } from './ResultsStore.ts'

test('whoever hasn’t started stands below those who struggle least and most', async () => {
  const studentResults = [
    { id: 'absent', struggleFactor: 0, hasStarted: false },
    { id: 'struggling', struggleFactor: 0.8, hasStarted: true },
    { id: 'sure', struggleFactor: 0, hasStarted: true },
  ]
  vi.spyOn(AssessmentEngineService, 'getAssessmentResultSnapshot').mockResolvedValue({ studentResults } as never)
  const store = new ResultsStore('token', false)
  const ids = () => store.students.map(({ id }) => id)
  await store.load()
  expect(ids()).toEqual(['sure', 'struggling', 'absent'])
  store.sortBy('struggleFactor')
  expect(ids()).toEqual(['struggling', 'sure', 'absent'])
  store.sortBy('name')
  store.sortBy('name')
  expect(ids()).toEqual(['absent', 'struggling', 'sure'])
})
