/*
 * Plays whole classes against a running test server: pages connect over the event bus, listen and
 * speak, and each test compares what they have heard with what the tables of channels let them
 * hear. Setup goes in a fixed order: a class is started, people join it, and their tokens then log
 * in their connections. Delivery is asynchronous, so arrivals are awaited with `vi.waitFor`. That
 * nothing has come is shown by a later message that does come, or by an exact count. A few tests
 * go below the client, with raw frames, a bare TCP socket or a made-up line, for input that the
 * client itself wouldn't send.
 */
import { connect } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { EventBus } from '#foundation/collab/EventBus.ts'
import { COLLABORATION_ROOT, EVENT_BUS } from '../../contract/paths.ts'
import { packText } from '../codec/packText.ts'
import { HeldMemory } from '../http/HeldMemory.ts'
import { type Ask, PASSWORD, startTestServer } from '../testServer.ts'
import { attend, join, openBus, openBusOver, readCollaborationToken, startClass } from './testBus.ts'
import { Intake } from './transport/Intake.ts'

test('a publication reaches everybody at the address, the sender included, without the sender’s secrets', async () => {
  const server = await startTestServer()
  const { page, session, collaborationToken, presenter, settle } = await startClass(server)
  const maya = await join(server.visitor(), { userName: 'Maya' })
  const student = await openBus(server, maya)
  page.listen(session)
  student.listen(session)
  await settle(student)
  const id = server.db.value<string>("SELECT id FROM account WHERE login = 'teacher'")!
  const fullName = 'Maya Lindqvist'
  const name = { firstName: 'Maya', middleName: '', lastName: 'Lindqvist', displayName: fullName, fullName }
  // The sender's body carries a `userHash` and `permissions` on purpose. `pass` hands listeners a
  // relayed copy instead of this body, and the expectation below lists exactly what may be left of
  // it.
  page.bus.publish(session, {
    type: 'pause',
    from: { id, userName: 'teacher', userHash: 'secret', permissions: ['CLASS_MANAGE'] },
    collaborationToken,
    signature: 's1',
    data: { id: null },
  })
  await vi.waitFor(() => expect(student.heard).toHaveLength(1))
  // `toEqual` fails on an extra field too, so a leaked hash can't slip through. The token loses
  // what follows its last colon: `a:b:c` arrives as `a:b:`.
  expect(student.heard[0]?.body).toEqual({
    type: 'pause',
    from: { id, userId: id, userName: 'teacher', ...name },
    collaborationToken: collaborationToken.replace(/[^:]*$/, ''),
    signature: 's1',
    data: { id: null },
    ts: expect.any(Number),
  })
  // One frame is serialized for all receivers, so the sender's copy agrees with the student's even
  // in `ts`.
  await vi.waitFor(() => expect(page.heard).toEqual(student.heard))
  // The pause isn't merely passed on: it is also written down as the state of the class.
  expect(server.db.one('SELECT state FROM class_session WHERE token = ?', presenter.sessionToken)).toEqual({
    state: 'PAUSE',
  })
})

