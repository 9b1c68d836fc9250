// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { addClassmates, attend } from '#tenant-server/src/bus/testBus.ts'
// Each test loads the page anew. The first time may take a busy machine longer than a test has.
import '../testSession.ts'
import '../ClassSessionController.ts'

/**
 * Gives each test a store and controller without the state of the test before. `null` means that
 * nobody signs in, as undefined would bring back the default 'teacher'.
 */
async function openStore(login: string | null = 'teacher') {
  vi.resetModules()
  const page = await (await import('../testSession.ts')).openSessionPage(login ?? undefined)
  // Imported only after the reset: a static import at the top would give another instance than the
  // one the page uses.
  const { ClassSessionStore: store } = await import('./ClassSessionStore.ts')
  const { ClassSessionController: controller } = await import('../ClassSessionController.ts')
  const { db } = page.server
  const classId = db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!.id
  // A row whose `started_at` is null or 0 isn't counted, so this tells how many sessions run.
  const countSessions = () => db.all('SELECT 1 FROM class_session WHERE started_at').length
  // A function rather than a list, so that `expect.poll` reads the store anew at each try.
  const names = () => store.connectedUsers.map(({ userName }) => userName)
  return { ...page, store, controller, classId, countSessions, names }
}

test('screens that ask at once share one ad hoc session, whose list follows who comes and goes', async () => {
  const { server, store, countSessions, names } = await openStore()
  // The second call begins before the first has finished. If each made its own session, the count
  // below would be 2.
  await Promise.all([store.refreshSession(true), store.refreshSession(true)])
  expect([countSessions(), store.isConnectedToSession]).toEqual([1, true])

  const { sessionCode } = store.sessionState
  const al = await attend(server, server.visitor(), { sessionCode, userName: 'Al' })
  const bo = await attend(server, server.visitor(), { sessionCode, userName: 'Bo' })
  await expect.poll(names).toEqual(['Al', 'Bo'])
  al.bus.close()
  await expect.poll(names).toEqual(['Bo'])

  await store.pauseSession()
  await expect.poll(() => store.isSessionPaused).toBe(true)
  // The list is right as soon as this resolves, whereas Bo hears of it later, which is why his
  // messages are waited for.
  await store.removeConnectedUser(bo.userToken)
  expect(names()).toEqual([])
  // The whole list is compared, so a message too many or in another order fails as well.
  await vi.waitFor(() => expect(bo.heard.map(({ body }) => body.type)).toEqual(['pause', 'disconnect']))
})

test('a late notice of a student’s leaving costs nobody their place', async () => {
  const { server, store, controller, classId, names } = await openStore()
  addClassmates(server, 'Maya')
  await store.connectToClass(classId)
  const { userToken } = await attend(server, server.visitor(), { userName: 'Maya' })
  await expect.poll(names).toEqual(['Maya'])
  // Watched before the notice comes in, since the end of this reading is the only sign that the
  // notice has been dealt with. Without the wait, the names would be compared too early and the
  // test would pass for nothing.
  const read = vi.spyOn(controller, 'getConnectedUsers')
  // Maya's connection is still open, so the notice contradicts what the server knows, and the
  // server's list has to win.
  store.handleCollabMessageDidReceive({ action: 'unregister', client: { type: 'user', token: userToken, address: '' } })
  await vi.waitFor(() => expect(read).toHaveResolved())
  expect(names()).toEqual(['Maya'])
})

test('a session that is replaced elsewhere is followed, and after one that is ended none is made', async () => {
  const { store, controller, countSessions } = await openStore()
  await store.refreshSession()
  // Called on the controller, past the store, as another page would do it: the store has to learn
  // of the new session by itself.
  const { sessionToken = '' } = await controller.startSession(null, 'MATH5')
  await expect.poll(() => [store.sessionState.sectionName, store.isConnectedToSession]).toEqual(['Maths 5B', true])
  await store.refreshSession(true)

  const looked = vi.spyOn(controller, 'getSession')
  await controller.stopSession(sessionToken)
  await vi.waitFor(() => expect(looked).toHaveResolved())
  // The count of 0 shows that the page, having looked, made no ad hoc session in place of the one
  // that was stopped.
  expect([store.isSessionActive, countSessions()]).toEqual([false, 0])
})

test('a page that finds a session just before it is replaced joins the next one at once', async () => {
  const { store, controller } = await openStore()
  // Kept before the spy takes its place, so that the mock can still do the real joining.
  const join = controller.joinSession
  // Replaces the session between finding and joining it. This happens once only, so the next
  // attempt reaches the real method and can succeed.
  vi.spyOn(controller, 'joinSession').mockImplementationOnce(async (joining) => {
    await controller.startSession(null, 'MATH5')
    return join(joining)
  })
  await store.refreshSession()
  expect([store.sessionState.sectionName, store.isConnectedToSession]).toEqual(['Maths 5B', true])
})

