// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'
import { openSessionPage } from '../session/testSession.ts'
import { mayLeave } from './mayLeave.tsx'
import type { Presentation } from './Presentation.ts'
import { PresenterConfirmations } from './PresenterConfirmations.tsx'

// A busy machine may take longer to open the session than a teacher would wait.
vi.mock('#foundation/routing/savedInTime.ts', () => ({ savedInTime: (saving: Promise<boolean>) => saving }))

test('a teacher who leaves while the session is still being opened presents nothing any more', async () => {
  const { client, server } = await openSessionPage('teacher')
  await client.post('lesson/saveLesson', { id: 'lesson', name: 'Angles', cards: [{ id: 'card', components: [] }] })
  const manager = new PresenterSessionManager({ sessionType: 'adhoc', lesson: { id: 'lesson' } })
  onTestFinished(() => manager.destroy())
  // Guards the premise: on a session that was open already, the test would say nothing about
  // leaving too early.
  expect(manager.status).toBe('opening')

  // mayLeave waits for manager.ready, finds this lesson presented and then calls present() without
  // a lesson.
  expect(await mayLeave({ manager, lesson: { id: 'lesson' } } as Presentation)).toBe(true)
  manager.destroy()
  await manager.ready
  // The row of the session remains, but it names no lesson.
  expect(server.db.all('SELECT lesson_id AS lessonId FROM class_session')).toEqual([{ lessonId: null }])
})

test('a teacher whose sign-in has ended may leave a lesson that she gives up', async () => {
  await openTestPage()
  // There is no manager, so the activity step passes at once. isStored is unset too, so the lesson
  // counts as written on and this question comes up; its "no" leads to discardLesson, whose
  // failure is logged and doesn't keep her here.
  const question = { answer: Promise.resolve('no'), update: () => {}, close: () => {} }
  vi.spyOn(PresenterConfirmations, 'show').mockReturnValue(question)
  expect(await mayLeave({ lesson: { id: 'board', temporary: true }, isChanged: true } as Presentation)).toBe(true)
})

test('a colleague who has signed in over the page is asked for nothing that only its teacher can do', async () => {
  const questions = [
    vi.spyOn(PresenterConfirmations, 'show'),
    vi.spyOn(PresenterConfirmations, 'showActivityInProgressWarning'),
  ]
  // The test before has spied on show as well, and its call could still be counted here.
  for (const question of questions) question.mockClear()
  // A running activity and a changed temporary lesson would each raise a question if settle went
  // past its first check.
  const manager = { ready: Promise.resolve(true), activityInProgress: true }
  const presentation = { manager, lesson: { temporary: true }, isChanged: true } as Presentation
  expect(await PageUser.leaveToOther(() => mayLeave(presentation))).toBe(true)
  // One empty list of calls for each of the two spies.
  expect(questions.map(({ mock }) => mock.calls)).toEqual([[], []])
})
