// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { attend, join } from '#tenant-server/src/bus/testBus.ts'
import { unpackRecord } from '#tenant-server/src/codec/unpackText.ts'
import type { Presentation } from '../../page/Presentation.ts'
import type { Deliveries, Polls } from '../activityServices.ts'
import type { QuestionResponse, QuestionSession } from '../sessionRecords.ts'
import type { ManagerParams } from './PresenterSessionManager.ts'
// Each test loads the page anew. The first time may take a busy machine longer than a test has.
import '../testSession.ts'
import './PresenterSessionManager.ts'

/**
 * The options' ids equal their texts, so a check can tell an option by its id even after its text
 * has changed. One test below expects the texts "one" and "two" to have become "A" and "B" once
 * the poll is the session's activity.
 */
const POLL = {
  id: 'poll',
  startTime: 1,
  activityType: { id: QUESTION_TYPES.MULTIPLE_CHOICE.id },
  activityOptions: ['one', 'two'].map((id) => ({ id, optionText: id })),
}

/** The demo teacher's page with Maths 5B, in which Dana and Elias take part. Polls and deliveries only answer. */
async function present(params: ManagerParams = {}) {
  // The connection, the stores and the services are module-level objects that would otherwise
  // carry over from one test to the next. After the reset, modules must be imported dynamically,
  // as below: a static import would hand out an instance from before the reset, which the manager
  // under test doesn't share.
  vi.resetModules()
  const page = await (await import('../testSession.ts')).openSessionPage('teacher')
  const { PresenterSessionManager } = await import('./PresenterSessionManager.ts')
  const { ClassroomSessionService: service } = await import('../ClassroomSessionService.ts')
  const { server } = page
  // Stands in for the poll service's memory: what was last passed to updatePollRecord is what
  // getActivePoll returns.
  let active: QuestionSession | undefined
  const polls = {
    findPollsByLesson: vi.fn(async (): Promise<QuestionSession[]> => []),
    getPollResponses: async () => [],
    findPollById: vi.fn(async (): Promise<QuestionSession> => POLL),
    findPollResponse: vi.fn<Polls['findPollResponse']>(),
    stopPoll: async () => {},
    getActivePoll: () => active,
    updatePollRecord: (poll: QuestionSession) => {
      active = poll
    },
    startMultipleChoice: vi.fn(async () => POLL),
    joinMasterPoll() {},
    stopMasterPoll() {},
    setCurrentLessonId() {},
    setCurrentCard: vi.fn(),
  }
  // An assessment gets the token "token" unless a test puts another startAssessment in place. The
  // two spies let tests check the binding to the session and the stop.
  const deliveries = {
    startAssessment: async () => ({ assessmentToken: 'token' }),
    bindAssessmentTokenToSession: vi.fn(async () => {}),
    stopAssessment: vi.fn(async () => {}),
  }
  // The manager looks the loaders up on this shared object whenever it needs a service, so
  // overwriting its properties is enough. It has to happen before a manager opens, and on the
  // object from the same module registry.
  Object.assign((await import('../activityServices.ts')).activityServices, {
    polls: async () => polls as unknown as Polls,
    deliveries: async () => deliveries as unknown as Deliveries,
  })
  // ready resolves to false rather than rejecting when no session can be opened, so a test may
  // open a page that is bound to fail and then read its failure. Destroying a manager leaves the
  // session running, which lets pages opened later in a test find it.
  const open = async (more: ManagerParams) => {
    const manager = new PresenterSessionManager(more)
    onTestFinished(() => manager.destroy())
    await manager.ready
    return manager
  }
  const classId = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!.id
  const manager = await open({ sessionType: 'section', sessionParam: classId, ...params })
  const dana = await attend(server, server.visitor(), { userName: 'Dana' })
  const elias = await attend(server, server.visitor(), { userName: 'Elias' })
  // The students join after the manager is ready, so it learns of them through messages. Without
  // this wait a test could begin with an empty list of students.
  await expect.poll(() => manager.getConnectedStudents()).toHaveLength(2)
  /** Says something to the presenters as the school would. */
  const tell = (type: string, data: object) =>
    manager.transmitters.presenter!.channel!.notifyMessageHandlers({ type, data }, undefined, '')
  return { ...page, manager, open, service, polls, deliveries, dana, elias, tell }
}