test('a student hears and says only what is for students', async () => {
  const server = await startTestServer()
  const { page, session, presenter, settle } = await startClass(server)
  // The teacher's page listens wherever Maya will try to speak, except at the learners' address
  // and `lesson.server`, so that whatever wrongly got through would raise its count.
  page.listen(session, `${session}.presenter`, 'lesson.1')
  await settle()
  const students = await Promise.all(
    ['Maya', 'Noor'].map(async (userName) => {
      const joined = await join(server.visitor(), { userName })
      return { ...joined, ...(await openBus(server, joined)) }
    }),
  )
  const [maya, noor] = students as [(typeof students)[0], (typeof students)[0]]
  noor.listen(session, `${session}.learner`, `${session}.user.${noor.userToken}`)
  // Noor is the first to listen at her own user address, which gives presenters a `register`
  // notice. It is entry 0; Maya doesn't listen at hers and so adds none.
  await vi.waitFor(() => expect(page.heard).toHaveLength(1))

  const group = server.db.value<string>('SELECT id FROM student_group')!
  const secret = ['presenter', 'presenter.assessmentResults', 'SERVER', `user.${noor.userToken}`, `group.${group}`]
  maya.listen(...secret.map((part) => `${session}.${part}`), 'lesson.1', 'lesson.server', 'news.1')
  // The presenter's own token doesn't make a student a presenter.
  maya.bus.send('bus.login', { userToken: presenter.userToken })
  // Tried a second time, because the login just above would have made the difference if it had
  // counted.
  maya.listen(`${session}.presenter`)
  maya.bus.publish(`${session}.learner`, { type: 'showCard' })
  maya.bus.publish(session, { type: 'resume' })
  maya.bus.send('lesson.server', { type: 'cardSelect' })
  maya.bus.publish('lesson.1', { type: 'cardSelect' })
  maya.bus.publish(`${session}.presenter`, { type: 'sessionSync', data: {} })
  maya.bus.publish(`${session}.presenter`, { action: 'unregister', client: { token: noor.userToken, type: 'user' } })
  // Maya speaks here under Noor's name. The variants below change the mode, add a response or
  // leave the name out, and none may reach the presenter.
  const answer = { questionSetMode: 'Assessment', userName: 'Noor', answer: 'Not hers' }
  for (const data of [{ ...answer, questionSetMode: 'poll' }, { ...answer, response: { data: {} } }, { answer: 'Hi' }])
    maya.bus.publish(`${session}.presenter`, { type: 'questionResponse', data })
  // Pages would take the list itself for an answer.
  const pieces = packText(JSON.stringify(answer))
  // The same answer in packed form, so that packing can't hide whose name it bears.
  maya.bus.publish(`${session}.presenter`, { type: 'questionResponse', data: pieces, uncompressed: true })
  maya.bus.publish(`${session}.presenter`, { type: 'join', from: presenter.userToken })
  maya.bus.publish(`${session}.presenter`, { type: 'join', from: noor.userToken })
  maya.bus.publish(`${session}.presenter`, { type: 'join', from: maya.userToken })

  // Maya's honest `join` was sent last. Once it is there, her earlier messages have had their
  // turn, and a count of two shows that they were turned down.
  await vi.waitFor(() => expect(page.heard).toHaveLength(2))
  expect(page.heard[1]?.body).toMatchObject({ type: 'join', from: maya.userToken })
  page.bus.publish(`${session}.presenter`, { type: 'secret' })
  page.bus.publish(`${session}.user.${noor.userToken}`, { type: 'showCard' })
  // Noor also listens at the session and at the learners' address, so a single entry shows that
  // Maya's `resume` and `showCard` didn't reach her either.
  await vi.waitFor(() => expect(noor.heard).toHaveLength(1))
  expect(maya.heard).toEqual([])
  // Addresses hold tokens, so a refusal may name the kind of channel but not the address itself.
  expect(server.told.join()).not.toContain(session)
  expect(server.told.join()).toContain('refused: event bus: register at :session.user.:user')
})

test('presenters hear who comes and who stays away, and nothing of a quick return', async () => {
  const server = await startTestServer({ leaveTime: 60_000 })
  const { page, session, settle } = await startClass(server)
  page.listen(`${session}.presenter`)
  await settle()
  const joined = await join(server.visitor(), { userName: 'Maya' })
  const { userToken } = joined
  const address = `${session}.user.${userToken}`
  const notice = (action: string) => ({ action, client: { address, token: userToken, type: 'user' } })

  const first = await openBus(server, joined)
  first.listen(address)
  await vi.waitFor(() => expect(page.heard).toHaveLength(1))
  const second = await openBus(server, joined)
  // Faked before the first connection closes, because `unregister` sets its timer for leaving at
  // that moment. Both connections are open by then, and other timing stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  first.bus.close()
  // The timer exists only once the server has noticed the loss. Moving the clock earlier would
  // leave it untouched.
  await vi.waitFor(() => expect(server.bus.isHeard(address)).toBe(false))
  // Listening again within the leave time clears the timer, and `register` then skips `come`, so
  // presenters get no second notice.
  second.listen(address)
  await vi.waitFor(() => expect(server.bus.isHeard(address)).toBe(true))
  // The full 60 seconds pass, in which a timer left running would have reported Maya as gone.
  vi.advanceTimersByTime(60_000)
  await settle()
  expect(page.heard.map(({ body }) => body)).toEqual([notice('register')])
  second.bus.close()
  await vi.waitFor(() => expect(server.bus.isHeard(address)).toBe(false))
  vi.advanceTimersByTime(60_000)
  await vi.waitFor(() => expect(page.heard).toHaveLength(2))
  expect(page.heard[1]?.body).toEqual(notice('unregister'))
})

