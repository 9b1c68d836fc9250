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
  const openBoard = async () => {
    await colleague('POST /session/start', { sessionCode: code })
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
  const askPoll = async () => {
    const pollQuestion = { sessionToken: room.session, activityType: { id: POLL_KINDS.text.typeId } }
    await dataOf(room.teacher, 'POST /poll/startPollQuestion', { pollQuestion })
  }
  /** What the learners' open pages are told in the next minute. */
  const hearNext = async (milliseconds = 0) => {
    for (const { heard } of learners) heard.length = 0
    server.wait(milliseconds)
    endAbsences({ ...server, now: server.now() })
    await Promise.all(learners.map(({ bus }) => bus.confirm()))
    return learners.map(({ heard }) => heard.map(({ body }) => body.type))
  }
  return { ...room, classId, code, learners, openBoard, rejoin, closeAll, askPoll, hearNext }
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
  const { page, session, learners, openBoard, rejoin, closeAll } = await startWithColleague(server)
  server.wait(1)
  const board = await openBoard()
  expect(await rejoin()).toEqual([200, 200])
  server.wait(60_000)
  await closeAll(page, session)
  expect(await rejoin()).toEqual([200, 200])
  // The whole school may have lost its network.
  await closeAll(board, board.session)
  server.wait(60_000)
  await openBoard()
  expect(await rejoin()).toEqual([200, 200])
  server.wait(SHORT_ABSENCE)
  expect(await rejoin()).toEqual(learners.map(() => SESSION_REFUSALS.notActive))
})

test('a learner stays with a teacher who came after the colleague, and in a running test until it is finished', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const room = await startWithColleague(server)
  const { teacher, page, proofs, session, classId, learners, openBoard, rejoin, closeAll } = room
  await openBoard()
  await closeAll(page, session)
  server.wait(SHORT_ABSENCE)
  const back = await openBus(server, ...proofs)
  back.listen(`${session}.presenter`)
  await back.bus.confirm()
  await closeAll(back, session)
  server.wait(SHORT_ABSENCE)
  expect(await rejoin()).toEqual([200, 200])

  const wish = { assessmentId: demoAssessmentId(server.db), sectionId: classId }
  const started = await dataOf(teacher, 'POST /assessmentEngine/startAssessment', wish)
  const delivery = { ...started, sessionToken: session }
  await dataOf(teacher, 'POST /assessmentEngine/bindAssessmentTokenToSession', delivery)
  const [{ ask, userToken }] = learners
  const sitting = await dataOf<StudentStart>(ask, 'POST /assessmentEngine/startStudentAssessment', {
    ...started,
    userToken,
  })
  server.db.run('UPDATE class_session SET taught_at = 0 WHERE token = ?', session)
  expect(await rejoin()).toEqual([200, 200])
  await dataOf(ask, 'POST /assessmentEngine/finishAssessment', { ...sitting, userToken })
  expect(await rejoin()).toEqual([SESSION_REFUSALS.notActive, 200])
})

test('learners with an open page are told of the colleague who has come, and keep a poll until its teacher is away for long', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const { page, session, learners, openBoard, closeAll, askPoll, hearNext } = await startWithColleague(server)
  await askPoll()
  server.wait(60_000)
  await closeAll(page, session)
  expect(await hearNext(60_000)).toEqual([[], []])
  const board = await openBoard()
  expect(await hearNext(60_000)).toEqual([[], []])
  expect(await hearNext(SHORT_ABSENCE)).toEqual([['teacherGone'], ['teacherGone']])
  await closeAll(board, board.session)
  expect(await hearNext()).toEqual([[], []])

  server.db.run("UPDATE poll SET status = 'STOPPED'")
  await openBoard()
  await Promise.all(learners.map(({ bus }) => bus.confirm()))
  expect(learners.map(({ heard }) => heard.map(({ body }) => body.type))).toEqual([['teacherGone'], ['teacherGone']])
})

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

test.each(['open', 'closed'])(
  'learners leave the poll of a teacher who signs out beside her %s page for the colleague at once',
  async (was) => {
    const server = await startTestServer({ leaveTime: 1 })
    const { teacher, page, session, learners, openBoard, askPoll, closeAll } = await startWithColleague(server)
    await askPoll()
    server.wait(60_000)
    if (was === 'closed') await closeAll(page, session)
    await teacher('POST /login/logout')
    await openBoard()
    for (const { heard } of learners)
      await vi.waitFor(() => expect(heard.map(({ body }) => body.type)).toEqual(['questionStart', 'teacherGone']))
  },
)
