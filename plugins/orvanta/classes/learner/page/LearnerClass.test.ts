// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { type JoinResult, SESSION_REFUSALS, type UserSessionStatus } from '#tenant-server/contract/sessions.ts'
import { join, openBus, readCollaborationToken, startClass } from '#tenant-server/src/bus/testBus.ts'
import { unpackRecord } from '#tenant-server/src/codec/unpackText.ts'
import type { RoutePath } from '#tenant-server/src/http/resource.ts'
import { dataOf, makeAssessment } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { addTeacher } from '#tenant-server/src/resources/classes/teachers.ts'
import { cutOff } from '#tenant-server/src/resources/users/shutOut.ts'
import { PASSWORD } from '#tenant-server/src/testServer.ts'
// Each test loads the page anew. The first time may take a busy machine longer than a test has.
import '#presenter/session/testSession.ts'
import './LearnerClass.ts'
import '../learnerViews.ts'

/** Dana's page in Maths 5B, and a presenter that says what the test wants. */
async function attendAsDana() {
  // Empties the module cache, so the imports below give new copies with no state from an earlier
  // test. A test must import further modules after this call, too: a copy loaded before it isn't
  // the one that the page uses, and a spy on it would have no effect.
  vi.resetModules()
  const page = await (await import('#presenter/session/testSession.ts')).openSessionPage()
  const { LearnerClass } = await import('./LearnerClass.ts')
  const { LearnerSessionManager: learner } = await import('../session/LearnerSessionManager.ts')
  const { CardService } = await import('#lesson/model/CardService.ts')
  const { learnerViews } = await import('../learnerViews.ts')
  const running = await startClass(page.server)
  const { students } = await learner.fetchRoster('math5')
  // Dana gives her name here, before a page is opened, since open() passes on nothing but the
  // class code.
  await learner.joinAs('MATH5', 'Dana Haddad', students.find(({ name }) => name.startsWith('Dana'))!.id)
  const onRefused = vi.fn()
  // Each call makes another LearnerClass over the same LearnerSessionManager, which is how the
  // tests load the page again. It is closed at the end even when the test fails.
  const open = async () => {
    const stay = new LearnerClass(onRefused)
    onTestFinished(() => stay.close())
    await stay.join('MATH5')
    return stay
  }
  // Publishes to the learners' address and waits for both ends, first the presenter's connection
  // and then the page's own, so that a test can look at the screen right afterwards. The envelope
  // is spread last and can add fields beside the data, such as sourceSystem.
  const say = async (type: string, data: object = {}, envelope: object = {}) => {
    running.page.bus.publish(`${running.session}.learner`, { type, data, uncompressed: true, ...envelope })
    await running.page.bus.confirm()
    await (await import('#foundation/collab/ConnectionManager.ts')).ConnectionManager.confirm()
  }
  return { ...page, ...running, learner, learnerViews, CardService, open, onRefused, say }
}

/** Has the school report an activity. */
async function runActivity(statusOf: () => Partial<UserSessionStatus> | undefined): Promise<void> {
  // The list is imported here so that it is the copy loaded since the last resetModules; call this
  // after attendAsDana. The activity goes in front of the school's own ones. As statusOf is a
  // function, a test changes what the school reports by changing the variable that it reads.
  const { ACTIVITY_KINDS } = await import('#tenant-server/src/resources/sessions/activities.ts')
  ACTIVITY_KINDS.unshift({ statusOf, stop() {} })
}

test('a card that takes long to fetch doesn’t replace a later one, and the same card again keeps the learner’s work', async () => {
  const { open, say, CardService, dropBus } = await attendAsDana()
  const { screen } = await open()
  // The fetch of the first card stays open until the test resolves it, which it does after the
  // second card has come.
  const slow = withResolvers<never>()
  vi.spyOn(CardService, 'getCardById').mockReturnValue(slow.promise)
  await say('showCard', { id: 'first', slim: true })
  await say('heavy')
  expect(screen.loading).toBe(true)
  await say('showCard', { id: 'second' }, { _uid: 'message' })
  // The late answer belongs to a card that has been overtaken, so it must be dropped. The message
  // after it gives the page time to deal with it before the screen is read.
  slow.resolve({ id: 'first' } as never)
  await say('heavy')
  const { display } = screen
  expect(display).toMatchObject({ kind: 'CARD', card: { id: 'second' } })

  await dropBus()
  // No card has followed the last "heavy" message, so coming back has to end the loading by
  // itself. The 10_000 is a timeout in milliseconds, in place of waitFor's default of one second.
  await vi.waitFor(() => expect(screen.loading).toBe(false), 10_000)
  // Compares by identity: an equal card put in place of the shown one would fail here.
  expect(screen.display).toBe(display)
})

