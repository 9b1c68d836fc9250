/*
 * Plays a disk that fills up and empties while a class runs, and checks who may still write.
 * `startSchool` gives each of the first three tests a class with a teacher, a learner, a shown
 * card and an open poll, and a `disk` whose free bytes the test changes as it goes. Refusals are
 * read from answers, from the bus and from the list of stored files. The last test fills the
 * database itself instead.
 */
import { once } from 'node:events'
import { readdirSync } from 'node:fs'
import { connect } from 'node:net'
import { dirname } from 'node:path'
import { expect, test, vi } from 'vitest'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { sampleLesson } from '#lesson/model/testing/sampleLesson.ts'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { MESSAGE_KEYS } from '../../contract/paths.ts'
import { attend, join, startClass } from '../bus/testBus.ts'
import { packText } from '../codec/packText.ts'
import { formWith, startTestServer } from '../testServer.ts'
import { workingFor } from '../work/workingFor.ts'

const MB = 1_000_000
const PHOTO = '/api/poll/v1/uploadResponseFile/any'
const noRoom = { status: 409, errorMsgKeys: [MESSAGE_KEYS.noRoom] }

async function startSchool() {
  // The server asks through a function that reads this object, so a new value of `free` counts
  // without a restart. In these tests 600 MB is plenty, and 199 MB is so little that learners are
  // refused.
  const disk = { free: 600 * MB }
  const server = await startTestServer({ freeSpace: () => disk.free })
  const { teacher, session, page, settle } = await startClass(server)
  const maya = await attend(server, server.visitor(), { userName: 'Maya' })
  await teacher('POST /lesson/saveLesson', { id: 'shown', cards: [{ id: 'pond', type: 'TEACHER', components: [] }] })
  // The card is shown to the class so that the learner can ask for it later, when the disk is
  // nearly full.
  page.bus.publish(`${session}.learner`, { type: 'showCard', data: { id: 'pond', slim: true } })
  await settle()
  const pollQuestion = { sessionToken: session, activityType: { id: POLL_KINDS.text.typeId }, activityOptions: [] }
  const { pollId } = (await teacher('POST /poll/startPollQuestion', { pollQuestion })).data as { pollId: string }
  // The hash stands for no stored file; only the folder of its path is used. The sorted list lets
  // two moments be compared.
  const onDisk = () => readdirSync(dirname(server.files.pathOf({ hash: 'a', type: '' })), { recursive: true }).sort()
  return { disk, server, teacher, session, maya, pollId, onDisk }
}

test('the last room of the disk is the staff’s: learners hear that it is full and can still read, and teachers work on', async () => {
  const { disk, server, teacher, session, maya, pollId, onDisk } = await startSchool()
  const student = await server.signIn('student1')
  const upload = (ask: typeof teacher) => ask('POST /resource/upload', formWith('My notes', 'notes.txt'))
  const answer = async () => {
    const data = { id: generateHouseId(), activityId: pollId, from: maya.userToken, answer: 'Because it rains' }
    maya.bus.send(`${session}.SERVER`, { type: 'questionResponse', data: packText(JSON.stringify(data)) })
    await maya.bus.confirm()
    // The last message heard is taken for the reply to this answer, so calls have to be awaited
    // one after the other. One without a refusal counts as stored.
    return maya.heard.at(-1)!.body.data.refusal ?? 'stored'
  }
  disk.free = 199 * MB
  const before = onDisk()
  expect(await upload(student)).toMatchObject(noRoom)
  expect(await student('POST /lesson/saveLesson', sampleLesson())).toMatchObject(noRoom)
  await expect(join(server.visitor(), { userName: 'Noor' })).rejects.toThrow(MESSAGE_KEYS.noRoom)
  expect(await answer()).toBe(MESSAGE_KEYS.noRoom)
  // The refused uploads must not leave even a part of a file behind.
  expect(onDisk()).toEqual(before)
  expect((await maya.ask('POST /poll/findPollQuestion', { id: pollId })).status).toBe(200)
  // A phone loads its page again whenever it was locked.
  const { userToken } = maya
  expect((await maya.ask('POST /session/rejoin', { userToken })).status).toBe(200)
  expect((await maya.ask('POST /card/findById', { id: 'pond' })).status).toBe(200)
  expect((await student('POST /login/user')).status).toBe(200)
  expect((await student('POST /login/logout')).status).toBe(200)
  // The 401 shows that logging out took effect, though it came from a student while room was
  // short.
  expect((await student('POST /login/user')).status).toBe(401)

  for (const one of [teacher, await server.signIn('teacher2')]) expect((await upload(one)).status).toBe(200)
  expect((await teacher('POST /lesson/saveLesson', sampleLesson())).status).toBe(200)
  // The log may lie on the same disk.
  expect(server.told.filter((line) => line.includes('nearly full'))).toHaveLength(1)

  disk.free = 600 * MB
  expect(await answer()).toBe('stored')
  // Even with nothing free at all, a learner can leave the class.
  disk.free = 0
  expect((await maya.ask('POST /classroom/session/leave', { userToken })).status).toBe(200)
  disk.free = 600 * MB
  // The student signs in anew, having logged out above.
  expect((await upload(await server.signIn('student1'))).status).toBe(200)
})