const typesOf = ({ heard }: { heard: { body: { type: string } }[] }) => heard.map(({ body }) => body.type)

test('a card reaches its group alone, whole and without the teacher’s notes or address', async () => {
  const { manager, dana, elias } = await present()
  const styles = { backgroundImage: `url(${location.origin}/fundara/resource/1)` }
  // Dana is addressed through her group and with isWhole set, Elias by himself and without it.
  // Hence the two forms checked below: a packed record that follows a "heavy" message, and plain
  // data marked as slim.
  await manager.shareCard({ id: 'card', notes: 'The answer is 7', styles }, [{ id: dana.userGroups[0]! }], [], true)
  await manager.shareCard({ id: 'next' }, [], [elias])
  // The checks below read what was heard at once and don't poll, so both connections are confirmed
  // first.
  await Promise.all([dana.bus.confirm(), elias.bus.confirm()])
  expect(typesOf(dana)).toEqual(['heavy', 'showCard'])
  // The notes are gone, and the image's address has lost its origin, so that it starts at the
  // path.
  expect(unpackRecord(dana.heard[1]!.body.data)).toEqual({
    id: 'card',
    styles: { backgroundImage: 'url(/fundara/resource/1)' },
  })
  expect(elias.heard).toMatchObject([{ body: { type: 'showCard', data: { id: 'next', slim: true } } }])
})

test('a grouping that is saved during the lesson can be sent to at once', async () => {
  const { manager, client, server } = await present()
  const sectionId = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!.id
  // Nothing here asks the manager to refresh. The new grouping has to reach its sectionInfo
  // through what the session tells it.
  await client.post('studentGrouping/save', { sectionId, name: 'Today', studentGroups: [{ name: 'Readers' }] })
  await expect.poll(() => manager.state.sectionInfo?.grouping.map(({ name }) => name)).toContain('Today')
})

test('a student’s device that poses as a handset can be removed like any other', async () => {
  const { manager, dana } = await present()
  // isHandset goes by the device type alone, and a handset is removed through ConnectedUserStore,
  // which throws for an id without a name. The "disconnect" expected at Dana's device comes about
  // only if her entry in the list doesn't count as a handset, whatever type she claims on joining.
  await join(dana.ask, { userName: 'Dana', mode: 'learner', deviceType: 'roskelq' })
  await manager.refreshConnectedStudents()
  await manager.disconnectStudent(manager.getConnectedStudents().find(({ userToken }) => userToken === dana.userToken)!)
  await expect.poll(() => typesOf(dana)).toEqual(['disconnect'])
})

test('a card that can’t be sent is tried five times, three seconds apart', async () => {
  const { manager, service } = await present()
  const send = vi.spyOn(service, 'sendMessageToLearner').mockRejectedValue('NotConnected')
  // Only setTimeout is faked, so that the pauses between attempts can be skipped while other
  // timers keep real time.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const outcome = vi.fn()
  // Not awaited here, since the promise settles only after the clock has been moved on.
  manager.shareCard({ id: 'card' }).catch(outcome)
  // Attempts fall at 0, 3, 6, 9 and 12 seconds. The fifth is followed by a pause too, so at 14.9
  // seconds there have been five calls and still no outcome; the rejection comes at 15 seconds.
  await vi.advanceTimersByTimeAsync(14_900)
  expect([send.mock.calls.length, outcome.mock.calls]).toEqual([5, []])
  await vi.advanceTimersByTimeAsync(100)
  expect(outcome).toHaveBeenCalledWith('NotConnected')
})

