/*
 * Plays out, on a test server with a clock of its own, which of two teachers of one class keeps or
 * gets the learners. A shared setup puts one teacher at the board, a colleague at a laptop and two
 * learners in the class by its code. The tests then open and close pages, start polls, sign out
 * and let time pass. They read the outcome from what the learners' pages heard, from the session's
 * row, or from the session that the learners reach when they join again. Time has to move between
 * two acts of teaching, because the later one counts only if its time is strictly greater.
 */
import { expect, test, vi } from 'vitest'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { attend, join, openBus, readCollaborationToken, startClass } from '../../bus/testBus.ts'
import { type Ask, PASSWORD, startTestServer, type TestServer } from '../../testServer.ts'
import { dataOf, demoAssessmentId } from '../assessments/testAssessments.ts'
import { addTeacher } from '../classes/teachers.ts'
import { endAbsences, SHORT_ABSENCE } from './whoTeaches.ts'

const idOf = ({ db }: TestServer, login: string) => db.value<string>('SELECT id FROM account WHERE login = ?', login)!

/** The teacher's class with Amara and Maya in it, taught at the board, and a colleague with a laptop. */
async function startWithColleague(server: TestServer) {
  // `board` is the first teacher's sign-in, not a page: whoever signs in with it later does so in
  // the same browser.
  const { teacher: board, ...room } = await startClass(server)
  const classId = server.db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")!
  addTeacher(server.db, classId, idOf(server, 'teacher2'))
  // The query names the class but no teacher, so it tells the colleague's code only while the
  // class has a single co-teacher.
  const code = server.db.value<string>('SELECT code FROM co_teacher_code WHERE class_id = ?', classId)!
  const laptop = await server.signIn('teacher2')
  /** Opens a teacher's page, which goes on with the class that the teacher had, or connects it. */
  const openPage = async (ask: Ask, sessionCode = code, spare?: 'any') => {
    await ask('POST /session/start', { sessionCode, spare })
    // The token that comes back tells in which session the page has ended up, which the tests
    // compare with the earlier one.
    const { sessionToken, userToken } = await join(ask, { userName: '', mode: 'presenter', sessionCode })
    const page = await openBus(server, { collaborationToken: await readCollaborationToken(ask) }, { userToken })
    // Being heard at this address is what makes a teacher present. Without it `isTaught` would
    // find nobody, and the session would be noted as left.
    page.listen(`${sessionToken}.presenter`)
    await page.bus.confirm()
    return { ...page, session: sessionToken }
  }
  // Both devices are made once, so that joining again brings back the same two learners, one
  // signed in and one a visitor.
  const phones = [await server.signIn('student1'), server.visitor()] as const
  /** By the code that all know. */
  const joinClass = async () =>
    [await attend(server, phones[0], { userName: '' }), await attend(server, phones[1], { userName: 'Maya' })] as const
  const learners = await joinClass()
  // A row without a start time counts as over, just like a missing row.
  const isOver = (token = room.session) =>
    !server.db.one('SELECT 1 FROM class_session WHERE token = ? AND started_at', token)
  const close = async ({ bus }: Pick<typeof room.page, 'bus'>, session: string) => {
    // It asks for any page of the session, so `close` succeeds only for the last one open; with
    // another still there the wait would fail.
    const count = () => server.bus.isHeard(`${session}.presenter`)
    bus.close()
    await vi.waitFor(() => expect(count()).toBe(false))
  }
  // A poll serves as the act of teaching: it makes its session the one taught last.
  const askPoll = async (ask = board, sessionToken = room.session) => {
    const pollQuestion = { sessionToken, activityType: { id: POLL_KINDS.text.typeId } }
    await dataOf(ask, 'POST /poll/startPollQuestion', { pollQuestion })
  }
  // One call makes one round of `endAbsences`, which either notes an absence or acts on one noted
  // before. A teacher who merely vanished may thus need two: `pass(0)` to note it, then
  // `pass(SHORT_ABSENCE)`, which is just enough, as the limit itself counts as left.
  const pass = (milliseconds: number) => {
    server.wait(milliseconds)
    endAbsences({ ...server, now: server.now() })
  }
  /** Whether each learner's page has been led on to a colleague. */
  const areLedOn = async () => {
    // The confirmations let messages already on their way arrive before `heard` is read. It looks
    // at the learners of the setup, not at those who join later, and what was heard stays, so a
    // check for `STAYED` has to precede one for `LED_ON`.
    await Promise.all(learners.map(({ bus }) => bus.confirm()))
    return learners.map(({ heard }) => heard.some(({ body }) => body.type === 'disconnect' && body.data.isTaughtOn))
  }
  return {
    ...room,
    board,
    classId,
    code,
    laptop,
    learners,
    openPage,
    joinClass,
    isOver,
    close,
    askPoll,
    pass,
    areLedOn,
  }
}

