/*
 * Tests the daily allowance by direct calls with a chosen user and time, and by requests to a test
 * server. The direct calls use up most of a day without sending gigabytes. They must name the same
 * store, user and day as the requests, since the sums are kept by these.
 */
import { expect, test } from 'vitest'
import { idOf } from '../resources/classes/testClasses.ts'
import { formWith, startTestServer } from '../testServer.ts'
import { spendOnFiles, spendOnWork, TOO_MUCH_SENT } from './DailyAllowance.ts'

const GIGABYTE = 1024 ** 3

test('a student sends a gigabyte of files a day, whatever others send, and anew from the next morning on', async () => {
  const { db } = await startTestServer()
  const sendFilm = (id: string, hours: number, type: 'STUDENT' | 'STAFF' = 'STUDENT') => {
    const now = new Date(2026, 8, 1, hours).getTime()
    return () => spendOnFiles({ db, user: { id, type }, now }, 100 * 1024 ** 2)
  }
  // Eleven films of 100 MiB each. Before the last one 1000 of 1024 MiB are spent, so it still
  // passes; the next finds 1100 and is refused.
  for (let hours = 9; hours < 20; hours++)
    for (const type of ['STUDENT', 'STAFF'] as const) sendFilm(type, hours, type)()
  expect(sendFilm('STUDENT', 23)).toThrow(TOO_MUCH_SENT)
  expect(sendFilm('STAFF', 23, 'STAFF')).not.toThrow()
  expect(sendFilm('other', 23)).not.toThrow()
  // Hour 31 rolls over to seven o'clock on the next day.
  expect(sendFilm('STUDENT', 24 + 7)).not.toThrow()
})

test('a copy counts by its length', async () => {
  const server = await startTestServer()
  const { db } = server
  const ask = await server.signIn('student1')
  await ask('POST /lesson/saveLesson', { id: 'own', cards: [{ type: 'TEACHER', notes: 'a'.repeat(100_000) }] })
  // Leaves so little that the first copy must use it up by the lesson's length. The few bytes of
  // its request wouldn't do.
  spendOnWork({ db, user: { id: idOf(db, 'student1'), type: 'STUDENT' }, now: server.now() }, 2 * GIGABYTE - 150_000)
  expect((await ask('POST /drive/copy', { idList: ['own'] })).status).toBe(200)
  expect((await ask('POST /drive/copy', { idList: ['own'] })).errorMsgKeys).toEqual([TOO_MUCH_SENT])
})

test('a student who has used up the day can still read and sign out', async () => {
  const server = await startTestServer()
  const { db } = server
  const ask = await server.signIn('student1')
  const student = { db, user: { id: idOf(db, 'student1'), type: 'STUDENT' as const }, now: server.now() }
  const list = () => ask('POST /drive/list', { pageNumber: 1, pageSize: 20 })
  const upload = () => ask('POST /resource/upload', formWith('It was', 'a.txt'))
  // Fills the files' part, but only half of the whole, so a folder can still be created.
  spendOnFiles(student, GIGABYTE)
  expect(await upload()).toMatchObject({ status: 403, errorMsgKeys: [TOO_MUCH_SENT] })
  expect((await ask('POST /drive/createFolder', { name: 'Notes' })).status).toBe(200)
  spendOnWork(student, GIGABYTE)
  expect(await ask('POST /drive/createFolder', { name: 'More' })).toMatchObject({
    status: 403,
    errorMsgKeys: [TOO_MUCH_SENT],
  })
  // The calls run in this order: the last list must find the session gone.
  expect([(await list()).status, (await ask('POST /login/logout')).status, (await list()).status]).toEqual([
    200, 200, 401,
  ])
})
