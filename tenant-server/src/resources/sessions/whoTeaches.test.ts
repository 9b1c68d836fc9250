import { expect, test, vi } from 'vitest'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import type { StudentStart } from '../../../contract/assessmentEngine.ts'
import { SESSION_REFUSALS } from '../../../contract/sessions.ts'
import { attend, join, openBus, readCollaborationToken, startClass } from '../../bus/testBus.ts'
import { startTestServer, type TestServer } from '../../testServer.ts'
import { dataOf, demoAssessmentId } from '../assessments/testAssessments.ts'
import { addTeacher } from '../classes/teachers.ts'
import { endAbsences, LONG_ABSENCE, SHORT_ABSENCE } from './whoTeaches.ts'

const idOf = ({ db }: TestServer, login: string) =>
  db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!.id

/** The teacher's class with Amara and Maya in it, and a colleague whose page comes and goes. */
async function startWithColleague(server: TestServer) {
  const room = await startClass(server)
  const { id: classId } = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  addTeacher(server.db, classId, idOf(server, 'teacher2'))
  const { code } = server.db.one<{ code: string }>('SELECT code FROM co_teacher_code WHERE class_id = ?', classId)!
  const colleague = await server.signIn('teacher2')
  /** Connects the class, unless only the page opens again: then the class that he connected earlier is still there. */
  const openBoard = async (isReopened = false) => {
    await colleague('POST /session/start', { sessionCode: code, spare: isReopened ? 'any' : undefined })
    const { sessionToken, userToken } = await join(colleague, { userName: '', mode: 'presenter', sessionCode: code })
    const board = await openBus(server, { collaborationToken: await readCollaborationToken(colleague) }, { userToken })
    board.listen(`${sessionToken}.presenter`)
    await board.bus.confirm()
    return { ...board, session: sessionToken }
  }
  const learners = [
    await attend(server, await server.signIn('student1'), { userName: '' }),
    await attend(server, server.visitor(), { userName: 'Maya' }),
  ] as const
  /** What each learner's page is told when it opens again, or wakes. */
  const rejoin = async (isOpening = true) => {
    const answers = learners.map(({ ask, userToken }) => ask('POST /session/rejoin', { userToken, isOpening }))
    return (await Promise.all(answers)).map(({ status, errorMsgKeys }) => errorMsgKeys?.[0] ?? status)
  }
  const closeAll = async ({ bus }: Pick<typeof room.page, 'bus'>, session: string) => {
    bus.close()
    await vi.waitFor(() => expect(server.bus.isAttended(`${session}.presenter`)).toBe(false))
  }
  const askPoll = async (ask = room.teacher, sessionToken = room.session) => {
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
  return { ...room, classId, code, colleague, learners, openBoard, rejoin, closeAll, askPoll, hearNext }
}

test('a session that its teacher has left open keeps no student from the colleague who comes next', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const { page, session, code, learners, openBoard, rejoin, closeAll } = await startWithColleague(server)
  const joinByKnownCode = () =>
    Promise.all(
      learners.map(async ({ ask }, index) => (await join(ask, { userName: index ? 'Maya' : '' })).sessionCode),
    )
  server.wait(60_000)
  await closeAll(page, session)
  expect(await rejoin()).toEqual([200, 200])
  server.wait(60_000)
  await openBoard()
  const { notActive } = SESSION_REFUSALS
  expect([await rejoin(false), await rejoin()]).toEqual([
    [200, 200],
    [notActive, notActive],
  ])
  expect(await joinByKnownCode()).toEqual([code, code])
})

test('half a class waits for its teacher, who is away for a while, beside the colleague with the other half', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const room = await startWithColleague(server)
  const { page, session, code, colleague, learners, openBoard, rejoin, closeAll, askPoll } = room
  const board = await openBoard()
  await attend(server, server.visitor(), { userName: 'Noor', sessionCode: code })
  server.wait(60_000)
  await closeAll(page, session)
  server.wait(60_000)
  await askPoll(colleague, board.session)
  expect(await rejoin()).toEqual([200, 200])
  server.wait(SHORT_ABSENCE)
  expect(await rejoin()).toEqual(learners.map(() => SESSION_REFUSALS.notActive))
})