const TEN_MINUTES = 2 * SHORT_ABSENCE
/**
 * One value for each of the two learners.
 */
const [STAYED, LED_ON] = [
  [false, false],
  [true, true],
]

test.each([
  ['signs out', 'nobody'],
  ['signs out', 'teacher'],
  ['signs out', 'teacher2'],
  ['quits', 'nobody'],
  ['quits', 'teacher'],
  ['is still signed in', 'teacher2'],
] as const)(
  'learners go from teacher to teacher with the board, whose last one %s, while %s has the class open on a laptop',
  async (end, laptopOwner) => {
    const server = await startTestServer({ leaveTime: 60_000 })
    const { board, page, code, laptop, openPage, joinClass, askPoll, ...room } = await startWithColleague(server)
    const earlier = await openPage(laptop)
    if (laptopOwner !== 'teacher2') await room.close(earlier, earlier.session)
    if (laptopOwner === 'teacher') await openPage(await server.signIn('teacher'), 'MATH5', 'any')
    // The first teacher begins at the board, so the colleague comes first, and the class changes
    // hands three times, there and back.
    const turns = [
      { login: 'teacher2', code },
      { login: 'teacher', code: 'MATH5' },
      { login: 'teacher2', code },
    ]
    let [learners, open] = [room.learners, { ...page, session: room.session }]
    for (const next of turns) {
      // The clock moves without a round of `endAbsences` from the test, so the change of teacher
      // itself has to release the learners.
      server.wait(TEN_MINUTES)
      await askPoll(board, open.session)
      // The next teacher's time has to be later than that of this poll, or the learners would
      // stay.
      server.wait(1000)
      // With 'is still signed in' neither line applies, and the next teacher simply signs in over
      // the last one.
      if (end === 'signs out') await board('POST /login/logout')
      if (end === 'quits') open.bus.close()
      await board('POST /login/submit', { userId: next.login, password: PASSWORD })
      open = await openPage(board, next.code, 'any')
      for (const { heard } of learners)
        await vi.waitFor(() => expect(heard.map(({ body }) => body.type)).toContain('disconnect'))
      // These pages have heard nothing yet, so the next turn can't pass on an old message.
      learners = await joinClass()
      expect(learners.map(({ sessionToken }) => sessionToken)).toEqual([open.session, open.session])
    }
  },
)

