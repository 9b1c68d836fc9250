import { expect, test, vi } from 'vitest'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import type { StudentStart } from '../../../contract/assessmentEngine.ts'
import { SESSION_REFUSALS } from '../../../contract/sessions.ts'
import { attend, join, openBus, readCollaborationToken, startClass } from '../../bus/testBus.ts'
import { type Ask, PASSWORD, startTestServer, type TestServer } from '../../testServer.ts'
import { dataOf, demoAssessmentId } from '../assessments/testAssessments.ts'
import { addTeacher } from '../classes/teachers.ts'
import { endAbsences, LONG_ABSENCE, SHORT_ABSENCE } from './whoTeaches.ts'

const idOf = ({ db }: TestServer, login: string) =>
  db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!.id

/** The teacher's class with Amara and Maya in it, taught at the board, and a colleague with a laptop. */
async function startWithColleague(server: TestServer) {
  const { teacher: board, ...room } = await startClass(server)
  const { id: classId } = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  addTeacher(server.db, classId, idOf(server, 'teacher2'))
  const { code } = server.db.one<{ code: string }>('SELECT code FROM co_teacher_code WHERE class_id = ?', classId)!
  const laptop = await server.signIn('teacher2')
  /** Opens a teacher's page, which goes on with the class that the teacher had, or connects it. */
  const openPage = async (ask: Ask, sessionCode = code, spare?: 'any') => {
    await ask('POST /session/start', { sessionCode, spare })
    const { sessionToken, userToken } = await join(ask, { userName: '', mode: 'presenter', sessionCode })
    const page = await openBus(server, { collaborationToken: await readCollaborationToken(ask) }, { userToken })
    page.listen(`${sessionToken}.presenter`)
    await page.bus.confirm()
    return { ...page, session: sessionToken }
  }
  const phones = [await server.signIn('student1'), server.visitor()] as const
  /** By the code that all know. */
  const joinClass = async () =>
    [await attend(server, phones[0], { userName: '' }), await attend(server, phones[1], { userName: 'Maya' })] as const
  const learners = await joinClass()
  /** What each learner's page is told when it opens again, or wakes. */
  const rejoin = async (isOpening = true) => {
    const answers = learners.map(({ ask, userToken }) => ask('POST /session/rejoin', { userToken, isOpening }))
    return (await Promise.all(answers)).map(({ status, errorMsgKeys }) => errorMsgKeys?.[0] ?? status)
  }
  const close = async ({ bus }: Pick<typeof room.page, 'bus'>, session: string) => {
    const count = () => server.bus.isHeard(`${session}.presenter`)
    bus.close()
    await vi.waitFor(() => expect(count()).toBe(false))
  }
  const askPoll = async (ask = board, sessionToken = room.session) => {
    const pollQuestion = { sessionToken, activityType: { id: POLL_KINDS.text.typeId } }
    await dataOf(ask, 'POST /poll/startPollQuestion', { pollQuestion })
  }
  /** What the learners' open pages are told in the next minute. */
  const hearNext = async (milliseconds = 0) => {
    for (const { heard } of learners) heard.length = 0
    server.wait(milliseconds)
    endAbsences({ ...server, now: server.now() })
    await Promise.all(learners.map(({ bus }) => bus.confirm()))
    return learners.map(({ heard }) => heard.map(({ body }) => body.type))
  }
  return { ...room, board, classId, code, laptop, learners, openPage, joinClass, rejoin, close, askPoll, hearNext }
}

const TEN_MINUTES = 2 * SHORT_ABSENCE
const { notActive } = SESSION_REFUSALS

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
    const turns = [
      { login: 'teacher2', session: earlier.session, code },
      { login: 'teacher', session: room.session, code: 'MATH5' },
      { login: 'teacher2', session: earlier.session, code },
    ]
    let [current, learners, open] = [room.session, room.learners, page]
    for (const next of turns) {
      server.wait(TEN_MINUTES)
      await askPoll(board, current)
      if (end === 'signs out') await board('POST /login/logout')
      if (end === 'quits') open.bus.close()
      await board('POST /login/submit', { userId: next.login, password: PASSWORD })
      open = await openPage(board, next.code, 'any')
      for (const { heard } of learners)
        await vi.waitFor(() => expect(heard.map(({ body }) => body.type)).toContain('teacherGone'))
      learners = await joinClass()
      expect(learners.map(({ sessionToken }) => sessionToken)).toEqual([next.session, next.session])
      current = next.session
    }
  },
)

test.each([
  ['polls it', 'has signed out at the board', 0],
  ['presents a lesson to it', 'has been away for five minutes', SHORT_ABSENCE],
])('half a class goes to the colleague who %s on his laptop once its teacher %s', async (act, _, absence) => {
  const server = await startTestServer()
  const room = await startWithColleague(server)
  const { board, page, classId, laptop, code, openPage, joinClass, rejoin, askPoll, hearNext } = room
  const own = await openPage(laptop)
  await openPage(await server.signIn('teacher'), 'MATH5', 'any')
  server.wait(TEN_MINUTES)
  page.bus.close()
  await vi.waitFor(() => expect(server.db.one('SELECT 1 FROM class_session WHERE left_at > 0')).toBeDefined())
  server.wait(25_000)
  if (act === 'polls it') await askPoll(laptop, own.session)
  else {
    await dataOf(laptop, 'POST /lesson/saveLesson', { id: 'angles', name: 'Angles', cards: [] })
    await dataOf(laptop, 'POST /classroom/session/prepareLesson', { id: 'angles', classId })
  }
  expect([await hearNext(), await rejoin()]).toEqual([
    [[], []],
    [200, 200],
  ])
  if (absence) expect(await hearNext(absence)).toEqual([['teacherGone'], ['teacherGone']])
  else await board('POST /login/logout')
  expect([await rejoin(false), await rejoin()]).toEqual([
    [200, 200],
    [notActive, notActive],
  ])
  expect((await joinClass()).map(({ sessionCode }) => sessionCode)).toEqual([code, code])
})

