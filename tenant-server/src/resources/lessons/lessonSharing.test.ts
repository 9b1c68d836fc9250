/*
 * Checks who gets into a lesson by sharing, and that open pages hear when access ends. Each test
 * starts with a teacher who has the lesson and a colleague who can't open it yet. Requests change
 * the access, and pages opened with openEditor collect the messages that follow.
 */
import { expect, test } from 'vitest'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { idOf } from '../classes/testClasses.ts'
import { loadLesson, openEditor, startWithLesson } from './testLessons.ts'

const [READ, SHARE, UNSHARE, UNPROTECT] = [
  'POST /drive/item/share/crud/get',
  'POST /drive/item/share/crud',
  'POST /drive/item/unshare/crud',
  'PUT /drive/item/set/unprotected',
] as const
const LESSON = { id: 'lesson' }

test('a shared lesson lets in staff only, until sharing ends, which the open pages hear', async () => {
  const { server, teacher, colleague } = await startWithLesson()
  const student = await server.signIn('student1')
  const { categoryObjectId: entryId } = await loadLesson(teacher)
  expect((await teacher(READ, LESSON)).data).toMatchObject({ openCollaboration: false })

  expect((await teacher(SHARE, { id: entryId })).data).toEqual({
    url: expect.stringMatching(/^http:\/\/[^/]+\/orvanta\/#!\/planner\/lesson$/),
    openCollaboration: true,
    protectedObject: false,
  })
  // Sharing gives the colleague the right to edit, not just to read.
  expect((await loadLesson(colleague)).editAccess).toBe(true)
  expect((await student('POST /lesson/findById', LESSON)).status).toBe(403)
  // Being allowed to edit isn't enough here: these four routes ask for the right to share, which
  // stays with the teacher.
  for (const path of [READ, SHARE, UNSHARE, UNPROTECT]) expect((await colleague(path, LESSON)).status, path).toBe(403)

  const page = await openEditor(server, colleague)
  // Sharing took the entry's id and this takes the lesson's, so both kinds of id are tried.
  await teacher(UNSHARE, LESSON)
  expect(await page.bodies()).toContainEqual(
    expect.objectContaining({ type: 'lessonShareUpdate', lostBy: [page.sessionId] }),
  )
  expect((await colleague('POST /lesson/findById', LESSON)).status).toBe(403)
})

test.each([
  ['its author lifts that', 'teacher', 200],
  ['a buyer never lifts that', 'teacher2', 403],
])("a protected lesson can't be shared, and %s", async (_, author, status) => {
  const { server, teacher } = await startWithLesson()
  // The row is changed directly, so that the lesson is protected and its author may be somebody
  // other than the teacher who holds it.
  const sql = "UPDATE drive_entry SET protected = 1, author_id = ? WHERE object_id = 'lesson'"
  server.db.run(sql, idOf(server.db, author))
  expect((await teacher(SHARE, LESSON)).status).toBe(403)
  expect((await teacher(UNPROTECT, LESSON)).status).toBe(status)
  // Sharing works now if the protection was lifted, which gives 200 for the author and 403 for the
  // buyer, the same as the request before.
  expect((await teacher(SHARE, LESSON)).status).toBe(status)
})

test.each([
  ['is taken out of its folder', 'POST /drive/saveMembers', (folder: string) => ({ id: folder, users: [] })],
  [
    'sees it moved to a private one',
    'POST /drive/move',
    (_: string, home: string) => [{ id: 'lesson', categoryId: home }],
  ],
  ['may only read it now', 'POST /drive/protect', () => ({ idList: ['lesson'], protectedState: true })],
] as const)('a colleague who %s leaves the lesson at once', async (_, request, toBody) => {
  const { server, teacher, colleague } = await startWithLesson()
  const { categoryId: home } = (await teacher('POST /drive/getItemDetail', LESSON)).data as { categoryId: string }
  const { id: folder } = (await teacher('POST /sharedcategory/create', { name: 'Team' })).data as { id: string }
  await teacher('POST /drive/saveMembers', { id: folder, users: [{ id: idOf(server.db, 'teacher2') }] })
  await teacher('POST /drive/move', [{ id: 'lesson', categoryId: folder }])
  const [own, page] = [await openEditor(server, teacher), await openEditor(server, colleague)]
  // Takes what arrived while the pages opened, so that the checks below see just the messages that
  // the request causes.
  await Promise.all([own.bodies(), page.bodies()])

  expect((await teacher(request, toBody(folder, home))).status).toBe(200)
  expect(await page.bodies()).toMatchObject([{ type: 'lessonLeave', errorMsg: LESSON_REFUSAL.ACCESS_DENIED }])
  // The teacher's page hears of the leaving too, but by the session that left and without an
  // error, so it stays open itself.
  expect(await own.bodies()).toMatchObject([{ type: 'lessonLeave', data: { [page.sessionId]: {} } }])
})
