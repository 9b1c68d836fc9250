// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx'
import { expect, onTestFinished, test, vi } from 'vitest'
import { AssessmentController } from '#assessment/services/AssessmentController.ts'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { PresenterSessionState } from '#presenter/session/sessionRecords.ts'
import { root } from '#strings/root.ts'
import { AssessmentPresenterStore } from './AssessmentPresenterStore.ts'

const asAnswer = (value: object) => value as never

/** The page of "quiz", in a class in which that assessment runs. */
async function openWhileRunning(assessmentId: string) {
  // One student hasn't responded, so stopping has to ask first; with none it would stop at once.
  const activity = { assessmentId, assessmentToken: 'run', unrespondedUsers: asAnswer({ student: {} }) }
  const state = observable.box<PresenterSessionState>({ sessionActivity: activity }, { deep: false })
  const session = {
    status: 'ready',
    // A getter on the observable box, so the store's computed values and its reaction notice when
    // `change` puts in another state.
    get state() {
      return state.get()
    },
    stop: vi.fn(),
    destroy() {},
  }
  const quiz = { id: 'quiz', title: 'Quiz', assessmentSections: [{ activities: [{}] }] }
  vi.spyOn(AssessmentController, 'fullyLoadedAssessment').mockResolvedValue(asAnswer({ data: quiz }))
  vi.spyOn(AssessmentEngineService, 'findAssessmentConfiguration').mockResolvedValue(
    asAnswer({ assessmentId, title: `Run of ${assessmentId}` }),
  )
  const store = new AssessmentPresenterStore(asAnswer(session), false)
  onTestFinished(store.destroy)
  await store.load('quiz')
  // Waits for the fetched configuration. Without it the store couldn't tell whose delivery has
  // ended and would keep the token in both cases below.
  await expect.poll(() => store.title).toBe(`Run of ${assessmentId}`)
  const change = (sessionActivity: PresenterSessionState['sessionActivity']) =>
    runInAction(() => state.set({ sessionActivity }))
  return { store, session, change, stop: () => change(null) }
}

// The page belongs to "quiz". Its own run leaves it at the end with the results still open; the
// run of "examination" is forgotten, so the title returns to "Quiz" and the results close.
test.each([
  ['quiz', 'ended', 'Run of quiz'],
  ['examination', 'settings', 'Quiz'],
])('after a running %s has ended, the page shows its %s', async (running, phase, title) => {
  const { store, stop } = await openWhileRunning(running)
  expect(store.phase).toBe('running')
  store.toggleResultsViewer()
  stop()
  expect([store.phase, store.title]).toEqual([phase, title])
  expect(store.showResultsViewer).toBe(phase === 'ended')
})

test('the question whether to stop an assessment goes with it, and never stops the next one', async () => {
  Object.assign(lang, root)
  const { store, session, change } = await openWhileRunning('quiz')
  const stopped = store.handleStopAssessmentDidClick()
  await expect.poll(() => document.body.textContent).toContain('Stop the assessment?')
  // The token changes from `run` to `next` while the question is open. The question held only for
  // `run`, so it closes without a yes.
  change({ assessmentId: 'examination', assessmentToken: 'next', unrespondedUsers: asAnswer({ student: {} }) })
  await stopped
  await expect.poll(() => document.body.textContent).not.toContain('Stop the assessment?')
  // A stop here would have hit the delivery with the token `next`, about which the teacher was
  // never asked.
  expect(session.stop).not.toHaveBeenCalled()
})