test('who opens the class on a laptop gets the learners of a colleague who has signed out, and their own code leads there', async () => {
  const server = await startTestServer()
  const { board, code, laptop, openPage, joinClass, rejoin, hearNext } = await startWithColleague(server)
  const earlier = await openPage(laptop)
  const tablet = await server.signIn('teacher2')
  await openPage(tablet, code, 'any')
  const findBrowser = () => server.db.one('SELECT browser FROM class_session WHERE token = ?', earlier.session)
  const taughtAt = findBrowser()
  // He looks who is there while he teaches on the laptop.
  await dataOf(tablet, 'POST /session/start', { sessionCode: code })
  expect(findBrowser()).toEqual(taughtAt)
  server.wait(TEN_MINUTES)
  await board('POST /login/logout')
  expect([await hearNext(), await rejoin()]).toEqual([
    [[], []],
    [200, 200],
  ])
  await dataOf(laptop, 'POST /session/start', { sessionCode: code })
  expect(await rejoin()).toEqual([notActive, notActive])
  expect((await joinClass()).map(({ sessionCode }) => sessionCode)).toEqual([code, code])
})

test('who connects the class in the staff room while a colleague teaches it gets nobody as she signs out, however often he looks', async () => {
  const server = await startTestServer()
  const { board, code, laptop, openPage, rejoin, hearNext } = await startWithColleague(server)
  await openPage(laptop)
  await dataOf(laptop, 'POST /session/start', { sessionCode: code })
  await board('POST /login/logout')
  expect([await hearNext(), await rejoin()]).toEqual([
    [[], []],
    [200, 200],
  ])
})

test('a teacher who signs out and in again finds the class and its poll, whoever opens a page elsewhere meanwhile', async () => {
  const server = await startTestServer()
  const { board, session, laptop, openPage, rejoin, close, askPoll, hearNext } = await startWithColleague(server)
  const earlier = await openPage(laptop)
  await close(earlier, earlier.session)
  server.wait(TEN_MINUTES)
  await askPoll()
  await board('POST /login/logout')
  await openPage(laptop, undefined, 'any')
  expect(await hearNext(TEN_MINUTES)).toEqual([[], []])
  await board('POST /login/submit', { userId: 'teacher', password: PASSWORD })
  expect((await openPage(board, 'MATH5', 'any')).session).toBe(session)
  await askPoll(laptop, earlier.session)
  expect([await hearNext(LONG_ABSENCE), await rejoin()]).toEqual([
    [[], []],
    [200, 200],
  ])
})

test('a phone that has slept while the teachers changed is led on as it wakes', async () => {
  const server = await startTestServer()
  const { board, session, learners, openPage } = await startWithColleague(server)
  const [phone] = learners
  phone.bus.close()
  await board('POST /login/submit', { userId: 'teacher2', password: PASSWORD })
  await openPage(board)
  const { bus, heard, listen } = await openBus(server, phone)
  listen(`${session}.user.${phone.userToken}`)
  await bus.confirm()
  expect(heard.map(({ body }) => body.type)).toEqual(['teacherGone'])
})

test('a learner whose teacher has gone stays in a running test until it is finished', async () => {
  const server = await startTestServer()
  const { board, session, classId, learners, openPage, rejoin } = await startWithColleague(server)
  const wish = { assessmentId: demoAssessmentId(server.db), sectionId: classId }
  const started = await dataOf(board, 'POST /assessmentEngine/startAssessment', wish)
  const delivery = { ...started, sessionToken: session }
  await dataOf(board, 'POST /assessmentEngine/bindAssessmentTokenToSession', delivery)
  const [{ ask, userToken }] = learners
  const sitting = await dataOf<StudentStart>(ask, 'POST /assessmentEngine/startStudentAssessment', {
    ...started,
    userToken,
  })
  await board('POST /login/submit', { userId: 'teacher2', password: PASSWORD })
  await openPage(board)
  expect(await rejoin()).toEqual([200, 200])
  await dataOf(ask, 'POST /assessmentEngine/finishAssessment', { ...sitting, userToken })
  expect(await rejoin()).toEqual([notActive, 200])
})

test('a poll to which nobody comes back ends, and has what is written handed in, also when the server was down meanwhile', async () => {
  const server = await startTestServer()
  const { askPoll, hearNext } = await startWithColleague(server)
  await askPoll()
  expect(await hearNext(2 * LONG_ABSENCE)).toEqual([[], []])
  server.bus.cut(({ user }) => user?.id === idOf(server, 'teacher'))
  expect(await hearNext(LONG_ABSENCE)).toEqual([[], []])
  expect(await hearNext(LONG_ABSENCE)).toEqual([
    ['teacherGone', 'pollStop'],
    ['teacherGone', 'pollStop'],
  ])
  expect(await hearNext(60_000)).toEqual([[], []])
})
