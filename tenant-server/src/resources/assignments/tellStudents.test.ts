/*
 * Checks who hears the news about marks: a corrected score reaches only the student it belongs to,
 * while showing the scores reaches everybody in the delivery.
 */
import { expect, test, vi } from 'vitest'
import { newsAddress } from '../../../contract/news.ts'
import { openBus, readCollaborationToken } from '../../bus/testBus.ts'
import type { Ask } from '../../testServer.ts'
import { dataOf, idOf } from '../classes/testClasses.ts'
import { startWithAssignment } from './testAssignments.ts'

test('a student’s open pages hear of a corrected mark, and a whole class that marks are shown', async () => {
  const { server, db, teacher, amara, ben, deliver, turnIn } = await startWithAssignment()
  const trackerId = await deliver()
  const studentAssignmentId = await turnIn(amara, trackerId)
  const listen = async (login: string, ask: Ask) => {
    const page = await openBus(server, { collaborationToken: await readCollaborationToken(ask) })
    page.listen(newsAddress(idOf(db, login)))
    await page.bus.confirm()
    // A function instead of a list, so that each new try of waitFor reads what has arrived by
    // then.
    return () => page.heard.map(({ body }) => body)
  }
  // Both must be listening before the first score is sent, or its news could be missed.
  const [hers, his] = [await listen('student1', amara), await listen('student2', ben)]

  const news = { type: 'marks', id: trackerId }
  await dataOf(teacher, 'POST /assignment/updateScoreAndNotes', { studentAssignmentId, totalScore: 9 })
  await vi.waitFor(() => expect(hers()).toEqual([news]))
  await teacher('POST /assignment/tracker/scores/show', { id: trackerId })
  // Two news for her and one for him also proves that he never heard of her corrected mark.
  await vi.waitFor(() => expect([hers(), his()]).toEqual([[news, news], [news]]))
})