test('presenters hear at once of a student who presses "Exit"', async () => {
  // A minute is far longer than `vi.waitFor` waits, so the `unregister` below can't come from the
  // timer.
  const server = await startTestServer({ leaveTime: 60_000 })
  const { page, session, settle } = await startClass(server)
  page.listen(`${session}.presenter`)
  await settle()
  const joined = await join(server.visitor(), { userName: 'Maya' })
  const { userToken } = joined
  const { bus } = await openBus(server, joined)
  const listener = () => undefined
  bus.registerHandler(`${session}.user.${userToken}`, listener)
  // Sends an `unregister` frame, which `take` treats as leaving: `go` follows at once. A lost
  // connection would have started the timer instead.
  bus.unregisterHandler(`${session}.user.${userToken}`, listener)
  await vi.waitFor(() => expect(page.heard.map(({ body }) => body.action)).toEqual(['register', 'unregister']))
})

test('who has left before their turn came listens nowhere', async () => {
  const server = await startTestServer()
  const { page, session, settle } = await startClass(server)
  page.listen(`${session}.presenter`)
  await settle()
  const joined = await join(server.visitor(), { userName: 'Maya' })
  const { userToken } = joined
  const maya = await openBus(server, joined)
  await maya.bus.confirm()
  let clock = 0
  // Each reading is 20 ms after the one before: 20, 40, 60. Whatever is timed by this clock seems
  // slow, so that later frames have to wait for their turn.
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 20))
  const say = (text: string) => maya.bus.publish(`${session}.presenter`, { type: 'join', text })
  say('hello')
  maya.listen(`${session}.learner`)
  say('goodbye')
  maya.bus.close()
  // The request to listen was sent before this word, so by now it has had its turn as well.
  await vi.waitFor(() => expect(page.heard.at(-1)?.body.text).toBe('goodbye'))
  // `end` has already taken the connection off its addresses. Had `register` still added it
  // afterwards, nothing would remove it again.
  expect(server.bus.isHeard(`${session}.learner`)).toBe(false)
})

test('who signs out, or is signed out by a new password, leaves the bus too', async () => {
  const server = await startTestServer()
  const change = { currentPassword: PASSWORD, newPassword: 'granite77', repeatNewPassword: 'granite77' }
  const [here, there] = [await server.signIn('teacher'), await server.signIn('teacher')]
  const open = async (ask: Ask) => openBus(server, { collaborationToken: await readCollaborationToken(ask) })
  const [own, other] = [await open(here), await open(there)]
  const isOpen = () => [own, other].map(({ bus }) => bus.readyState() === EventBus.OPEN)
  // `cut` chooses by the session that a login has noted on the connection, so both logins must
  // have arrived before anything is ended.
  for (const { bus } of [own, other]) await bus.confirm()
  await here('POST /changeprofile/password', change)
  // The page that changed the password stays connected; the other sign-in of the same user is
  // closed.
  await vi.waitFor(() => expect(isOpen()).toEqual([true, false]))
  await here('POST /login/logout')
  await vi.waitFor(() => expect(isOpen()).toEqual([false, false]))
})

test('what somebody has said who is signed out before their turn isn’t heard, and takes no memory', async () => {
  const { bus } = await startTestServer()
  const memory = new HeldMemory()
  onTestFinished(() => memory.close())
  // `close` names `intake` before it is declared. That works because it runs only at the cut
  // below, when `intake` exists.
  const line = { write: vi.fn(), close: () => intake.end() }
  const listener = bus.welcome(line)
  const intake = new Intake({ memory, listener, unread: () => 0 }, () => {}, 1000)
  // Keeps the connection's turn busy for 20 ms, so that the ping after it has to wait and is still
  // held when the cut comes.
  listener.inTurn(() => {
    const began = performance.now()
    while (performance.now() - began < 20);
  })
  // Text within text: the transport takes a JSON list of strings, each of them a frame. A ping
  // needs no login to be answered, so silence can only come from the cut.
  intake.take(JSON.stringify([JSON.stringify({ type: 'ping', replyAddress: 'here' })]))
  bus.cut()
  expect(intake.held).toBeGreaterThan(0)
  // The waiting frame still gets its turn, where `take` drops it because of `isCut`, and its
  // memory is given back.
  await vi.waitFor(() => expect(intake.held).toBe(0))
  expect(line.write).not.toHaveBeenCalled()
})

