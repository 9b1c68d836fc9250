/*
 * Sets up a server for the feed's tests and wraps the calls they make most. A test starts with
 * openFeed, passes one of the signed-in people as the author or reader to write, comment, upload
 * or feedOf, and works with the ids that openFeed looked up.
 */
import type { ServerOptions } from '../../server.ts'
import { type Ask, formWith, startTestServer } from '../../testServer.ts'
import { classIdOf, dataOf } from '../classes/testClasses.ts'
import type { WirePost } from './toWire.ts'

/** The demo school with an empty feed, and everybody signed in. Amara and Chloe sit at the blue table. */
export async function openFeed(options?: ServerOptions) {
  const server = await startTestServer(options)
  const { db } = server
  // Clears the posts that the demo data brings, so that tests can count on what they write
  // themselves.
  db.run('DELETE FROM post')
  const [teacher, teacher2, admin, amara, ben, chloe] = await Promise.all([
    server.signIn('teacher'),
    server.signIn('teacher2'),
    server.signIn('admin'),
    server.signIn('student1'),
    server.signIn('student2'),
    server.signIn('student3'),
  ])
  // The table's name goes straight into the SQL. A name that isn't in the demo data gives
  // undefined despite the type.
  const idIn = (table: string, name: string) => db.value<string>(`SELECT id FROM ${table} WHERE name = ?`, name)!
  const ids = {
    maths: classIdOf(db, 'MATH5'),
    science: classIdOf(db, 'SCNC5'),
    blueTable: idIn('student_group', 'Blue table'),
    parent: idIn('parent', 'Ilka Novak'),
  }
  const lessonId = (name: string) =>
    db.value<string>("SELECT object_id FROM drive_entry WHERE object_type = 'LESSON' AND name = ?", name)!
  return { server, db, ...ids, lessonId, teacher, teacher2, admin, amara, ben, chloe }
}

export const postBody = (to: string[], content = '<p>Hello</p>', more: object = {}) => ({
  recipients: to.map((id) => ({ id })),
  content,
  ...more,
})

export const write = (author: Ask, ...body: Parameters<typeof postBody>) =>
  dataOf<WirePost>(author, 'POST /feed/createPost', postBody(...body))

export const comment = (author: Ask, post: WirePost, text: string) =>
  dataOf<{ id: string }>(author, 'POST /feed/addComment', { activityId: post.id, text })

/**
 * A memberId goes before a classId: with both, searchPosts is asked and gets both. With neither it
 * is the reader's whole feed.
 */
export async function feedOf(reader: Ask, wish: { classId?: string; memberId?: string; cursor?: string } = {}) {
  const operation = wish.memberId ? 'searchPosts' : wish.classId ? 'getClassFeed' : 'getFeed'
  const { activities, cursor } = await reader(`POST /feed/${operation}`, wish)
  // The cursor is hung on the array itself, so a test can compare the posts as a list and still
  // ask for the next page. It is lost on map or filter, as in textsOf.
  return Object.assign(activities as WirePost[], { cursor: cursor as string })
}

export const textsOf = async (...asked: Parameters<typeof feedOf>) => (await feedOf(...asked)).map(({ text }) => text)

/**
 * For the file to be accepted in a post, baseId must equal the correlationId that the post is sent
 * with, since readFile looks for it there.
 */
export async function upload(author: Ask, baseId: string, name = 'notes.txt', content: Buffer | string = 'Some words') {
  const form = formWith(content, name, { baseId, baseType: 'FILE_GROUP' })
  const { id, url } = await dataOf<{ id: string; url: string }>(author, 'POST /activitystream/file/upload', form)
  // The type is FILE whatever the name, as the server finds the kind itself. The path is the url
  // without its prefix: /fundara/a becomes /a.
  return { id, type: 'FILE', url, path: url.replace('/fundara', '') }
}