test.each([
  ['polls it', 'has signed out at the board', 0],
  ['presents a lesson to it', 'has been away for five minutes', SHORT_ABSENCE],
])('half a class goes to the colleague who %s on his laptop once its teacher %s', async (act, _, absence) => {
  const server = await startTestServer()
  const room = await startWithColleague(server)
  const { board, page, classId, laptop, code, openPage, joinClass, askPoll, pass, areLedOn } = room
  const own = await openPage(laptop)
  // Her second page is in another browser than the one where she teaches, so it doesn't keep the
  // learners with her.
  await openPage(await server.signIn('teacher'), 'MATH5', 'any')
  server.wait(TEN_MINUTES)
  page.bus.close()
  // The absence has to be noted before the clock moves on, or it would begin 25 seconds later and
  // the five minutes wouldn't be over in time.
  await vi.waitFor(() => expect(server.db.one('SELECT 1 FROM class_session WHERE left_at > 0')).toBeDefined())
  server.wait(25_000)
  if (act === 'polls it') await askPoll(laptop, own.session)
  else {
    await dataOf(laptop, 'POST /lesson/saveLesson', { id: 'angles', name: 'Angles', cards: [] })
    await dataOf(laptop, 'POST /classroom/session/prepareLesson', { id: 'angles', classId })
  }
  // He has taught later, but she has been away for only 25 seconds, so nobody moves yet.
  pass(0)
  expect(await areLedOn()).toEqual(STAYED)
  if (absence) pass(absence)
  else await board('POST /login/logout')
  expect(await areLedOn()).toEqual(LED_ON)
  expect((await joinClass()).map(({ sessionCode }) => sessionCode)).toEqual([code, code])
})

test('who connects the class while a colleague teaches it gets her learners only by connecting it again after she has left', async () => {
  const server = await startTestServer()
  const { board, code, laptop, openPage, joinClass, pass, areLedOn } = await startWithColleague(server)
  const earlier = await openPage(laptop)
  const tablet = await server.signIn('teacher2')
  await openPage(tablet, code, 'any')
  // The browser noted in his session tells where he teaches; the tablet mustn't replace the laptop
  // while his page there is open.
  const findBrowser = () => server.db.one('SELECT browser FROM class_session WHERE token = ?', earlier.session)
  const taughtAt = findBrowser()
  // He looks who is there while he teaches on the laptop.
  await dataOf(tablet, 'POST /session/start', { sessionCode: code })
  expect(findBrowser()).toEqual(taughtAt)
  pass(TEN_MINUTES)
  await board('POST /login/logout')
  pass(TEN_MINUTES)
  // He connected while she had learners, which left his time of teaching as it was. Her leaving
  // alone therefore doesn't make him the later one.
  expect(await areLedOn()).toEqual(STAYED)
  await dataOf(laptop, 'POST /session/start', { sessionCode: code })
  expect(await areLedOn()).toEqual(LED_ON)
  expect((await joinClass()).map(({ sessionCode }) => sessionCode)).toEqual([code, code])
})

test('a teacher who signs out and in again finds the class and its poll, whoever opens a page elsewhere meanwhile', async () => {
  const server = await startTestServer()
  const { board, session, laptop, openPage, askPoll, pass, areLedOn } = await startWithColleague(server)
  const earlier = await openPage(laptop)
  server.wait(TEN_MINUTES)
  await askPoll()
  await board('POST /login/logout')
  // Had this page counted as teaching, her session would end here, since signing out makes her
  // count as long gone.
  await openPage(laptop, undefined, 'any')
  pass(TEN_MINUTES)
  await board('POST /login/submit', { userId: 'teacher', password: PASSWORD })
  expect((await openPage(board, 'MATH5', 'any')).session).toBe(session)
  // Now he has taught later than she has, yet her learners stay because she is back and no longer
  // counts as away.
  await askPoll(laptop, earlier.session)
  pass(TEN_MINUTES)
  expect(await areLedOn()).toEqual(STAYED)
})

test('a poll that its teacher has left running ends after two hours, and not while a page of hers is open', async () => {
  const server = await startTestServer()
  const { page, session, learners, openPage, close, askPoll, pass } = await startWithColleague(server)
  await askPoll()
  await close(page, session)
  const home = await openPage(await server.signIn('teacher'), 'MATH5', 'any')
  const [{ bus, heard }] = learners
  const hours = async (count: number) => {
    // Should the absence not be noted yet, this round does it, so that the hours count from here.
    pass(0)
    pass(count * 60 * 60_000)
    await bus.confirm()
    return heard.some(({ body }) => body.type === 'pollStop')
  }
  expect(await hours(3)).toBe(false)
  await close(home, session)
  // No more time is needed: her absence dates from the closing of the first page, three hours ago,
  // and only the page at home held the poll.
  expect(await hours(0)).toBe(true)
})