test('a class that was connected elsewhere is taught here once its teacher opens it', async () => {
  const { server, store, classId } = await openStore()
  await store.connectToClass(classId)
  const { db } = server
  // Makes the session look as if another browser had connected it and had since left.
  db.run("UPDATE class_session SET browser = 'board', left_at = 1")
  await store.refreshSession(true)
  const readAbsence = () => db.one('SELECT left_at AS leftAt FROM class_session WHERE code = ?', 'MATH5')
  // Refreshing alone doesn't claim the class: the mark stays at 1 until `openClass` sets it back
  // to 0.
  expect(readAbsence()).toEqual({ leftAt: 1 })
  await store.openClass()
  expect(readAbsence()).toEqual({ leftAt: 0 })
})

test('a change of class that is refused leaves the running session', async () => {
  const { store, classId } = await openStore()
  await store.connectToClass(classId)
  // The refusal has to come before the running session is given up, or the class would be lost by
  // a failed change.
  await expect(store.connectToClass('foreign')).rejects.toBe('error.access.denied')
  await expect.poll(() => store.sessionState.sectionId).toBe(classId)
  await store.connectToClass('adhoc')
  // An ad hoc session has a token but no section, which tells it from a session of a class.
  expect(store.sessionState).toMatchObject({ sectionId: undefined, sessionToken: expect.any(String) })
})

test('a learner’s token under the same key isn’t taken for the presenter’s', async () => {
  const { server, store, controller } = await openStore()
  await controller.startSession(null, 'MATH5')
  const dana = await attend(server, server.visitor(), { userName: 'Dana' })
  // Stored as JSON under the key that the presenter's page reads too, as when a learner has used
  // the same browser.
  localStorage.setItem('userToken', JSON.stringify(dana.userToken))
  await store.refreshSession()
  expect(store.userToken).not.toBe(dana.userToken)
})

// The school accepts each new session but never reports one, so the store would go on creating
// them without a limit of its own.
test('a school that never reports a session gets three, and more only after half a minute', async () => {
  const { store, controller } = await openStore()
  vi.spyOn(controller, 'getSession').mockResolvedValue({})
  vi.spyOn(controller, 'getCollabServerURL').mockResolvedValue(null)
  vi.spyOn(controller, 'startSession').mockResolvedValue({})
  const create = vi.spyOn(controller, 'createSession').mockResolvedValue({ sessionCode: 'ABCDE' })
  // Only now, so that opening the page has run on real time.
  vi.useFakeTimers()
  // The waits add up while the calls are counted from the start: 3 at once, still 3 after 10
  // seconds, and 3 more after 10 + 20 = 30 seconds.
  for (const [wait, created] of [
    [0, 3],
    [10_000, 3],
    [20_000, 6],
  ] as const) {
    vi.advanceTimersByTime(wait)
    await expect(store.refreshSession()).rejects.toBe('No Retries Left')
    expect(create).toHaveBeenCalledTimes(created)
  }
})

test('nothing is asked for somebody who isn’t signed in', async () => {
  const { store } = await openStore(null)
  // The reasons are plain strings, not errors, so they can be compared with `toBe`.
  await expect(store.refreshSession()).rejects.toBe('Not Authenticated')
  await expect(store.pauseSession()).rejects.toBe('error pausing session')
})

// Each row gives the lesson of the running poll, the teacher's answer, the types of the messages
// sent and the page reached. The session presents 'lesson' on the copy 'copy', so a poll of either
// belongs to it and only 'other' leads to a question.
test.each([
  ['another lesson’s poll is stopped by its id after a yes', 'other', true, ['pollStop'], '#!/presenter/lesson'],
  ['nothing happens after a no', 'other', false, [], '#!/drive'],
  ['the lesson’s own poll goes on without a question', 'lesson', false, [], '#!/presenter/lesson'],
  ['that on a copy of the lesson, too', 'copy', false, [], '#!/presenter/lesson'],
])('delivering: %s', async (_, lessonId, agrees, sent, route) => {
  const { store, controller } = await openStore()
  const { Compression } = await import('#foundation/compression/Compression.ts')
  const { ClassroomSessionService } = await import('../ClassroomSessionService.ts')
  const { SessionInProgressConfirmation } = await import('./SessionInProgressConfirmation.ts')
  const compressedPollData = await Compression.compress(JSON.stringify({ id: 'poll', lessonId }))
  // Comes before the spy on `getSession`, whose answer is built from the state that this fetches.
  await store.refreshSession()
  const presented = { bluePrintLessonId: 'lesson', tempLessonId: 'copy' }
  vi.spyOn(controller, 'getSession').mockResolvedValue({ ...store.sessionState, ...presented })
  vi.spyOn(controller, 'getUserSessionStatus').mockResolvedValue({ compressedPollData })
  // A no is a rejection, which may pass through `presentWithActiveClass`; hence the `catch` on
  // that call.
  vi.spyOn(SessionInProgressConfirmation, 'showConfirmation').mockImplementation(async (type) =>
    agrees ? { type } : Promise.reject(),
  )
  // Records the messages and keeps them from the server, which knows nothing of this poll.
  const send = vi.spyOn(ClassroomSessionService, 'sendMessageToServer').mockResolvedValue()
  await store.presentWithActiveClass({ id: 'entry', objectId: 'lesson', objectType: 'LESSON' }).catch(() => undefined)
  expect(send.mock.calls.map(([message]) => (message.getBody() as { type: string }).type)).toEqual(sent)
  expect(location.hash).toBe(route)
})

