/*
 * Runs the session routes and the event bus together against a test server that each test starts
 * for itself. Teachers and visitors ask by request, while pages and learners publish and listen on
 * the bus; most checks compare what one side did with what the other is told. Messages arrive on
 * their own time, so a test waits for them, or for a confirmation, before it goes on. Hours pass
 * by moving the server's clock, and the sweep for expired sessions runs where a test calls it.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { packStream } from '#foundation/compression/lzmaStream.ts'
import { textToBytes, toBase64 } from '#foundation/compression/pieces.ts'
import { newsAddress } from '../../../contract/news.ts'
import { attend, join, openBus, readCollaborationToken, startClass } from '../../bus/testBus.ts'
import { plansOf } from '../../store/testPlans.ts'
import { PASSWORD, startTestServer } from '../../testServer.ts'
import { ACTIVITY_KINDS } from './activities.ts'
import { endExpired } from './stopSession.ts'

/**
 * A cast for answers: nothing checks at run time that a field is there or is a string.
 */
type Data = Record<string, string>

const HOUR = 60 * 60_000

test('a teacher finds no session, makes an ad hoc one, and then starts the class’s in its place', async () => {
  const { signIn, url, db } = await startTestServer()
  const ask = await signIn('teacher')
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual({})
  expect((await ask('POST /session/getcollabserverurl')).data).toEqual({ url: `${url}/fundara/collaboration` })

  // The default only satisfies the types; the pattern below would refuse an empty code.
  const { sessionCode = '', sessionToken } = (await ask('POST /session/create')).data as Data
  expect([sessionCode, sessionToken]).toEqual([expect.stringMatching(/^[A-Z2-9]{5}$/), undefined])
  // Creating is not starting: the lookup finds running sessions only, so the answer is still the
  // empty record.
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual({})
  const adHoc = (await ask('POST /session/start', { serverUrl: url, sessionCode })).data as Data
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual(adHoc)

  const sectionId = db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")!
  const code = (await ask('POST /session/getcode', { sectionId })).data as Data
  // Without `spare` the route doesn't look for a running session to go on with, so the ad hoc one
  // gives way.
  const lesson = (await ask('POST /session/start', { ...code })).data as Data
  expect(lesson).toMatchObject({ sessionCode: 'MATH5', sectionId, sectionName: 'Maths 5B' })
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual(lesson)
  // The same record, token included: starting a class that already runs must not cut off those who
  // are in it.
  expect((await ask('POST /session/start', { ...code })).data).toEqual(lesson)

  const stop = { sessionToken: lesson.sessionToken }
  expect(await ask('POST /session/stop', stop)).toMatchObject({ status: 200 })
  // The second stop finds nothing running and returns before the check of rights, which would
  // refuse a token without a session.
  expect(await ask('POST /session/stop', stop)).toMatchObject({ status: 200 })
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual({})
})

test('the students of a class hear at once that its session has begun, and that it has ended', async () => {
  const server = await startTestServer()
  const collaborationToken = await readCollaborationToken(await server.signIn('student1'))
  const student = await openBus(server, { collaborationToken })
  student.listen(newsAddress(server.db.value<string>("SELECT id FROM account WHERE login = 'student1'")!))
  // The subscription has to stand before the teacher starts, or the first piece of news could go
  // out unheard.
  await student.bus.confirm()
  const teacher = await server.signIn('teacher')
  const { sessionToken, sectionId: id } = (await teacher('POST /session/start', { sessionCode: 'MATH5' })).data as Data
  await vi.waitFor(() => expect(student.heard).toMatchObject([{ body: { type: 'session', id } }]))
  await teacher('POST /session/start', { sessionCode: 'MATH5' })
  await teacher('POST /session/stop', { sessionToken })
  // One for the start and one for the stop: the repeated start between them is no news.
  await vi.waitFor(() => expect(student.heard).toHaveLength(2))
})

