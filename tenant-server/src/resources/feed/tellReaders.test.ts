/*
 * Checks that a post, a comment and a deletion each reach a reader's open page as news that
 * carries only the post's id, and that the post itself is then read under the reader's own rights.
 */
import { expect, test, vi } from 'vitest'
import { newsAddress } from '../../../contract/news.ts'
import { openBus, readCollaborationToken } from '../../bus/testBus.ts'
import { dataOf, idOf } from '../classes/testClasses.ts'
import { comment, openFeed, write } from './testFeed.ts'

test('open pages hear of what comes into their feeds, and read what they may of it', async () => {
  const { server, db, maths, science, teacher, teacher2, ben } = await openFeed()
  const listen = async (login: string, ask: typeof ben) => {
    const page = await openBus(server, { collaborationToken: await readCollaborationToken(ask) })
    page.listen(newsAddress(idOf(db, login)))
    await page.bus.confirm()
    return page
  }
  const own = await listen('student2', ben)
  const foreign = await listen('teacher2', teacher2)
  // This page asks for the news of somebody else too, and must still hear nothing.
  foreign.listen(newsAddress(idOf(db, 'student2')))

  const post = await write(teacher, [maths], 'Hello')
  await comment(teacher, post, 'Read it')
  // One for the post and one for the comment, both alike.
  await vi.waitFor(() =>
    expect(own.heard.map(({ body }) => body)).toEqual(Array(2).fill({ type: 'feed', id: post.id })),
  )
  await foreign.bus.confirm()
  expect(foreign.heard).toEqual([])

  const find = (ask: typeof ben, place = {}) => dataOf(ask, 'POST /feed/findPost', { id: post.id, ...place })
  expect(await find(ben, { classId: maths })).toMatchObject({ text: 'Hello', commentCount: 1 })
  // The teacher can read the post, but it didn't go to the science class; the second teacher
  // doesn't get it at all.
  expect([await find(teacher, { classId: science }), await find(teacher2)]).toEqual([null, null])
  await teacher('POST /feed/deletePost', { id: post.id })
  // The third is for the deletion.
  await vi.waitFor(() => expect(own.heard).toHaveLength(3))
  expect(await find(ben)).toBeNull()
})