test('a poll that is stopped before it is fetched isn’t shown in place of the card', async () => {
  const { open, say } = await attendAsDana()
  const { LearnerPollService } = await import('../session/LearnerPollService.ts')
  const { screen } = await open()
  await say('showCard', { id: 'card' }, { _uid: 'message' })
  const slow = withResolvers<never>()
  vi.spyOn(LearnerPollService, 'findPollById').mockReturnValue(slow.promise)
  await say('questionStart', { id: 'poll' })
  // The stop arrives while findPollById is still open. When the answer comes there is no longer a
  // poll to show, and the page has to notice that after the fetch, not just before it.
  await say('pollStop', { id: 'poll' })
  slow.resolve({ id: 'poll' } as never)
  await say('heavy')
  expect(screen.display).toMatchObject({ kind: 'CARD', card: { id: 'card' } })
})

test('a card that is sent while a poll runs leaves the learner to answer, and comes after it', async () => {
  const { open, say } = await attendAsDana()
  const { LearnerPollService } = await import('../session/LearnerPollService.ts')
  const { screen } = await open()
  vi.spyOn(LearnerPollService, 'findPollById').mockResolvedValue({ id: 'poll' } as never)
  await say('questionStart', { id: 'poll' })
  await vi.waitFor(() => expect(screen.display.kind).toBe('POLL'))
  await say('heavy')
  await say('showCard', { id: 'screen' })
  // The poll stays, and loading is off although a card was announced and sent: a learner who is
  // answering must not be held up by it. The card is kept and shows up once the poll stops.
  expect(screen).toMatchObject({ loading: false, display: { kind: 'POLL' } })
  await say('pollStop', { id: 'poll' })
  await vi.waitFor(() => expect(screen.display).toMatchObject({ kind: 'CARD', card: { id: 'screen' } }))
})

test('a card that was sent before a learner came back to a poll comes after it, too', async () => {
  const { open, say } = await attendAsDana()
  const { packText } = await import('#tenant-server/src/codec/packText.ts')
  // The activity reads this variable whenever the school is asked, so setting it to undefined
  // below ends the poll for the school as well.
  let poll: object | undefined = { id: 'poll', activityType: { id: 'text' } }
  await runActivity(() => poll && { compressedPollData: packText(JSON.stringify(poll)) })
  await open()
  await say('showCard', { id: 'card' })
  // This second page was opened after the card had been sent, so it hasn't heard the message
  // itself. It still has to show the poll first and keep the card for later.
  const { screen } = await open()
  expect(screen.display.kind).toBe('POLL')
  poll = undefined
  await say('pollStop', { id: 'poll' })
  await vi.waitFor(() => expect(screen.display).toMatchObject({ kind: 'CARD', card: { id: 'card' } }))
})

test('a card that is sent while a poll is still fetched comes after it, too', async () => {
  const { open, say } = await attendAsDana()
  const { LearnerPollService } = await import('../session/LearnerPollService.ts')
  const { screen } = await open()
  const slow = withResolvers<never>()
  vi.spyOn(LearnerPollService, 'findPollById').mockReturnValue(slow.promise)
  await say('questionStart', { id: 'poll' })
  // The card arrives between the start of the poll and the answer to its fetch. The poll isn't on
  // the screen yet, but it must already count as running, or the card would be lost under it.
  await say('showCard', { id: 'card' })
  slow.resolve({ id: 'poll' } as never)
  await vi.waitFor(() => expect(screen.display.kind).toBe('POLL'))
  await say('pollStop', { id: 'poll' })
  await vi.waitFor(() => expect(screen.display).toMatchObject({ kind: 'CARD', card: { id: 'card' } }))
})