test('a learner whose teacher has gone stays in a running test until it is finished', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const room = await startWithColleague(server)
  const { teacher, page, session, classId, learners, openBoard, rejoin, closeAll } = room
  const wish = { assessmentId: demoAssessmentId(server.db), sectionId: classId }
  const started = await dataOf(teacher, 'POST /assessmentEngine/startAssessment', wish)
  const delivery = { ...started, sessionToken: session }
  await dataOf(teacher, 'POST /assessmentEngine/bindAssessmentTokenToSession', delivery)
  const [{ ask, userToken }] = learners
  const sitting = await dataOf<StudentStart>(ask, 'POST /assessmentEngine/startStudentAssessment', {
    ...started,
    userToken,
  })
  await closeAll(page, session)
  server.wait(SHORT_ABSENCE)
  await openBoard()
  expect(await rejoin()).toEqual([200, 200])
  await dataOf(ask, 'POST /assessmentEngine/finishAssessment', { ...sitting, userToken })
  expect(await rejoin()).toEqual([SESSION_REFUSALS.notActive, 200])
})

test('a colleague whose page only opens takes no learners along, however long their teacher is away, until he teaches', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const room = await startWithColleague(server)
  const { page, session, colleague, openBoard, closeAll, askPoll, hearNext } = room
  const morning = await openBoard()
  await closeAll(morning, morning.session)
  server.wait(60_000)
  await askPoll()
  await closeAll(page, session)
  server.wait(60_000)
  await openBoard(true)
  expect(await hearNext(2 * SHORT_ABSENCE)).toEqual([[], []])
  await askPoll(colleague, morning.session)
  expect(await hearNext()).toEqual([['teacherGone'], ['teacherGone']])
})

test.each(['connects the class', 'asks something in the class that his learners of the morning have left'])(
  'learners leave the poll of a teacher who has just gone for the colleague who %s',
  async (act) => {
    const server = await startTestServer({ leaveTime: 1 })
    const room = await startWithColleague(server)
    const { page, session, code, colleague, openBoard, rejoin, closeAll, askPoll, hearNext } = room
    const earlier = act === 'connects the class' ? undefined : await openBoard()
    if (earlier) {
      const learner = await attend(server, server.visitor(), { userName: 'Noor', sessionCode: code })
      learner.bus.close()
      const address = `${earlier.session}.user.${learner.userToken}`
      await vi.waitFor(() => expect(server.bus.isAttended(address)).toBe(false))
    }
    server.wait(60_000)
    await askPoll()
    await closeAll(page, session)
    // She may only have gone to her next page.
    expect(await hearNext()).toEqual([[], []])
    server.wait(60_000)
    if (earlier) await askPoll(colleague, earlier.session)
    else await openBoard()
    const { notActive } = SESSION_REFUSALS
    expect(await rejoin()).toEqual([notActive, notActive])
  },
)

test('a poll to which nobody comes back ends, and has what is written handed in, also when the server was down meanwhile', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const { page, session, closeAll, askPoll, hearNext } = await startWithColleague(server)
  await askPoll()
  expect(await hearNext(2 * LONG_ABSENCE)).toEqual([[], []])
  await closeAll(page, session)
  server.db.run('UPDATE class_session SET left_at = 0')
  expect(await hearNext()).toEqual([[], []])
  expect(await hearNext(LONG_ABSENCE)).toEqual([
    ['teacherGone', 'pollStop'],
    ['teacherGone', 'pollStop'],
  ])
  expect(await hearNext(60_000)).toEqual([[], []])
})

test.each([
  ['open', 'connects the class'],
  ['closed', 'connects the class'],
  ['closed', 'had taught it earlier, and only opens his page'],
])(
  'learners leave the poll of a teacher who signs out beside her %s page at once for the colleague who %s',
  async (was, comes) => {
    const server = await startTestServer({ leaveTime: 1 })
    const { teacher, page, session, learners, openBoard, askPoll, closeAll } = await startWithColleague(server)
    const isBack = comes !== 'connects the class'
    if (isBack) {
      const earlier = await openBoard()
      await closeAll(earlier, earlier.session)
      server.wait(2 * SHORT_ABSENCE)
    }
    await askPoll()
    server.wait(60_000)
    if (was === 'closed') await closeAll(page, session)
    await teacher('POST /login/logout')
    await openBoard(isBack)
    for (const { heard } of learners)
      await vi.waitFor(() => expect(heard.map(({ body }) => body.type)).toEqual(['questionStart', 'teacherGone']))
  },
)
