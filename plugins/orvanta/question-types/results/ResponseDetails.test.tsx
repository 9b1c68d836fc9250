// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { render } from '#builder/testing/render.ts'
import { PRINT_FRAME } from '#foundation/constants/PRINT_FRAME.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import type { QuestionResult, ResultQuestion } from '#tenant-server/contract/assessmentEngine.ts'
import { ResponseDetails } from './ResponseDetails.tsx'
import { ResultsStore } from './ResultsStore.ts'

test('a short answer takes the place of a long one after the work was given back', async () => {
  vi.stubGlobal('name', PRINT_FRAME)
  const common = { questionId: 'short', responseStatus: 'ANSWERED', responseTime: '00:01', score: '', retries: [] }
  const toResponse = (more: object) => ({ ...common, ...more }) as never as QuestionResult
  const whole = toResponse({ answer: 'A long answer to its end' })
  vi.spyOn(AssessmentEngineService, 'getStudentResponses').mockResolvedValue([whole])
  const store = new ResultsStore('token', true)
  const show = (response: QuestionResult) => (
    <ResponseDetails store={store} question={SAMPLES.short as never as ResultQuestion} response={response} />
  )
  const draw = await render(show(toResponse({ answer: 'A long', isCut: true, lastUpdatedOn: 1 })))
  expect(document.body.textContent).toContain('to its end')
  await draw(show(toResponse({ answer: 'Rome', lastUpdatedOn: 2 })))
  expect(document.body.textContent).toContain('Rome')
})