test('a class has one session at a time, which only its own teachers run', async () => {
  const server = await startTestServer()
  const { page, session, presenter } = await startClass(server)
  page.listen(`${session}.presenter`)
  const start = { sessionCode: 'MATH5' }
  const colleague = await server.signIn('admin')
  // The admin is staff, so the routes let them in; it is `mayPresent` that fails, as they neither
  // started the session nor teach its class.
  const denied = { status: 403, errorMsgKeys: ['error.access.denied'] }
  expect(await colleague('POST /session/start', start)).toMatchObject(denied)
  expect(await colleague('POST /session/stop', { sessionToken: session })).toMatchObject(denied)
  expect(await colleague('POST /session/getusers', { sessionToken: session })).toMatchObject(denied)
  expect(await colleague('POST /session/disconnect', { userToken: presenter.userToken })).toMatchObject(denied)
  // Only the status is compared, because this refusal comes from `requireMember`, which words it
  // differently from the denials above.
  expect(await colleague('POST /session/rejoin', { userToken: presenter.userToken })).toMatchObject({ status: 403 })

  // Nothing ties the two tables together here, so the admin becomes a teacher of each class there
  // is. From now on the obstacle is the session in use, and the answer turns from 403 into 409.
  server.db.run(
    "INSERT INTO class_teacher (class_id, account_id) SELECT class.id, account.id FROM class, account WHERE login = 'admin'",
  )
  const taken = { status: 409, errorMsgKeys: ['error.concurrent.sessions.exceeded'] }
  expect(await colleague('POST /session/start', start)).toMatchObject(taken)
  page.bus.close()
  // The server notices the closed page a little later, so the start is tried again until it goes
  // through.
  await expect
    .poll(async () => (await colleague('POST /session/start', start)).status, { message: 'takes over an empty one' })
    .toBe(200)
})

test('a teacher’s classes tell which one was taught last, and one that was only connected doesn’t count', async () => {
  const server = await startTestServer()
  await startClass(server)
  const teacher = await server.signIn('teacher')
  const findLastTaught = async () => {
    const { data } = await teacher('POST /drive/myClasses')
    return (data as { title: string; isLastTaught: boolean }[]).filter(({ isLastTaught }) => isLastTaught)
  }
  // Marks what was tracked so far as merely connected; the join of a learner below is what makes
  // the class count as taught.
  server.db.run('UPDATE session_tracker SET is_idle = 1')
  expect(await findLastTaught()).toEqual([])
  await join(server.visitor(), { userName: 'Dana' })
  expect(await findLastTaught()).toMatchObject([{ title: 'Maths 5B' }])
})

test('whoever joins later sees the card that was last shown to them', async () => {
  const server = await startTestServer()
  const { page, session } = await startClass(server)
  const ask = server.visitor()
  const [dana, maya] = [await join(ask, { userName: 'Dana' }), await join(ask, { userName: 'Maya' })]
  const packed = toBase64(packStream(textToBytes('{"id":"card 2"}')))
  page.listen(`${session}.learner`)
  // The order matters, as the newest card among a learner's addresses wins. Dana gets card 1 alone
  // and then m2 with everybody, so m2 is hers; Maya gets m2 and then card 3 alone, so card 3 is
  // hers.
  page.bus.publish(`${session}.user.${dana.userToken}`, { type: 'showCard', _uid: 'm1', data: { id: 'card 1' } })
  page.bus.publish(`${session}.learner`, { type: 'showCard', _uid: 'm2', data: [packed] })
  page.bus.publish(`${session}.user.${maya.userToken}`, { type: 'showCard', data: { id: 'card 3', slim: true } })
  // Neither this nor the empty list after it may take the place of a kept card: `keepCard` passes
  // over other types than `showCard`, and the answers below must not show the empty list.
  page.bus.publish(`${session}.learner`, { type: 'heavy', data: {} })
  page.bus.publish(`${session}.learner`, { type: 'showCard', data: [] })
  // Three of the five messages go to the address that the page listens on; those to a single
  // learner don't count here.
  await vi.waitFor(() => expect(page.heard).toHaveLength(3))
  const lastCards = [dana, maya].map(async ({ userToken }) => {
    const { data } = await ask('POST /classroom/session/getUserSessionStatus', { userToken })
    return (data as { lastCard: object }).lastCard
  })
  // The packed card comes back as the pieces that were sent, not unpacked. Card 3 was sent without
  // an id, so its answer has none.
  expect(await Promise.all(lastCards)).toEqual([
    { clientMsgId: 'm2', data: [packed] },
    { data: { id: 'card 3', slim: true } },
  ])
})