test('a running test keeps its learners until it has ended, also when a colleague has taken the board', async () => {
  const server = await startTestServer()
  const { board, session, classId, openPage, pass, areLedOn } = await startWithColleague(server)
  const wish = { assessmentId: demoAssessmentId(server.db), sectionId: classId }
  const started = await dataOf<{ assessmentToken: string }>(board, 'POST /assessmentEngine/startAssessment', wish)
  const delivery = { ...started, sessionToken: session }
  await dataOf(board, 'POST /assessmentEngine/bindAssessmentTokenToSession', delivery)
  server.wait(1000)
  await board('POST /login/submit', { userId: 'teacher2', password: PASSWORD })
  // His page takes over the board's browser, so she counts as gone at once; only the running test
  // holds her session.
  await openPage(board)
  pass(TEN_MINUTES)
  expect(await areLedOn()).toEqual(STAYED)
  const { assessmentToken } = started
  await dataOf(await server.signIn('teacher'), 'POST /assessmentEngine/stopAssessment', { assessmentToken })
  // Her absence was over long before, so the first round after the test's end leads the learners
  // on.
  pass(0)
  expect(await areLedOn()).toEqual(LED_ON)
})

test.each([
  ['goes on to her next class', 'has taught it later', true, LED_ON],
  ['goes on to her next class', 'has only connected it', false, STAYED],
  ['goes on to Open Class', 'has taught it later', true, LED_ON],
  ['ends the session', 'has taught it later', true, STAYED],
])('where a teacher %s and a colleague %s, her learners do as she means', async (act, _, isTaught, led) => {
  const server = await startTestServer()
  const { board, session: sessionToken, laptop, isOver, openPage, askPoll, areLedOn } = await startWithColleague(server)
  const own = await openPage(laptop)
  server.wait(TEN_MINUTES)
  if (isTaught) await askPoll(laptop, own.session)
  // When she connects the class again below, her learners are still there, so her time of teaching
  // stays. Otherwise she would be the later one, and they wouldn't go to the colleague.
  server.wait(1000)
  // The class's window, in which she changes it, connects it once more.
  await dataOf(board, 'POST /session/start', { sessionCode: 'MATH5' })
  if (act === 'goes on to her next class')
    await dataOf(board, 'POST /session/start', await dataOf(board, 'POST /session/create'))
  else await dataOf(board, 'POST /session/stop', { sessionToken, isChange: act === 'goes on to Open Class' })
  // The session ends in each case; what differs is whether its learners are told that a colleague
  // goes on.
  expect([isOver(), await areLedOn()]).toEqual([true, led])
})

test('a colleague’s window names who has the class, and takes it over; nobody else can', async () => {
  const server = await startTestServer()
  const { board, session, laptop, isOver, openPage, joinClass, askPoll, areLedOn } = await startWithColleague(server)
  const find = (ask: Ask) => dataOf<object>(ask, 'POST /session/findColleague')
  expect(await find(board)).toEqual({})
  await openPage(laptop)
  await askPoll()
  expect(await find(laptop)).toMatchObject({ sessionToken: session, teacherName: 'Maya Lindqvist', isPolling: true })
  const stranger = await server.signIn('publisher')
  expect(await find(stranger)).toEqual({})
  // Knowing the session's token isn't enough: the class goes on as before.
  await dataOf(stranger, 'POST /session/takeOver', { sessionToken: session })
  expect(isOver()).toBe(false)
  await dataOf(laptop, 'POST /session/takeOver', { sessionToken: session })
  expect([isOver(), await areLedOn(), await find(laptop)]).toEqual([true, LED_ON, {}])

  // The learners have to be with him before she connects, so that her page counts as a look and he
  // remains the one who has the class.
  await joinClass()
  await openPage(board, 'MATH5')
  expect(await find(laptop)).toEqual({})
  expect(await find(board)).toMatchObject({ teacherName: 'Ravi Moreau' })
})
