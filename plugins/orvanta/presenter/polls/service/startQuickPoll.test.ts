// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { openSessionPage } from '../../session/testSession.ts'
import { WishedPoll } from '../../session/wishedPoll.ts'
import { startQuickPoll } from './startQuickPoll.ts'

test('a quick poll ends when its teacher stays with unsaved work on her page, and the next lesson begins without it', async () => {
  const { server } = await openSessionPage('teacher')
  // The highest position is the newest poll.
  const newest = () => server.db.one<{ status: string }>('SELECT status FROM poll ORDER BY position DESC')?.status
  const navigate = vi.spyOn(AppRouter, 'navigate')
  const choose = async (news: 'change' | 'stay') => {
    // The event fires inside navigate, because startQuickPoll binds its handlers just before that
    // call.
    navigate.mockImplementationOnce(() => void AppRouter.trigger(news))
    await startQuickPoll({ pollType: 'text' })
  }
  await choose('stay')
  await expect.poll(newest).toBe('STOPPED')
  await choose('change')
  // "change" has unbound both handlers, so a later "stay" must leave this poll running.
  AppRouter.trigger('stay')
  expect(newest()).toBe('STARTED')

  // With a lesson in the session, startQuickPoll leaves a wish for that lesson's presenter and
  // creates no lesson of its own.
  server.db.run("UPDATE class_session SET lesson_id = 'lesson'")
  await choose('stay')
  // Staying has already taken the wish back.
  expect(WishedPoll.take()).toBeUndefined()
  await choose('change')
  expect(WishedPoll.take()).toMatchObject({ pollType: 'text' })
})
