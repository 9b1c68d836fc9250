// @vitest-environment happy-dom
import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { render } from '#builder/testing/render.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AssessmentResultsViewer } from './AssessmentResultsViewer.tsx'
import { ResultsStore } from './ResultsStore.ts'

test('live results come also where reading them takes longer than the time between two reads', async () => {
  // The clock is put back in `onTestFinished`, which also runs when the expectation fails, so
  // later tests don't inherit the false time.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(AssessmentEngineService, 'getAssessmentResultSnapshot').mockImplementation(async () => {
    // Each read takes 20 seconds of the false clock, so 60 seconds are enough for a first one to
    // end.
    await new Promise((resolve) => setTimeout(resolve, 20_000))
    return { activities: [], studentResults: [] } as never
  })
  await render(<AssessmentResultsViewer store={new ResultsStore('token', true)} />)
  await act(() => vi.advanceTimersByTimeAsync(60_000))
  // This text needs a loaded entity without students, so it proves that a read has arrived.
  expect(document.body.textContent).toContain(lang.assessment.resultsViewer.nobody)
})
