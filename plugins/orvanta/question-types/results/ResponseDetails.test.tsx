// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { render } from '#builder/testing/render.ts'
import { PRINT_FRAME } from '#foundation/constants/PRINT_FRAME.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import type { QuestionResult, ResultQuestion } from '#tenant-server/contract/assessmentEngine.ts'
import { ResponseDetails } from './ResponseDetails.tsx'
import { ResultsStore } from './ResultsStore.ts'

/**
 * `more` is spread last and wins over the common fields. `as never` lets the tests leave out
 * fields that they don't need.
 */
function toResponse(more: object): QuestionResult {
  const common = { questionId: 'short', responseStatus: 'ANSWERED', responseTime: '00:01', score: '', retries: [] }
  return { ...common, ...more } as never
}

function show(response: QuestionResult) {
  // Set before the element is made, so the name is already there at the first drawing.
  vi.stubGlobal('name', PRINT_FRAME)
  const question = SAMPLES.short as never as ResultQuestion
  // Each call makes a new store, but with the same token. Drawn again in the same place, the
  // component keeps its state, which the second test needs.
  return <ResponseDetails store={new ResultsStore('token', true)} question={question} response={response} />
}

test('an answer of which only the beginning has come doesn’t look whole', async () => {
  // Held open by hand, so the time before the whole answer arrives can be looked at.
  const { promise, resolve } = withResolvers<QuestionResult[]>()
  vi.spyOn(AssessmentEngineService, 'getStudentResponses').mockReturnValue(promise)
  await render(show(toResponse({ answer: 'A long', isCut: true })))
  expect(document.body.textContent).toContain('A long…')
  // The whole answer has no `isCut`, so the dots go as soon as it replaces the beginning.
  await act(async () => resolve([toResponse({ answer: 'A long answer' })]))
  expect(document.body.textContent).not.toContain('…')
})

test('a short answer takes the place of a long one after the work was given back', async () => {
  const whole = toResponse({ answer: 'A long answer to its end' })
  vi.spyOn(AssessmentEngineService, 'getStudentResponses').mockResolvedValue([whole])
  // The cut answer starts a read, and by the next line its result is in the component's state.
  const draw = await render(show(toResponse({ answer: 'A long', isCut: true, lastUpdatedOn: 1 })))
  expect(document.body.textContent).toContain('to its end')
  // This answer isn't cut, so nothing is read for it. The long text still in the state must not
  // cover it.
  await draw(show(toResponse({ answer: 'Rome', lastUpdatedOn: 2 })))
  expect(document.body.textContent).toContain('Rome')
})