test('a session that nobody has stopped ends after a school day, and the page that still shows it hears so', async () => {
  const server = await startTestServer()
  const { page, session } = await startClass(server)
  page.listen(session)
  await page.bus.confirm()
  server.wait(24 * 60 * 60_000)
  // Months count from 0, so this is 2 September 2026 at 8:00 UTC. The explicit `now` also replaces
  // the server's own, which is a function where a number is needed.
  endExpired({ ...server, now: Date.UTC(2026, 8, 2, 8) })
  await vi.waitFor(() => expect(page.heard).toMatchObject([{ body: { type: 'disconnect' } }]))
  expect(server.db.all('SELECT code FROM class_session')).toEqual([])
  const hours = server.db.all(
    'SELECT (ended_at - started_at) / 3600000 AS hours FROM session_tracker ORDER BY started_at',
  )
  // The sweep came a day late, yet the tracker holds nine hours: the end is recorded by the limit,
  // not by when the sweep ran.
  expect(hours.at(-1)).toEqual({ hours: 9 })
})

test('the look for expired sessions each minute passes by those of earlier years', async () => {
  const server = await startTestServer()
  const { db, now } = server
  const plans = await plansOf(db, () => endExpired({ ...server, now: now() }))
  // Proves that the plans of the sweep were caught at all; without it the empty list below would
  // also pass if nothing had been recorded.
  expect(plans).toContainEqual(expect.stringContaining('session_tracker'))
  // SQLite calls a step SCAN when it walks through the whole table, and SEARCH when it goes
  // straight to the rows.
  expect(plans.filter((step) => step.startsWith('SCAN session_tracker'))).toEqual([])
})

test.each(['looks in', 'connects the class anew'])(
  'a session goes on from when its teacher %s, but not overnight',
  async (way) => {
    const server = await startTestServer({ leaveTime: 0 })
    const { teacher, page, presenter, session } = await startClass(server)
    page.bus.close()
    // The old connection must be gone first, so that the session goes on because of the teacher's
    // return and not because of a page still open.
    await vi.waitFor(() => expect(server.bus.isHeard(`${session}.presenter`)).toBe(false))
    server.wait(8.5 * HOUR)
    await teacher('POST /login/submit', { userId: 'teacher', password: PASSWORD })
    if (way === 'connects the class anew') await teacher('POST /session/start', { sessionCode: 'MATH5' })
    else {
      const collaborationToken = await readCollaborationToken(teacher)
      const board = await openBus(server, { collaborationToken }, { userToken: presenter.userToken })
      // No start is asked for in this case: listening as presenter again has to be enough.
      board.listen(`${session}.presenter`)
      await board.bus.confirm()
    }
    const ask = server.visitor()
    const { userToken } = await join(ask, { userName: 'Maya' })
    server.wait(HOUR)
    // 9.5 hours after the start, but only one after the teacher's return. Maya's rejoin serves as
    // the probe, since it succeeds only while her session runs.
    endExpired({ ...server, now: server.now() })
    expect(await ask('POST /session/rejoin', { userToken })).toMatchObject({ status: 200 })
    server.wait(10.5 * HOUR)
    // Now 20 hours after the start and 11.5 after the return. No sweep has run since, so the
    // refusal comes from the clock alone.
    expect(await ask('POST /session/rejoin', { userToken })).toMatchObject({ status: 403 })
  },
)

test('a board that presents one lesson after the other keeps its session all day, also without a class', async () => {
  const server = await startTestServer({ sessionIdle: 24 * HOUR })
  const ask = await server.signIn('teacher')
  const { sessionCode } = (await ask('POST /session/create')).data as Data
  const { sessionToken } = (await ask('POST /session/start', { sessionCode })).data as Data
  for (const lesson of ['first', 'second', 'third']) {
    await ask('POST /lesson/saveLesson', { id: lesson, cards: [] })
    await ask('POST /classroom/session/present', { lessonId: lesson })
    server.wait(4 * HOUR)
    // The sweeps run at 4, 8 and 12 hours. The last is beyond the nine hours of a session left
    // alone, but only four after the third lesson was presented.
    endExpired({ ...server, now: server.now() })
  }
  expect((await ask('POST /session/getUserSessionToken')).data).toMatchObject({ sessionToken })
})