// In the first row only the user's status tells of the assessment. In the second the session names
// the lesson too, and the way back is to the lesson, not to 'quiz'.
test.each([
  ['assessment', 'quiz', 'ASSESSMENT', {}, '#!/assessmentPresenter/quiz'],
  [
    'lesson, on whose card an assessment',
    'lesson',
    'LESSON',
    { isLBA: true, bluePrintLessonId: 'lesson' },
    '#!/presenter/lesson',
  ],
])('delivering the %s that runs leads back to it', async (_, objectId, objectType, presented, route) => {
  const { store, controller } = await openStore()
  await store.refreshSession()
  vi.spyOn(controller, 'getSession').mockResolvedValue({ ...store.sessionState, ...presented })
  const { SessionInProgressConfirmation } = await import('./SessionInProgressConfirmation.ts')
  const userAssessmentStateDTO = {
    assessmentId: 'quiz',
    assessmentToken: 'a',
    assessmentTokenStatus: 'STARTED' as const,
  }
  vi.spyOn(controller, 'getUserSessionStatus').mockResolvedValue({ userAssessmentStateDTO })
  // A question would be counted and refused, so the test fails if the teacher is asked about what
  // is being opened anyway.
  const asked = vi.spyOn(SessionInProgressConfirmation, 'showConfirmation').mockRejectedValue(undefined)
  await store.presentWithActiveClass({ id: 'entry', objectId, objectType })
  expect([asked.mock.calls.length, location.hash]).toEqual([0, route])
})

test('a session ends without a question only while nobody would miss it', async () => {
  const { server, store, client, classId } = await openStore()
  const { connectSession } = await import('./connectSession.ts')
  await connectSession(classId)
  // With no student connected and no poll running, the change goes through without a dialog.
  expect([store.sessionState.sectionName, document.querySelector('[role=alertdialog]')]).toEqual(['Maths 5B', null])

  const { sessionToken } = store.sessionState
  addClassmates(server, 'Maya')
  await attend(server, server.visitor(), { userName: 'Maya' })
  const activityType = { id: QUESTION_TYPES.SHORT_TEXT.id }
  await client.post('poll/startPollQuestion', { pollQuestion: { sessionToken, activityType } })
  // Not awaited yet, because it settles only after the dialog is answered.
  const asked = connectSession('adhoc')
  const question = await vi.waitFor(() => document.querySelector('[role=alertdialog]') ?? Promise.reject())
  // The two sentences are separate elements, so `textContent` joins them without a space.
  expect(question.textContent).toContain('Maths 5B: 1 student is connected.A poll is running.')
  // The first button declines: the result is false and the session keeps its token.
  question.querySelector('button')!.click()
  expect([await asked, store.sessionState.sessionToken]).toEqual([false, sessionToken])
})

test('the end of a session is asked about once a student has joined, also one whose phone sleeps, and its code is void', async () => {
  const { server, store } = await openStore()
  const { endSession } = await import('./endSession.ts')
  await store.refreshSession()
  const unused = store.sessionState.sessionCode
  // Nobody has joined, so this resolves without a click; a question would leave it waiting.
  expect(await endSession()).toBe(true)

  const { sessionCode = '' } = store.sessionState
  const ben = await attend(server, server.visitor(), { sessionCode, userName: 'Ben' })
  await vi.waitFor(() => expect(store.connectedUsers).toHaveLength(1))
  // Ben drops off the list of the connected but still counts as joined, and that is what the
  // question goes by.
  ben.bus.close()
  await vi.waitFor(() => expect(store.connectedUsers).toHaveLength(0))
  const ended = endSession()
  const question = await vi.waitFor(() => document.querySelector('[role=alertdialog]') ?? Promise.reject())
  expect(question.textContent).toContain('1 student has joined.')
  ;[...question.querySelectorAll('button')].at(-1)!.click()
  expect(await ended).toBe(true)
  // Even one who had been in the session can't come back with its code.
  expect((await ben.ask('POST /classroom/session/join', { sessionCode, userName: 'Ben' })).status).toBe(403)
  // A set drops duplicates, so a size of 3 proves that the unused code, Ben's and the current one
  // all differ.
  expect(new Set([unused, sessionCode, store.sessionState.sessionCode]).size).toBe(3)
})