test('who signs in where somebody else was signed in takes over none of their connections', async () => {
  const server = await startTestServer()
  for (const [userId, state] of [
    ['teacher', EventBus.OPEN],
    ['student1', EventBus.CLOSED],
  ] as const) {
    const ask = await server.signIn('teacher')
    const page = await openBus(server, { collaborationToken: await readCollaborationToken(ask) })
    await page.bus.confirm()
    // The same browser signs in again. The same user keeps the open page, while another user must
    // not inherit it.
    await ask('POST /login/submit', { userId, password: PASSWORD })
    await vi.waitFor(() => expect(page.bus.readyState()).toBe(state))
    await ask('POST /login/logout')
    // For the teacher this shows that the page still belongs to the sign-in that was renewed:
    // ending that one closes it.
    await vi.waitFor(() => expect(page.bus.readyState()).toBe(EventBus.CLOSED))
  }
})

test.each([
  ['signs in anew', 'POST /login/submit'],
  ['is asked for by a page', 'POST /login/user'],
  ['says something', undefined],
] as const)('a sign-in that has been idle for too long ends all its pages when its user %s', async (_, route) => {
  const server = await startTestServer()
  const ask = await server.signIn('teacher')
  const open = async (who: Ask) => openBus(server, { collaborationToken: await readCollaborationToken(who) })
  const pages = [await open(ask), await open(ask)] as const
  for (const { bus } of pages) await bus.confirm()
  server.wait(31 * 60_000)
  // Signed in after the wait, so this session is fresh. It belongs to the same user, which shows
  // that sessions are ended one by one.
  const elsewhere = await open(await server.signIn('teacher'))
  await elsewhere.bus.confirm()
  if (route) await ask(route, { userId: 'teacher', password: PASSWORD })
  else pages[0].bus.publish('lesson.server', {})
  for (const { bus } of pages) await vi.waitFor(() => expect(bus.readyState()).toBe(EventBus.CLOSED))
  expect(elsewhere.bus.readyState()).toBe(EventBus.OPEN)
})

test('one receiver gets what is sent, and only its asker gets the answer, once', async () => {
  const server = await startTestServer()
  const { page, session, proofs } = await startClass(server)
  const address = `${session}.learner`
  for (const by of [1, 2]) {
    const { bus, heard, listen } = await openBus(server, ...proofs)
    listen(address)
    bus.registerHandler(address, (_, reply) => {
      // The first reply uses up the entry in `askers`, so the second finds nobody who waits for
      // it.
      reply?.({ by })
      reply?.({ by, again: true })
    })
    // Its own echo shows that it listens.
    bus.publish(address, {})
    await vi.waitFor(() => expect(heard).toHaveLength(1))
  }
  const answers: { by: number }[] = []
  // `nextInTurn` moves whoever was chosen to the end: the first question goes to receiver 1, the
  // second to receiver 2. The answers are sorted below because either may arrive first.
  for (const _ of [1, 2]) page.bus.send(address, {}, (body) => answers.push(body))
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  expect(answers.sort((a, b) => a.by - b.by)).toEqual([{ by: 1 }, { by: 2 }])
})

test('nobody catches what others send by waiting for an answer at their address', async () => {
  const server = await startTestServer()
  const { page, session, settle } = await startClass(server)
  const joined = await join(server.visitor(), { userName: 'Maya' })
  const { userToken } = joined
  const student = await openBus(server, joined)
  const address = `${session}.presenter`
  page.listen(address)
  await settle()
  const { socket } = student.bus as unknown as { socket: WebSocket }
  // Written straight to the socket to choose the reply address freely. Were it accepted, `askers`
  // would hold the presenters' address, and the next `send` there would go to the student as an
  // answer.
  socket.send(JSON.stringify({ type: 'publish', address, body: { type: 'join' }, replyAddress: address }))
  await vi.waitFor(() => expect(page.heard).toHaveLength(1))
  page.bus.send(address, { type: 'secret' })
  // The page is the only listener there, so it gets its own message back, which shows that nobody
  // else was given it.
  await vi.waitFor(() => expect(page.heard).toHaveLength(2))
})