test('a second device knows of the pause, and both hear when the session ends', async () => {
  const { manager, open, service, tell } = await present()
  await manager.pauseSession()
  // Joining names no class. The code, the pause and the section all have to come from the record
  // of the running session.
  const second = await open({ isJoining: true })
  expect(second.state).toMatchObject({ sessionCode: 'MATH5', paused: true, sectionInfo: { title: 'Maths 5B' } })
  await second.resumeSession()
  await expect.poll(() => manager.state.paused).toBe(false)
  // The second page ends its own state directly in stopSession, whereas the first one has to hear
  // of the end on its channels, hence the polling.
  await second.stopSession()
  await expect.poll(() => [manager.status, manager.state.sessionCode]).toEqual(['unavailable', ''])
  expect((await open({ isJoining: true })).failure).toBe('No class session is running.')
  // The state keeps its sectionId after the session is lost. retry builds the class from it and
  // sets isJoining to false, so a new session is opened although none is running.
  expect(await manager.retry()).toBe(true)
  tell('disconnect', { isTaughtOn: true })
  await expect.poll(() => manager.failure).toBe('Another teacher is running this class right now.')
  // An attempt that fails leaves the way back from the colleague.
  vi.spyOn(service, 'joinSession').mockRejectedValueOnce('NotConnected')
  // When opening fails, the manager passes its present isTaughtOn on to end(), so the flag stays
  // true although the latest reason is a lost connection.
  expect([await manager.retry(), manager.isTaughtOn]).toEqual([false, true])
})

test('a page that was opened without a class comes back to the one that it had', async () => {
  const { open } = await present()
  // No class is given in the parameters, so repeating them alone wouldn't name one. retry adds the
  // sectionId that the state has held since this page opened.
  const whiteboard = await open({})
  await whiteboard.stopSession()
  expect(await whiteboard.retry()).toBe(true)
  expect(whiteboard.state.sessionCode).toBe('MATH5')
})

test('a remote control that comes back joins what is presented by then, and else goes on with its own lesson', async () => {
  const { open, client, server } = await present()
  for (const id of ['former', 'next']) await client.post('lesson/saveLesson', { id, name: id, cards: [] })
  const phone = await open({ isRemote: true, lesson: { id: 'former' } })
  await phone.stopSession()
  // A remote control first looks for a presented lesson. Nothing is presented after the stop, so
  // it opens its former class again and presents its own lesson, "former".
  expect(await phone.retry()).toBe(true)
  expect(phone.state).toMatchObject({ sessionCode: 'MATH5', bluePrintLessonId: 'former' })

  const other = server.db.one<{ id: string }>("SELECT id FROM class WHERE code <> 'MATH5'")!.id
  await phone.stopSession()
  // Now the board presents "next" to another class. On its retry the phone finds that and merely
  // joins, which skips presenting its own lesson; otherwise "former" would replace "next" on the
  // board.
  const board = await open({ sessionType: 'section', sessionParam: other, lesson: { id: 'next' } })
  expect(await phone.retry()).toBe(true)
  expect(phone.state).toMatchObject({ sessionCode: board.state.sessionCode, bluePrintLessonId: 'next' })
})

test('whose class is deleted while she presents to it gets a session without one, on all her devices', async () => {
  const { manager, open, client } = await present()
  const { sectionId } = manager.state
  const second = await open({ sessionType: 'section', sessionParam: sectionId })
  await client.post('class/deleteClass', { classId: sectionId, coTeacherClass: false })
  await expect.poll(() => [manager.status, second.status]).toEqual(['unavailable', 'unavailable'])
  // Both pages still ask for the deleted class, but retry also sets mayLoseClass, so they get a
  // session without one. They retry one after the other, and the equal codes show that the second
  // takes up the first one's session instead of opening its own.
  expect([await manager.retry(), await second.retry()]).toEqual([true, true])
  expect([manager.status, manager.state.sectionId]).toEqual(['ready', undefined])
  expect(second.state.sessionCode).toBe(manager.state.sessionCode)
})

test('a page left over from another class joins the one that runs', async () => {
  const { manager, open, server } = await present()
  const other = server.db.one<{ id: string }>("SELECT id FROM class WHERE code <> 'MATH5'")!.id
  // This page asks for another class while Maths 5B is running. It gets the running session with
  // both its students, and the first page stays ready.
  const leftOver = await open({ sessionType: 'section', sessionParam: other })
  expect([leftOver.state.sessionCode, manager.status]).toEqual(['MATH5', 'ready'])
  expect(leftOver.getConnectedStudents()).toHaveLength(2)
})