test('a page that has found no session doesn’t end the one that began meanwhile', async () => {
  const ask = await (await startTestServer()).signIn('teacher')
  const { sessionCode } = (await ask('POST /session/create')).data as Data
  await ask('POST /session/start', { sessionCode: 'MATH5' })
  // With `any` the running session is kept whether or not somebody uses it, so the answer carries
  // its code and not the one asked for.
  const { data } = await ask('POST /session/start', { sessionCode, spare: 'any' })
  expect(data).toMatchObject({ sessionCode: 'MATH5' })
})

test('a page that opens for another class ends only a session that nobody uses', async () => {
  const server = await startTestServer()
  const ask = await server.signIn('teacher')
  // Gives the code of the session that the page ends up with: the one asked for, or the one that
  // was spared.
  const open = async (sessionCode: string) =>
    ((await ask('POST /session/start', { sessionCode, spare: 'inUse' })).data as Data).sessionCode
  const startAdHoc = async () => {
    const { sessionCode } = (await ask('POST /session/create')).data as Data
    await ask('POST /session/start', { sessionCode })
    return sessionCode
  }
  await startAdHoc()
  expect(await open('MATH5')).toBe('MATH5')
  const adHoc = await startAdHoc()
  // Attending, unlike the bare start before, puts the session in use, so the same request now
  // leaves it running.
  await attend(server, server.visitor(), { userName: 'Maya', sessionCode: adHoc })
  expect(await open('MATH5')).toBe(adHoc)
})

test('a pause reaches every presenter’s record and whoever joins later; a learner can’t lift it', async () => {
  const server = await startTestServer()
  const { page, session } = await startClass(server)
  const maya = await attend(server, server.visitor(), { userName: 'Maya' })
  page.listen(`${session}.presenter`)
  page.bus.publish(session, { type: 'pause', data: {} })
  // The pause has to be dealt with before Maya's attempt; otherwise a resume that came first would
  // prove nothing.
  await page.bus.confirm()
  maya.bus.publish(session, { type: 'resume', data: {} })
  await maya.bus.confirm()
  // The list must match in length too, so a second record caused by the learner's resume would
  // fail here.
  expect(page.heard).toMatchObject([
    { body: { type: 'sessionSync', data: { sessionState: 'PAUSE', sessionCode: 'MATH5' } } },
  ])
  const ask = server.visitor()
  const { userToken } = await join(ask, { userName: 'Noor' })
  expect((await ask('POST /classroom/session/getUserSessionStatus', { userToken })).data).toMatchObject({
    paused: true,
  })
})

test('a running activity hides the kept card until its learner is through, and ends with the session', async () => {
  const server = await startTestServer()
  const { teacher, page, session } = await startClass(server)
  const { ask, userToken } = await attend(server, server.visitor(), { userName: 'Maya' })
  page.bus.publish(`${session}.learner`, { type: 'showCard', data: { id: 'card' } })
  await page.bus.confirm()
  const running = { userAssessmentStateDTO: { assessmentToken: 'a' } }
  const kind = { statusOf: () => running, keeps: () => true, stop: vi.fn() }
  ACTIVITY_KINDS.push(kind)
  onTestFinished(() => void ACTIVITY_KINDS.pop())
  const readStatus = async () => (await ask('POST /classroom/session/getUserSessionStatus', { userToken })).data
  // An exact comparison, as the point is that `lastCard` is absent.
  expect(await readStatus()).toEqual({ ...running, paused: false, compressedPollData: '' })
  // The list holds this same object, so the change takes effect at the next request.
  kind.keeps = () => false
  expect(await readStatus()).toMatchObject({ ...running, lastCard: { data: { id: 'card' } } })
  await teacher('POST /session/stop', { sessionToken: session })
  expect(kind.stop).toHaveBeenCalledOnce()
})
