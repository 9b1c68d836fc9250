/*
 * These tests send requests as different users to a school set up by openFeed, and check who may
 * read, write and delete comments and how lists are cut. Each test opens its own feed, so counts
 * start afresh. Within a test the order matters, as later expectations build on earlier comments
 * and posts.
 */
import { expect, test } from 'vitest'
import type { SocialComment } from '../../../contract/feed.ts'
import type { Ask } from '../../testServer.ts'
import { DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import { comment, openFeed, write } from '../feed/testFeed.ts'

test("an item's comments are for those who open it, and its author or the owner deletes one", async () => {
  const { maths, lessonId, teacher, teacher2, admin, amara } = await openFeed()
  const [open, own] = [lessonId('Angles around us'), lessonId('Halves and quarters')]
  const add = (author: Ask, content: string, id = open) => author(`POST /social/${id}/post`, { post: { content } })
  const remove = (user: Ask, postId: string) => user(`DELETE /social/${open}/post`, { postId })
  // A text of 1000 characters is the longest that passes; 1001 is refused below.
  const { id } = (await add(teacher, 'x'.repeat(1000))).data as SocialComment
  await add(admin, 'Second')

  expect((await add(teacher, 'x'.repeat(1001))).errorMsgKeys).toEqual(['comment.error.tooLong'])
  expect(await add(teacher2, 'Hello', own)).toMatchObject(DENIED)
  // Attaching the lesson to a post for the class doesn't open its comment page to a student.
  await write(teacher, [maths], '', { attachments: [{ id: own, type: 'LESSON' }] })
  expect(await amara(`GET /social/${own}/findPosts`)).toMatchObject(DENIED)
  // Two comments at one per page make two pages, newest first. The teacher neither wrote 'Second'
  // nor owns the lesson, hence deletable is false.
  expect(await teacher(`GET /social/${open}/findPosts?page=0&pageSize=1`)).toMatchObject({
    totalPages: 2,
    data: [{ content: 'Second', deletable: false }],
  })
  expect(await dataOf(teacher, 'POST /drive/pageDetails', { id: open })).toMatchObject({ commentsCount: 2 })

  expect(await teacher2(`POST /social/${open}/updatePost`, { post: { id, content: 'Mine' } })).toMatchObject(DENIED)
  expect(await remove(admin, id)).toMatchObject(DENIED)
  // teacher2 didn't write this comment but owns the lesson, which is enough to delete it, though
  // not to reword it.
  expect((await remove(teacher2, id)).status).toBe(200)
  expect(await teacher(`POST /social/${open}`, { commentsAllowed: false })).toMatchObject(DENIED)
  await teacher2(`POST /social/${open}`, { commentsAllowed: false })
  expect(await add(teacher, 'Late')).toMatchObject(DENIED)
})

test('a teacher gets the latest comments of the posts that they read, in one class or in all', async () => {
  const { db, maths, science, teacher, teacher2, amara } = await openFeed()
  await comment(amara, await write(teacher, [maths]), '<p>In <b>maths</b></p>')
  await comment(amara, await write(teacher, [science]), 'In science')
  const letter = await write(amara, [idOf(db, 'teacher')])
  await comment(amara, letter, 'In private')
  const latest = async (reader: Ask, sectionId = '') => {
    // Without a class both paging parameters go out empty, which the server reads as page 0 with
    // 10 comments.
    const query = `page=&pageSize=${sectionId && `&sectionId=${sectionId}`}`
    const { comments } = await dataOf<{ comments: SocialComment[] }>(
      reader,
      `GET /social/findOwnerCommentFeed?${query}`,
    )
    return comments.map(({ content }) => content)
  }
  expect(await latest(teacher)).toEqual(['In private', 'In science', 'In maths'])
  expect(await latest(teacher, maths)).toEqual(['In maths'])
  expect(await latest(teacher2)).toEqual(['In science'])
  // These 200 comments fill the whole limit of the list. The maths comment still shows up because
  // letters are left out when a class is asked for.
  for (let count = 0; count < 200; count++) await comment(amara, letter, 'Thank you')
  expect(await latest(teacher, maths)).toEqual(['In maths'])
  // Three posts at two per page leave one for page 1.
  expect(await dataOf(amara, 'GET /social/findStudentPostFeed?page=1&pageSize=2')).toHaveLength(1)
})

test('whoever asks for a thousand posts gets as many as on any page: a night’s would hold up the whole school', async () => {
  const { db, amara } = await openFeed()
  // One post more than the longest page, so page 0 holds 50 and page 1 the last one.
  for (let count = 0; count < 51; count++) await write(amara, [idOf(db, 'teacher')])
  const read = (page: number) => dataOf<unknown[]>(amara, `GET /social/findStudentPostFeed?page=${page}&pageSize=1000`)
  expect([(await read(0)).length, (await read(1)).length]).toEqual([50, 1])
})