test('after a lost connection it knows who has gone meanwhile, and that the session has ended', async () => {
  const { manager, server, dropBus } = await present()
  // After the drop the manager rejoins with its user token and reads the students anew. The longer
  // timeouts leave room for a real reconnection.
  await dropBus()
  await expect.poll(() => manager.getConnectedStudents(), { timeout: 15_000 }).toEqual([])
  expect(manager.status).toBe('ready')
  // Deleting the row directly sends no message. The manager can learn of the end only when its
  // next rejoin is refused, which it takes for a session that is gone rather than for a failure to
  // repeat.
  server.db.run('DELETE FROM class_session')
  await dropBus()
  await expect.poll(() => manager.status, { timeout: 15_000 }).toBe('unavailable')
})

test('answers wait for their poll’s look-up, stand in order of time, and go to no other poll', async () => {
  const { manager, polls, dana, elias, tell } = await present()
  const lookUp = withResolvers<QuestionSession>()
  // The look-up stays open until the test resolves it. Messages are handled in turn, so the start
  // of the poll holds up the answers that follow it.
  polls.findPollById.mockReturnValue(lookUp.promise)
  const answer = (id: string, responseTime: number, activityId = 'poll') =>
    tell('questionResponse', { id, activityId, from: dana.userToken, startTime: 1, responseTime })
  tell('questionStart', { id: 'poll', presenterVersion: '5.3.0' })
  answer('late', 9)
  answer('early', 2)
  answer('early', 2)
  answer('foreign', 3, 'earlier poll')
  // Four answers have queued up by now. The repeated "early" counts once, "foreign" names another
  // poll, and the remaining two are sorted by response time, 2 before 9, although "late" came
  // first.
  lookUp.resolve(POLL)
  await expect.poll(() => manager.state.sessionActivity?.responses?.map(({ id }) => id)).toEqual(['early', 'late'])
  const { unrespondedUsers = {}, activityOptions } = manager.state.sessionActivity!
  // Dana's answers carry her user token, which takes her off the list of those who haven't
  // responded. Elias remains.
  expect(Object.keys(unrespondedUsers)).toEqual([elias.userToken])
  expect([activityOptions?.map(({ optionText }) => optionText), manager.activityInProgress]).toEqual([['A', 'B'], true])

  tell('pollStop', { id: 'poll' })
  answer('after the stop', 20)
  // The manager reads the activity in turn, thus after the stop and the late answer have been
  // handled. It finds none, so there is nothing to stop, and the answer hasn't brought the poll
  // back.
  await manager.stopActivityForPoll()
  expect([manager.state.sessionActivity, manager.activityInProgress]).toEqual([null, false])
})

test('a poll that is asked just after the page has loaded waits until that is in its session', async () => {
  const { polls } = await present()
  const { PresenterSessionManager } = await import('./PresenterSessionManager.ts')
  // Built directly, because the open helper would wait for ready. The poll is requested while the
  // session is still being opened.
  const manager = new PresenterSessionManager({ isJoining: true })
  onTestFinished(() => manager.destroy())
  await manager.startPoll({ pollType: 'multiple', pollOptions: 3 }, { id: 'card' })
  expect(polls.startMultipleChoice).toHaveBeenCalledOnce()
})

test('a running poll is found again behind those that a colleague has asked on the lesson since', async () => {
  const { manager, open, polls } = await present()
  const { sessionToken } = manager.state
  // Each of the first two fails one condition: "stopped" no longer runs, and "running" belongs to
  // another session. The third has both the status STARTED and this session's token.
  polls.findPollsByLesson.mockResolvedValue([
    { ...POLL, id: 'stopped', status: 'STOPPED' },
    { ...POLL, id: 'running', status: 'STARTED', sessionToken: 'the colleague’s' },
    { ...POLL, status: 'STARTED', sessionToken },
  ])
  const second = await open({ isJoining: true })
  expect([second.state.sessionActivity?.id, second.activityInProgress]).toEqual(['poll', true])
})