test('a group that is made during the lesson hears its cards at once', async () => {
  const { open, teacher, page, session, server } = await attendAsDana()
  const stay = await open()
  const [{ id: sectionId }, { id }] = [
    server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!,
    server.db.one<{ id: string }>("SELECT id FROM account WHERE last_name = 'Haddad'")!,
  ]
  const studentGroups = [{ name: 'Readers', students: [{ id }] }]
  // Dana is put into a group while her page is open. The page isn't loaded again, so it has to
  // learn of the group over its connection.
  const saved = await dataOf<{ studentGroups: { id: string }[] }>(teacher, 'POST /studentGrouping/save', {
    ...{ sectionId, name: 'Today', studentGroups },
  })
  const groupId = saved.studentGroups[0]!.id
  await vi.waitFor(() => expect(stay.place?.userGroups).toContain(groupId), 10_000)
  // The card goes to the group's own address and not to the learners' one. It is published only
  // after the page lists the group among its own, as the wait above makes sure.
  page.bus.publish(`${session}.group.${groupId}`, { type: 'showCard', data: { id: 'card' }, uncompressed: true })
  await vi.waitFor(() => expect(stay.screen.display).toMatchObject({ kind: 'CARD', card: { id: 'card' } }), 10_000)
})

test('a page that is loaded again, and again, is back in the lesson after the class has got a new code', async () => {
  const { open, server, teacher, learner } = await attendAsDana()
  const { id: classId } = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  // From here on the class has another code, while the page goes on asking for MATH5.
  await dataOf(teacher, 'POST /class/getNewClassCode', { classId })
  const { userToken } = learner
  // The second round shows that the first return has kept both the old code and the token, instead
  // of using them up. The token must stay the same, as it is what ties the learner to their place.
  for (const _ of [1, 2]) {
    expect(learner.isKnownAt('MATH5')).toBe(true)
    const stay = await open()
    expect(stay.place?.userToken).toBe(userToken)
    stay.close()
  }
})

test('a drawing in progress gets to the school when the teacher ends the class, as its learner’s', async () => {
  const { open, teacher, session, learner } = await attendAsDana()
  const { openPollAnswers } = await import('../poll/PollAnswers.ts')
  const stay = await open()
  const pollQuestion = { sessionToken: session, activityType: { id: POLL_KINDS.creative.typeId }, activityOptions: [] }
  const { pollId } = await dataOf<{ pollId: string }>(teacher, 'POST /poll/startPollQuestion', { pollQuestion })
  await vi.waitFor(() => expect(stay.screen.display.kind).toBe('POLL'), 10_000)
  const writer = { sessionToken: session, userToken: learner.userToken!, userName: learner.userName }
  // The drawing is written straight to the poll's answers, without the view. Nothing in the test
  // sends it on afterwards, so the end of the class has to do that.
  openPollAnswers({ id: pollId }, writer).write({ jsonAnswer: { name: 'Pond' } }, true)
  await dataOf(teacher, 'POST /session/stop', { sessionToken: session })
  await vi.waitFor(() => expect(stay.screen.farewell).toBe('ended'))
  const read = () => dataOf<{ responses: object[] }>(teacher, 'POST /lessonSession/findPollById', { pollId })
  // The farewell may be on the screen before the answer has arrived, so the poll is read again
  // until it matches. An array has to match in length, too: exactly one response, under Dana's
  // name.
  await expect
    .poll(async () => (await read()).responses)
    .toMatchObject([{ jsonAnswer: { name: 'Pond' }, userName: 'Dana Haddad' }])
})