test.each(['xhr-streaming', 'xhr-polling'])('a page that can’t open a socket takes part over %s', async (transport) => {
  const server = await startTestServer()
  const { page, session, settle } = await startClass(server)
  const joined = await join(server.visitor(), { userName: 'Maya' })
  const { userToken } = joined
  const student = await openBusOver(transport, server, joined)
  student.listen(session)
  await settle(student)
  page.bus.publish(session, { type: 'resume' })
  await vi.waitFor(() => expect(student.heard).toMatchObject([{ body: { type: 'resume' } }]))
})

test('what a page without a socket has kept through a long break comes through', async () => {
  const server = await startTestServer()
  const { session, proofs } = await startClass(server)
  const { bus } = await openBusOver('xhr-polling', server, ...proofs)
  await bus.confirm()
  // 1200 messages of 4000 characters make 4.8 million, all published before the page waits again.
  for (let strokes = 0; strokes < 1200; strokes++) bus.publish(session, { data: 'a'.repeat(4000) })
  // Stands in for an expectation: it comes back only if the connection has carried everything
  // before it.
  await bus.confirm()
})

test('a frame that makes no sense changes nothing', async () => {
  const server = await startTestServer()
  const { page, session } = await startClass(server)
  page.listen(session)
  const { socket } = page.bus as unknown as { socket: WebSocket }
  // The first two fail to parse, `null` counts as no frame, the next two lack an address, and the
  // last is a login without a body.
  for (const text of ['', 'no json', 'null', '[]', '{"type":"register"}', '{"type":"send","address":"bus.login"}']) {
    socket.send(text)
  }
  page.bus.publish(session, 'plain text')
  // The connection has outlived them all. A body that is mere text arrives unchanged, with no
  // sender or time added.
  await vi.waitFor(() => expect(page.heard).toEqual([{ address: session, body: 'plain text' }]))
})

const BUS = COLLABORATION_ROOT + EVENT_BUS.path
/**
 * The headers that a WebSocket handshake needs besides the upgrade itself. Rows without them fail
 * before a socket is opened.
 */
const PROOF = 'Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n'

test.each([
  ['without its key', `${BUS}/websocket`, '', ''],
  ['where there is none', `${BUS}/info`, '', ''],
  ['with a first frame that is none', `${BUS}/1/2/websocket`, PROOF, '\xff\xff\xff\xff'],
])('the server outlives whoever opens a socket %s and is gone', async (_, path, proof, frame) => {
  const { url, visitor } = await startTestServer()
  const socket = connect(Number(new URL(url).port), '127.0.0.1')
  const head = `GET ${path} HTTP/1.1\r\nHost: a\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n${proof}\r\n`
  // In `latin1` each `\xff` is one byte, where UTF-8 would make two of it. Four such bytes set
  // reserved bits and an unknown opcode, so they are no valid frame.
  socket.write(Buffer.from(head + frame, 'latin1'))
  // An error that nobody catches fails the run.
  for (const step of [() => socket.resetAndDestroy(), () => {}]) {
    // The first ping gives the server time to deal with the socket before it is reset; the second
    // shows that it still answers afterwards.
    await visitor()('GET /request/ping')
    step()
  }
})

test('the end of a class asks nothing about those who are in another', async () => {
  const server = await startTestServer()
  const { teacher, session } = await startClass(server)
  const colleague = await server.signIn('teacher2')
  const { sessionCode } = (await colleague('POST /session/create')).data as { sessionCode: string }
  await colleague('POST /session/start', { sessionCode })
  const { userToken } = await attend(server, server.visitor(), { userName: 'Ana', sessionCode })
  // Spied on only now, so that what was asked while Ana joined doesn't count. The real method
  // still runs.
  const asked = vi.spyOn(server.db, 'one')
  expect(await teacher('POST /session/stop', { sessionToken: session })).toMatchObject({ status: 200 })
  // The first argument is the SQL, the rest are its values. `review` skips addresses with other
  // beginnings before it asks who may hear, so Ana's token must not turn up.
  expect(asked.mock.calls.filter(([, ...values]) => values.includes(userToken))).toEqual([])
})