test('a pause that waits for the school leaves the next poll alone', async () => {
  const { manager, service, tell, dropBus } = await present()
  tell('questionStart', { id: 'poll', presenterVersion: '5.3.0' })
  await expect.poll(() => manager.state.sessionActivity?.id).toBe('poll')
  const send = vi.spyOn(service, 'sendMessageToSession').mockRejectedValueOnce('NotConnected')
  const pausing = manager.pauseActivity()
  // The first attempt must have failed before the poll stops, or the check that precedes each
  // attempt would find the poll gone at once and nothing would be sent.
  await expect.poll(() => send.mock.calls).toHaveLength(1)
  tell('pollStop', { id: 'poll' })
  // Reconnecting sets off the next attempt. It checks whether the same poll is still the activity,
  // finds that it isn't and sends nothing, so the count stays at one and no pause is noted.
  await dropBus()
  await pausing
  expect([send.mock.calls.length, manager.state.paused]).toEqual([1, false])
})

test('drawings that come together are read together, and taken in the order in which they came', async () => {
  const { manager, polls, tell } = await present()
  tell('questionStart', { id: 'poll', presenterVersion: '5.3.0' })
  // These messages hold no answer, so each one has to be read from the poll service. All three get
  // the same response time, 5, so sorting by time can't decide their order.
  const drawings = ['first', 'second', 'third'].map((from) => {
    const { promise, resolve } = withResolvers<QuestionResponse>()
    polls.findPollResponse.mockReturnValueOnce(promise)
    tell('questionResponse', { id: from, activityId: 'poll', presenterVersion: '5.3.0' })
    return () => resolve({ id: from, activityId: 'poll', from, startTime: 1, responseTime: 5 })
  })
  // All three reads have started though none has finished: up to five run side by side, and a
  // sixth would wait for the first to be taken in.
  await expect.poll(() => polls.findPollResponse.mock.calls).toHaveLength(3)
  // The reads finish last to first. Each answer is taken in only after the one before it has been
  // settled, so the order of arrival holds.
  for (const arrive of drawings.toReversed()) arrive()
  const taken = () => manager.state.sessionActivity?.responses?.map(({ id }) => id)
  await expect.poll(taken).toEqual(['first', 'second', 'third'])
})

test('a drawing that is still being read holds up no stop, and joins the others on the poll’s card', async () => {
  const { manager, polls, dana, elias, tell } = await present()
  const { PollRecords } = await import('../../polls/service/PollRecords.ts')
  const records = new PollRecords()
  onTestFinished(records.keepUp())
  // Announces a drawing and returns the function that completes its reading, so that a test
  // decides when it arrives.
  const announce = ({ userToken: from }: typeof dana, responseTime: number) => {
    const reading = withResolvers<QuestionResponse>()
    polls.findPollResponse.mockReturnValueOnce(reading.promise)
    tell('questionResponse', { id: from, activityId: 'poll', presenterVersion: '5.3.0' })
    return () => reading.resolve({ id: from, activityId: 'poll', from, startTime: 1, responseTime })
  }
  tell('questionStart', { id: 'poll', presenterVersion: '5.3.0' })
  announce(dana, 9)()
  await expect.poll(() => manager.state.sessionActivity?.responses).toHaveLength(1)
  records.follow(manager.state.sessionActivity)
  const read = announce(elias, 5)
  // The read of Elias's drawing is still open. It runs outside the queue of turns, so the stop
  // doesn't wait for it.
  await manager.stopActivity()
  expect(manager.state.sessionActivity).toBe(null)
  records.follow(null)
  read()
  const held = () => records.pollDataById.get('poll')
  // The records took Dana's answer before the stop and still take Elias's after it. His comes
  // first, since 5 is earlier than 9.
  await expect.poll(() => held()?.responses?.map(({ id }) => id)).toEqual([elias.userToken, dana.userToken])
  expect(held()?.status).toBe('STOPPED')
})