/** A colleague takes the class up a minute after its teacher has left. Before that, he has its session open for `prepare`. */
async function relieveTeacher(
  { server, page, session }: Awaited<ReturnType<typeof attendAsDana>>,
  prepare?: (sessionCode: string) => Promise<unknown>,
) {
  const { id: classId } = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  addTeacher(server.db, classId, server.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'teacher2'")!.id)
  page.bus.close()
  // The clock may be moved on only when the server has seen the teacher's connection go. Otherwise
  // part of the 60_000 milliseconds would pass while the teacher still counts as present.
  await vi.waitFor(() => expect(server.bus.isAttended(`${session}.presenter`)).toBe(false))
  server.wait(60_000)
  const colleague = await server.signIn('teacher2')
  const { sessionCode } = await dataOf<JoinResult>(colleague, 'POST /session/getcode', { sectionId: classId })
  await dataOf(colleague, 'POST /session/start', { sessionCode })
  // At this point the session has been started and can be joined, but the colleague isn't its
  // presenter yet. What prepare does is therefore in place before that join.
  await prepare?.(sessionCode)
  const { sessionToken, userToken } = await join(colleague, { userName: '', mode: 'presenter', sessionCode })
  const board = await openBus(server, { collaborationToken: await readCollaborationToken(colleague) }, { userToken })
  board.listen(`${sessionToken}.presenter`)
  // Waits until the server has taken up the listening, so that the presenter's address is attended
  // when the caller goes on.
  await board.bus.confirm()
  return { board, sessionToken }
}

test('homework at one’s own pace opens also when the first answer is lost on its way', async () => {
  vi.resetModules()
  const { LearnerClass } = await import('./LearnerClass.ts')
  const { learnerViews } = await import('../learnerViews.ts')
  // The first call fails the way fetch does when the network is gone, with a TypeError; each later
  // one succeeds.
  const joinAssessment = vi.fn().mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue(undefined)
  learnerViews.loadEngine = async () => ({ joinAssessment }) as never
  // The clock has to be replaced before joinSelfPaced starts, or its pause before the next try
  // would run in real time.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const stay = new LearnerClass(vi.fn())
  onTestFinished(() => stay.close())
  const joining = stay.joinSelfPaced('own', 'run')
  // The join waits for a clock that moves only when it is told to. Awaiting the join alone would
  // hang, so both run together; 2000 milliseconds are enough for the second try.
  await Promise.all([joining, vi.advanceTimersByTimeAsync(2000)])
  expect(stay.screen.display).toMatchObject({ kind: 'ASSESSMENT', assessment: { studentAssessmentToken: 'own' } })
})

test.each(['stays open', 'sleeps meanwhile'])(
  'a page that %s goes along with the colleague who comes after the teacher',
  async (how) => {
    const room = await attendAsDana()
    const stay = await room.open()
    const { bus } = room.server
    // Bound before the spy is set, so that the replacement below can pass messages on without
    // calling itself.
    const publish = bus.publish.bind(bus)
    // The sleeping page isn't told that its session is over: every "disconnect" message is
    // swallowed, and the others go through.
    if (how !== 'stays open')
      vi.spyOn(bus, 'publish').mockImplementation((...[address, body]) =>
        (body as { type?: string }).type === 'disconnect' ? undefined : publish(address, body),
      )
    const { board, sessionToken } = await relieveTeacher(room)
    // Cuts just this page's connection, and only once the colleague's session runs. The page finds
    // out on its way back what it hasn't been told.
    if (how !== 'stays open') bus.cut(({ userTokens }) => userTokens.has(stay.place!.userToken))
    await vi.waitFor(() => expect(stay.place).toMatchObject({ sessionToken, userName: 'Dana Haddad' }), 10_000)
    // A new token in place alone wouldn't prove much. The card shows that the page also listens at
    // the colleague's session.
    board.bus.publish(`${sessionToken}.learner`, { type: 'showCard', data: { id: 'card' }, uncompressed: true })
    await vi.waitFor(() => expect(stay.screen.display).toMatchObject({ kind: 'CARD', card: { id: 'card' } }), 10_000)
  },
)

test('a guest whose name is with another device at the colleague’s is told so', async () => {
  const room = await attendAsDana()
  await room.open()
  // Another visitor takes the name Dana in the colleague's session before the page gets there, so
  // the page finds its name in use when it follows.
  await relieveTeacher(room, async (sessionCode) => {
    const { userToken } = await join(room.server.visitor(), { userName: 'Dana', sessionCode })
    // All that a test asks goes out of one browser.
    room.server.db.run("UPDATE class_session_device SET device = 'tablet' WHERE user_token = ?", userToken)
  })
  // The whole list of calls is compared, so a second refusal, or one for another reason, would
  // fail.
  await vi.waitFor(() => expect(room.onRefused.mock.calls).toEqual([[SESSION_REFUSALS.nameInUse]]), 10_000)
})

test('a guest stays who they are when a sibling signs in, or another guest joins, in another tab of the device', async () => {
  const { open, server, client, learner } = await attendAsDana()
  const { PageUser } = await import('#foundation/rest/PageUser.ts')
  const { UserStore } = await import('#foundation/users/UserStore.ts')
  const { userToken } = learner
  location.hash = '#!/learner-class/MATH5'
  await client.post('login/submit', { userId: 'student1', password: PASSWORD })
  // The client has just signed in as student1, yet at the address of a learner's class no user is
  // taken from that.
  expect(await UserStore.initialize()).toBeNull()
  PageUser.isForGuests = true
  // Tabs of one origin share localStorage. These entries are what another guest's tab leaves
  // there, and the page must go by its own name and token instead.
  const otherTab = { studentName: 'Elias Sorensen', userToken: 'his' }
  for (const [key, value] of Object.entries(otherTab)) localStorage.setItem(key, JSON.stringify(value))
  const stay = await open()
  expect([learner.userName, stay.place?.userToken]).toEqual(['Dana Haddad', userToken])

  stay.close()
  // Now the school has forgotten all members, so Dana's old token no longer leads to a place. The
  // page has to join anew, and must do so under her name and not under Elias Sorensen's.
  server.db.run('DELETE FROM class_session_member')
  expect((await open()).place?.userName).toBe('Dana Haddad')
  // Set once more right before forget(), so that the stored token is certainly the other tab's.
  // Forgetting Dana must leave it alone, or that guest would lose their place. The inner quotes
  // are there because values are stored as JSON.
  localStorage.setItem('userToken', '"his"')
  learner.forget()
  expect(localStorage.getItem('userToken')).toBe('"his"')
})

test('at a teacher’s device a guest’s page acts as the guest alone, and goes on when she signs out in another tab', async () => {
  const { open, server, session, client, dropBus, learner } = await attendAsDana()
  const { PageUser } = await import('#foundation/rest/PageUser.ts')
  const { UserStore } = await import('#foundation/users/UserStore.ts')
  const { FetchClient } = await import('#foundation/rest/FetchClient.ts')
  await client.post('login/submit', { userId: 'teacher', password: PASSWORD })
  await UserStore.initialize()
  // Notes whether the page asks for a sign-in, and answers for the user with a refusal.
  PageUser.askToSignIn = vi.fn(async () => false)
  const askAsStaff = () => FetchClient.post('session/getUserSessionToken', {})
  // The answer of letGuestsAct ends the mode again. In between, a request that needs the teacher's
  // account must fail although the teacher is signed in; afterwards the same request succeeds.
  const leave = UserStore.letGuestsAct()
  await expect(askAsStaff()).rejects.toBeDefined()
  leave()
  await expect(askAsStaff()).resolves.toBeDefined()

  // Turned on again and left on, since the rest of the test runs as the guest.
  UserStore.letGuestsAct()
  const { screen } = await open()
  await client.post('login/logout', {})
  // Dropping the connection after the sign-out forces the page to come back without the teacher's
  // account. If it had leaned on that account, it would now fail or ask for a sign-in.
  await dropBus()
  const pollQuestion = { sessionToken: session, activityType: { id: POLL_KINDS.text.typeId }, activityOptions: [] }
  await dataOf(await server.signIn('teacher'), 'POST /poll/startPollQuestion', { pollQuestion })
  await vi.waitFor(() => expect(screen.display.kind).toBe('POLL'), 10_000)
  expect(learner.userName).toBe('Dana Haddad')
  expect(PageUser.askToSignIn).not.toHaveBeenCalled()
})

test('a poll is shown also after another tab of the browser has joined another class', async () => {
  const { open, server, client, session } = await attendAsDana()
  const stay = await open()
  const other = await server.signIn('teacher2')
  const { sessionCode } = await dataOf<{ sessionCode: string }>(other, 'POST /session/create')
  await other('POST /session/start', { sessionCode })
  // Goes out through the page's own client, as a request from another tab of the same browser
  // does. Whatever the browser keeps about its session now concerns the other class, while the
  // page still has to show the poll of the first.
  await client.post('classroom/session/join', { userName: 'Dana', sessionCode, mode: 'learner' })
  const pollQuestion = { sessionToken: session, activityType: { id: POLL_KINDS.text.typeId }, activityOptions: [] }
  const teacher = await server.signIn('teacher')
  await dataOf(teacher, 'POST /poll/startPollQuestion', { pollQuestion })
  await vi.waitFor(() => expect(stay.screen.display.kind).toBe('POLL'), 10_000)
})

test('a page that comes back learns that the poll has ended meanwhile, and then that the learner was removed', async () => {
  const { open, dropBus, teacher, learner } = await attendAsDana()
  const { packText } = await import('#tenant-server/src/codec/packText.ts')
  let poll: object | undefined = { id: 'poll', status: 'PAUSED', activityType: { id: 'text' } }
  await runActivity(() => poll && { compressedPollData: packText(JSON.stringify(poll)) })
  const stay = await open()
  expect(stay.screen).toMatchObject({
    paused: true,
    display: { kind: 'POLL', poll: { id: 'poll' } },
  })

  // No pollStop is sent, so the page can learn of the end only from what the school reports when
  // it comes back. The pause came with the poll and must go with it.
  poll = undefined
  await dropBus()
  await vi.waitFor(() => expect(stay.screen).toMatchObject({ paused: false, display: { kind: 'IDLE' } }), 10_000)

  stay.close()
  const { ClassSessionController } = await import('#presenter/session/ClassSessionController.ts')
  // The spy lets the call through and merely records it, so that its result can be checked at the
  // end.
  const leave = vi.spyOn(ClassSessionController, 'leaveSession')
  // The learner is removed while no page is open. The next page has to find this out when it
  // joins, and then forgets the name and the stored token.
  await teacher('POST /session/disconnect', { userToken: learner.userToken })
  expect((await open()).screen.farewell).toBe('removed')
  expect([learner.userName, localStorage.getItem('userToken')]).toEqual(['', null])
  // The page has to give up its place at the school, too, and that request must succeed. If
  // leaveSession wasn't called there is no promise here, and resolves fails on that as well.
  await expect(leave.mock.results[0]?.value).resolves.toBeDefined()
})

test('a signed-in student is back in the lesson, at the same place, at once after a new password', async () => {
  vi.resetModules()
  const { server, client } = await (await import('#presenter/session/testSession.ts')).openSessionPage()
  const { session } = await startClass(server)
  await client.post('login/submit', { userId: 'student1', password: PASSWORD })
  await (await import('#foundation/users/UserStore.ts')).UserStore.initialize()
  const { LearnerClass } = await import('./LearnerClass.ts')
  const stay = new LearnerClass(vi.fn())
  onTestFinished(() => stay.close())
  await stay.join('MATH5')
  const { userToken } = stay.place!
  // The member's account is needed for cutOff, and the start of the session serves as its time.
  const { id, now } = server.db.one<{ id: string; now: number }>(
    `SELECT account_id AS id, started_at AS now FROM class_session_member JOIN class_session ON token = session_token
     WHERE user_token = ?`,
    userToken,
  )!
  // Written straight into the database, so no message tells the page. Once it shows the pause, it
  // must have joined again after the cut.
  server.db.run("UPDATE class_session SET state = 'PAUSE'")
  cutOff({ db: server.db, bus: server.bus, now }, id)
  await vi.waitFor(() => expect(stay.screen.paused).toBe(true), 10_000)
  expect(stay.place?.userToken).toBe(userToken)
  // Shows that the page also hears the class again, and hasn't just read its state.
  server.bus.publish(`${session}.learner`, { type: 'showCard', data: { id: 'card' }, uncompressed: true })
  await vi.waitFor(() => expect(stay.screen.display.kind).toBe('CARD'), 10_000)
})

test.each([
  [
    'CREATED',
    { kind: 'ASSESSMENT', assessment: { assessmentToken: 'run', studentAssessmentToken: 'own', isResumed: false } },
  ],
  [undefined, { kind: 'IDLE', popup: { headerText: 'An assessment is running' } }],
])('a learner who comes after an assessment has started is enrolled, with the status %s', async (status, display) => {
  const { open, learnerViews } = await attendAsDana()
  // The activity reports this very object, and joinAssessment changes it in place. The first
  // report thus names no student token; after the enrolment the school has to be asked again to
  // get "own".
  const state = { assessmentToken: 'run', assessmentTokenStatus: 'STARTED' }
  await runActivity(() => ({ userAssessmentStateDTO: state }))
  const joinAssessment = vi.fn(
    async () => void Object.assign(state, { studentAssessmentToken: 'own', studentAssessmentTokenStatus: status }),
  )
  learnerViews.loadEngine = async () => ({ joinAssessment }) as never
  expect((await open()).screen.display).toMatchObject(display)
  // One enrolment, also in the case without a status: the page then shows the popup and doesn't
  // try over and over.
  expect(joinAssessment).toHaveBeenCalledExactlyOnceWith({ assessmentToken: 'run' })
})

test.each(['finishAssessment', 'endAssessment'] as const)(
  'the next assessment comes also to a student who is only through with the last one while it is fetched (%s)',
  async (leave) => {
    const { open, say, learner } = await attendAsDana()
    const run = (assessmentToken: string) => ({
      userAssessmentStateDTO: {
        ...{ assessmentToken, assessmentTokenStatus: 'STARTED' },
        ...{ studentAssessmentToken: `own ${assessmentToken}`, studentAssessmentTokenStatus: 'STARTED' },
      },
    })
    const slow = withResolvers<never>()
    // The first answer opens the page in the last assessment. The second, which the start of the
    // next one asks for, stays open until the student has left the last.
    vi.spyOn(learner, 'getSessionState')
      .mockResolvedValueOnce(run('last') as never)
      .mockReturnValueOnce(slow.promise)
    const stay = await open()
    await say('assessmentStop', { assessmentToken: 'last' })
    await say('assessmentStart', { assessmentToken: 'next' })
    // Leaving clears the screen but must not cancel the fetch under way, or the student would sit
    // idle while the class works. Both ways out are tried, as either can come at this moment.
    stay[leave]()
    expect(stay.screen.display.kind).toBe('IDLE')
    slow.resolve(run('next') as never)
    await vi.waitFor(() => expect(stay.screen.display).toMatchObject({ assessment: { assessmentToken: 'next' } }))
  },
)

test('that time is up can still be read when the school has said so, too', async () => {
  const { open, say } = await attendAsDana()
  const stay = await open()
  // Leaves the popup on an idle screen. The stop that follows concerns an assessment that isn't
  // shown, so it has nothing to take away, and the popup must outlast it.
  stay.endAssessment()
  await say('assessmentStop', { assessmentToken: 'run' })
  expect(stay.screen.display).toEqual({ kind: 'IDLE', popup: { timeIsUp: true } })
})

test('a card that is sent during an assessment comes also to a student whose time runs out', async () => {
  const { open, say, learner } = await attendAsDana()
  const own = { studentAssessmentToken: 'own', studentAssessmentTokenStatus: 'STARTED' }
  const userAssessmentStateDTO = { assessmentToken: 'run', assessmentTokenStatus: 'STARTED', ...own }
  // Holds for one call; after that getSessionState is the real one again.
  vi.spyOn(learner, 'getSessionState').mockResolvedValueOnce({ userAssessmentStateDTO } as never)
  const stay = await open()
  await say('showCard', { id: 'card' })
  await say('assessmentStop', { assessmentToken: 'run' })
  // The summary still has the screen after the stop, and the card waits behind it. Once the
  // student is through, the card takes the place that would otherwise be idle.
  expect(stay.screen.display).toMatchObject({ kind: 'ASSESSMENT', assessment: { isOver: true } })
  stay.endAssessment()
  await vi.waitFor(() => expect(stay.screen.display).toMatchObject({ kind: 'CARD', card: { id: 'card' } }))
})

test('a card that was sent meanwhile doesn’t take away the summary of an assessment that goes on', async () => {
  const { open, learner, dropBus } = await attendAsDana()
  const run = (studentAssessmentTokenStatus: string) => ({
    ...{ assessmentToken: 'run', assessmentTokenStatus: 'STARTED' },
    ...{ studentAssessmentToken: 'own', studentAssessmentTokenStatus },
  })
  // The first answer has the student at work. Each later one says that their own part is ENDED
  // while the assessment itself is still STARTED, and brings a card along. The page must take this
  // as isOver, and keep the card back.
  vi.spyOn(learner, 'getSessionState')
    .mockResolvedValueOnce({ userAssessmentStateDTO: run('STARTED') } as never)
    .mockResolvedValue({ userAssessmentStateDTO: run('ENDED'), lastCard: { data: { id: 'card' } } } as never)
  const { screen } = await open()
  const { display } = screen
  await dropBus()
  // The old display is an assessment as well, so the test waits for another object first. That
  // shows that the page has come back and taken in the new state.
  await vi.waitFor(() => expect(screen.display).not.toBe(display), 10_000)
  expect(screen.display).toMatchObject({ kind: 'ASSESSMENT', assessment: { assessmentToken: 'run', isOver: true } })
})

test('a page that comes back after an assessment has ended hands in what its learner had begun', async () => {
  const { server, open, teacher, session, learner } = await attendAsDana()
  const { AssessmentPlayerStore } = await import('#question-types/player/AssessmentPlayerStore.ts')
  const manage = (operation: string, body: object) =>
    dataOf<{ assessmentToken: string }>(teacher, `POST /assessmentEngine/${operation}` as RoutePath, body)
  const { id: sectionId } = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  const { id: assessmentId } = await makeAssessment(teacher, 'a')
  const { assessmentToken } = await manage('startAssessment', { assessmentId, sectionId })
  // The assessment is started for the class and then tied to the running session. Only after that
  // is the page opened, so it finds the assessment on joining.
  await manage('bindAssessmentTokenToSession', { assessmentToken, sessionToken: session })
  const stay = await open()
  expect(stay.screen.display.kind).toBe('ASSESSMENT')
  // A player of its own, with the learner's token, does the work that the view would do.
  const player = new AssessmentPlayerStore({ assessmentToken, userToken: learner.userToken })
  await player.startAssessment()
  const [option] = player.currentQuestion.activityOptions!
  player.setAnswer(true, { optionAnswers: [{ activityOptionId: option!.id }] })
  // The player's line is closed before the stop, so this player can't hand the answer in. What it
  // has noted stays on the device for the next page.
  player.line.close()

  await manage('stopAssessment', { assessmentToken })
  // Whose page is open stays with the player, which shows the summary.
  await vi.waitFor(() => expect(stay.screen.display).toMatchObject({ assessment: { assessmentToken, isOver: true } }))
  stay.close()
  // By now the assessment is over, so the page has no summary to show. It still has to hand in the
  // answer while it opens.
  expect((await open()).screen.display.kind).toBe('IDLE')
  expect(
    server.db.all(
      'SELECT 1 FROM attempt JOIN student_delivery ON token = student_token WHERE delivery_token = ?',
      assessmentToken,
    ),
  ).toHaveLength(1)
  // The handed-in draft has to be gone from the device, so that a further load finds nothing to
  // hand in again.
  expect(Object.keys(localStorage).filter((key) => key.includes('draft'))).toEqual([])
})

test('the authoring application hears of the device, is asked for its questions and gets the answers', async () => {
  const { open, say, learner, page, session } = await attendAsDana()
  // Has to listen before the page opens, because the page announces its device while it joins.
  page.listen(`${session}.presenter`)
  // Bound before the spy replaces it. The real join still runs, and its result merely gets the
  // source system added.
  const join = learner.join.bind(learner)
  vi.spyOn(learner, 'join').mockImplementation(async (code) => ({ ...(await join(code)), sourceSystem: 'Scriboraq' }))
  const { screen, communicator } = await open()
  const activities = [{ questionNumber: 1 }, { questionNumber: 2 }]
  await say('assessmentStart', { assessmentToken: 'flip', activities }, { sourceSystem: 'Scriboraq' })
  // Marks question 2 alone; question 1 keeps no status.
  screen.markScriboraqActivity(2, 'SKIPPED')
  const scriboraqActivities = [{ questionNumber: 1 }, { questionNumber: 2, status: 'SKIPPED' }]
  expect(screen.display).toMatchObject({ assessment: { assessmentToken: 'flip', scriboraqActivities } })
  await say('DEVICE_HIDE_CARD')
  expect(screen.display.kind).toBe('IDLE')

  communicator!.getScriboraqQuestion(1)
  const from = learner.userToken
  const heard = () => page.heard.filter(({ body }) => body.data).map(({ body }) => [body.type, unpackRecord(body.data)])
  // The list has to match in length and order: the device is announced first, then the question is
  // asked for. Messages without data are left out beforehand, as there is nothing in them to
  // unpack.
  await vi.waitFor(() =>
    expect(heard()).toMatchObject([
      ['join', { from, userName: 'Dana Haddad', deviceType: 'desktop' }],
      ['questionGet', { from, questionNumber: 1 }],
    ]),
  )
})

test('a channel that can’t be joined is tried again, and what was to be sent goes out then', async () => {
  const { learner, page, session } = await attendAsDana()
  const { ChannelFactory } = await import('#foundation/collab/ChannelFactory.ts')
  const { LearnerChannelService } = await import('../session/LearnerChannelService.ts')
  // Fails the first try to join a channel; the next one goes to the real method.
  vi.spyOn(ChannelFactory, 'joinGroupChannel').mockRejectedValueOnce('NotConnected')
  const service = new LearnerChannelService(await learner.rejoin())
  onTestFinished(() => service.closeChannels())
  const answers: unknown[] = []
  page.bus.registerHandler(
    `${session}.presenter`,
    ({ type, data }) => type === 'questionResponse' && answers.push(unpackRecord(data)),
  )
  const answer = { questionSetMode: 'Assessment', answer: 'x<y' }
  // Settles although the channel isn't joined yet, so the caller isn't held up. The answer has to
  // be kept until then.
  await service.sendScriboraqAssessmentResponse({ data: answer })
  await vi.waitFor(() => expect(service.isRetrying).toBe(true))
  await service.ready
  expect(service.isRetrying).toBe(false)
  // The answer arrives once, with the sender's token added and its "<" unchanged by the packing on
  // the way.
  await vi.waitFor(() => expect(answers).toEqual([{ ...answer, from: learner.userToken }]))
})