test('photos that are still coming make room again when the disk is nearly full', async () => {
  const { disk, server, maya, onDisk } = await startSchool()
  const before = onDisk()
  const socket = connect(Number(new URL(server.url).port), '127.0.0.1')
  // Four million bytes are announced and only a few are sent, so the upload stays unfinished for
  // the whole test.
  const head = [`POST ${PHOTO} HTTP/1.1`, 'Host: a', `Cookie: ${maya.ask.readCookies()}`, 'Content-Length: 4000000']
  // Large files come later than their heads.
  socket.write(`${head.join('\r\n')}\r\nExpect: 100-continue\r\nContent-Type: multipart/form-data; boundary=b\r\n\r\n`)
  // The first data are the server's go-ahead to `Expect: 100-continue`, so it has read the head
  // before the body begins.
  await once(socket, 'data')
  socket.write('--b\r\nContent-Disposition: form-data; name="file"; filename="a"\r\n\r\nhalf of it')
  await expect.poll(onDisk, { timeout: 10_000 }).not.toEqual(before)
  disk.free = 199 * MB
  // Another piece has to arrive after the room has shrunk. The half-written file must then
  // disappear, though the client has not hung up.
  socket.write('a little more')
  await expect.poll(onDisk, { timeout: 10_000 }).toEqual(before)
  socket.destroy()
})

test('that a teacher has left is noted though a learner’s request tells while the disk is nearly full', async () => {
  const { disk, server, session } = await startSchool()
  disk.free = 199 * MB
  // The clock now stands still 20 seconds ahead, so the teacher's page counts as silent.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 20_000)
  // The work runs in the name of a learner, who may not write now, and the teacher's leaving must
  // be stored all the same.
  workingFor.run({ name: 'maya', isStaff: false }, () => server.bus.letGoOfSilent(`${session}.presenter`))
  expect(server.db.one('SELECT 1 FROM class_session WHERE left_at > 0')).toBeDefined()
})

test('what is noted beside other work never fails it on a full disk', async () => {
  const { db } = await startTestServer()
  // With its page limit set to the pages it has, the database cannot grow, and SQLite reports it
  // as full.
  db.one(`PRAGMA max_page_count = ${db.value<number>('PRAGMA page_count')!}`)
  // The `printf` repeats one letter nine million times, far more than the pages at hand can take.
  const note = () => db.note("INSERT INTO given_basic (name) VALUES (printf('%.*c', 9000000, 'a'))")
  // The failed note gives `undefined` and must not undo the transaction around it: the small row
  // beside it still counts as one change and is there afterwards.
  expect(db.together(() => [note(), db.run("INSERT INTO given_basic (name) VALUES ('kept')")])).toEqual([undefined, 1])
  expect(db.one("SELECT 1 FROM given_basic WHERE name = 'kept'")).toBeDefined()
})