test('who leaves while a poll is still ending that she has stopped isn’t asked whether to stop it', async () => {
  const { manager, polls, tell } = await present()
  const { mayLeave } = await import('../../page/mayLeave.tsx')
  tell('questionStart', { id: 'poll', presenterVersion: '5.3.0' })
  await expect.poll(() => manager.activityInProgress).toBe(true)
  const stop = withResolvers<void>()
  // Keeps the stop from finishing, so the activity is still in the manager's state while the page
  // is being left.
  polls.stopPoll = () => stop.promise
  const stopping = manager.stopActivity()
  // stopActivity sets manager.stopping before it returns. The promise is thus there to be waited
  // for, although activityInProgress is still true.
  const leaving = mayLeave({ manager, lesson: {} } as Presentation)
  // The question would be open by then.
  setTimeout(stop.resolve)
  expect(await leaving).toBe(true)
  await stopping
})

test('who leaves the former lesson on another device takes nothing from the board, which has gone on', async () => {
  const { open, client } = await present()
  const { mayLeave } = await import('../../page/mayLeave.tsx')
  for (const id of ['former', 'next']) await client.post('lesson/saveLesson', { id, name: id, cards: [] })
  const left = await open({ lesson: { id: 'former' } })
  const board = await open({ lesson: { id: 'next' } })
  // The first page must have heard that the board has moved on before it is left, since the test
  // is about a page whose own lesson is no longer the one presented.
  await expect.poll(() => left.state.bluePrintLessonId).toBe('next')
  expect(await mayLeave({ manager: left, lesson: { id: 'former' } } as Presentation)).toBe(true)
  expect((await open({ isJoining: true })).state.bluePrintLessonId).toBe('next')
  expect(await mayLeave({ manager: board, lesson: { id: 'next' } } as Presentation)).toBe(true)
  // The board leaves the lesson that the session does present, and this time the record no longer
  // names any.
  expect((await open({ isJoining: true })).state.bluePrintLessonId).toBeUndefined()
})

test('a poll is refused during an assessment, passes when asked again, and gets its card in the lesson', async () => {
  const onCardEvent = vi.fn(async () => {})
  const { manager, polls, dana, elias, tell } = await present({ onCardEvent })
  await manager.startAssessment({}, 'assessment')
  expect(typesOf(dana)).toEqual(['resume', 'assessmentStart'])
  const [first, second] = manager.getConnectedStudents().map((student) => student.sourceSystemUserId)
  // The token belongs to an earlier assessment, so this message mustn't mark the second student as
  // done. If the token weren't compared, nobody would be left in the list below.
  tell('endStudentAssessment', { studentId: second, assessmentToken: 'stopped before' })
  tell('endStudentAssessment', { studentId: first, assessmentToken: 'token' })
  await expect.poll(() => Object.keys(manager.state.sessionActivity!.unrespondedUsers!)).toEqual([elias.userToken])

  const start = (pollType = 'multiple') =>
    manager.startPoll({ pollType, pollOptions: 3 }, { id: 'card', notes: 'secret' }, 4)
  // The refusal clears refusesStart, which lets the next request through. activityInProgress stays
  // true all the same, because it also looks at the activity that is still in the state.
  await expect(start()).rejects.toMatch(/still running/)
  expect(manager.activityInProgress).toBe(true)
  // Every plain object inherits a property of this name, so a bare look-up in the table of polls
  // would find something. It has to be refused as an unknown kind.
  await expect(start('constructor')).rejects.toMatch(/kind of poll/)
  await start()
  // The learners' card has its size filled in, 800 by 600, and has lost its notes. The refused
  // requests have started nothing, hence a single call.
  expect([polls.startMultipleChoice.mock.calls, polls.setCurrentCard.mock.calls]).toEqual([
    [[3]],
    [[{ id: 'card', styles: { width: 800, height: 600 } }]],
  ])
  expect(onCardEvent).toHaveBeenCalledWith(
    expect.objectContaining({
      type: CARD_EVENT.ADD_POLL,
      data: { pollId: 'poll', pollName: expect.stringMatching(/^Multiple/), index: 4 },
    }),
  )
})

test.each([
  ['a game is shown with a choice', 'learningActivity', false, 1],
  ['a game is no paper to draw on', 'learningActivity', true, undefined],
  ['a picture is', 'image', true, 1],
])('the card of a poll: %s', async (_, type, isDrawnOn, count) => {
  const { manager } = await present()
  // A count of undefined means a blank card without components, which a game becomes only when it
  // is to be drawn on. The given width of 400 is kept, and the missing height is filled in with
  // 600.
  const card = await manager.getPollCardContext({ components: [{ type }], styles: { width: 400 } }, isDrawnOn)
  expect([card.components?.length, card.styles]).toEqual([count, { width: 400, height: 600 }])
})

test('the last assessment is known during the poll after it, until the next one runs or the session ends', async () => {
  const { manager, deliveries, tell } = await present()
  const run = async (assessmentToken: string) => {
    // The service object is shared with the manager, so replacing this method decides the token of
    // the next assessment.
    deliveries.startAssessment = async () => ({ assessmentToken })
    await manager.startAssessment({}, 'assessment')
    await manager.stopActivity()
    return manager.state.lastAssessmentToken
  }
  expect(await run('first')).toBe('first')
  tell('questionStart', { id: 'poll', presenterVersion: '5.3.0' })
  await expect.poll(() => manager.state.sessionActivity?.id).toBe('poll')
  expect(manager.state.lastAssessmentToken).toBe('first')
  await manager.stopActivity()
  expect(await run('second')).toBe('second')
  await manager.stopSession()
  expect(manager.state.lastAssessmentToken).toBeUndefined()
})

test('learners hear of an assessment also when the connection is lost as it starts', async () => {
  const { manager, dropBus } = await present()
  // The rejection holds for one call. After that the spy passes through to the real method, so the
  // second attempt can succeed once the connection is back.
  const transmit = vi.spyOn(manager.transmitters.session!, 'transmit').mockRejectedValueOnce('NotConnected')
  const starting = manager.startAssessment({}, 'assessment')
  await expect.poll(() => transmit.mock.calls).toHaveLength(1)
  await dropBus()
  await starting
  expect(transmit).toHaveBeenCalledTimes(2)
})

test('an assessment that can’t be bound to the session is stopped again', async () => {
  const { manager, deliveries } = await present()
  deliveries.bindAssessmentTokenToSession.mockRejectedValue('error.access.denied')
  await expect(manager.startAssessment({}, 'assessment')).rejects.toMatch(/could not be started/)
  // The assessment had already started at the school when the binding failed, so it is stopped by
  // its token, and the flag is cleared so that it doesn't refuse the next start.
  expect([deliveries.stopAssessment.mock.calls, manager.activityInProgress]).toEqual([[['token']], false])
})

test('a named handset’s answer goes to the school under its name', async () => {
  const { manager, tell } = await present()
  const { BoardEventBus } = await import('#foundation/events/buses.ts')
  const { Board } = await import('#foundation/board/Board.ts')
  const { ConnectedUserStore, toHandsetUser } = await import('../ConnectedUserStore.ts')
  // Both names come from handset 7. addUser replaces the record with the same id, so the later
  // name, "Kimi", is the one that counts.
  for (const data of ['Kim', 'Kimi']) await ConnectedUserStore.addUser(toHandsetUser({ uid: '7', data }))
  const transmit = vi.spyOn(manager.transmitters.server!, 'transmit').mockResolvedValue()
  tell('questionStart', POLL)
  await expect.poll(() => manager.activityInProgress).toBe(true)
  Board.registerRoskelq()
  BoardEventBus.trigger('roskelq:response', { uid: '7', data: 'a' })
  Board.stopQuestion()
  // "b" picks the second option of the poll, "two". The first message transmitted must hold that
  // choice alone, without the "a" entered before Board.stopQuestion.
  BoardEventBus.trigger('roskelq:response', { uid: '7', data: 'b' })
  // The manager answers for a handset in the background, so triggering the event gives nothing to
  // await.
  await vi.waitFor(() => expect(transmit).toHaveBeenCalledWith(expect.anything(), false))
  const { data } = transmit.mock.calls[0]![0].getBody() as { data: string[] }
  expect(unpackRecord(data)).toMatchObject({
    from: '7',
    userName: 'Kimi',
    optionAnswers: [{ activityOptionId: 'two' }],
  })
})
