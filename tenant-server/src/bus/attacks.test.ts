/*
 * Puts a test server with a running class under oversized, malformed, unfinished, misleading and
 * unread traffic, and checks both how it reacts and that the class goes on. Except for the expired
 * sign-in at the end, the tests start from `startLesson`, which gives them a presenter's page, an
 * honest learner and raw connections that bypass the client library. Its `show` sends a card and
 * waits until the learner has it, so a bare `show` after the misuse is itself a check. Order
 * matters throughout: a listener must be known to the server before anything is published to it.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { request } from 'node:http'
import type { Socket } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { packStream } from '#foundation/compression/lzmaStream.ts'
import { textToBytes, toBase64 } from '#foundation/compression/pieces.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { newsAddress } from '../../contract/news.ts'
import { COLLABORATION_ROOT, EVENT_BUS } from '../../contract/paths.ts'
import { idOf } from '../resources/classes/testClasses.ts'
import type { ServerOptions } from '../server.ts'
import { startTestServer } from '../testServer.ts'
import { join, openBus, readCollaborationToken, startClass } from './testBus.ts'

const MB = 1024 * 1024
// Many megabytes go through one thread here, and take long on a machine that has much else to do.
vi.setConfig({ testTimeout: 240_000 })
/**
 * Vitest's own waits give up after about a second, too soon for cards of several megabytes.
 */
const PATIENCE = { timeout: 60_000 }

/** A running class with an honest learner, and a classmate whose token can be misused. */
async function startLesson(options?: ServerOptions) {
  const server = await startTestServer(options)
  const lesson = await startClass(server)
  const { session, page, settle } = lesson
  const phone = await server.signIn('student1')
  const amara = await join(phone, { userName: 'Amara Novak' })
  const rogue = await join(await server.signIn('student2'), { userName: 'Ben Castillo' })
  const learners = `${session}.learner`
  const learner = await openBus(server, amara)
  learner.listen(learners)
  // Settling over the learner's own connection puts the marker behind her registration. Without it
  // the first card could overtake the registration, and `show` would wait in vain.
  await settle(learner)

  // The fresh `_uid` tells this card from earlier ones with the same data. Since only the last
  // message heard is compared, cards have to be shown one after another.
  const show = async (data: unknown = { id: 'next' }) => {
    const _uid = generateHouseId()
    page.bus.publish(learners, { type: 'showCard', _uid, data })
    await vi.waitFor(() => expect(learner.heard.at(-1)?.body._uid).toBe(_uid), PATIENCE)
  }
  // Asks what the server has kept for the learner, which can differ from what she has heard;
  // undefined when there is no card.
  const lastCard = async () => {
    const { data } = await phone('POST /classroom/session/getUserSessionStatus', { userToken: amara.userToken })
    return (data as { lastCard?: { data: unknown } }).lastCard?.data
  }
  const bus = `${server.url}${COLLABORATION_ROOT}${EVENT_BUS.path}`
  const { userToken, collaborationToken } = rogue
  const login = { type: 'send', address: EVENT_BUS.login, body: { userToken, collaborationToken } }
  const listen = { type: 'register', address: learners }
  /** A bare socket; logged in, it listens with the learners. */
  const connect = async (isLoggedIn: boolean) => {
    const socket = new WebSocket(`${bus}/1/${generateHouseId()}/websocket`).on('error', () => {})
    onTestFinished(() => socket.terminate())
    let wire!: Socket
    // The raw connection is reachable only through the upgrade response. Pausing it stops all
    // reading beneath the WebSocket, so that pings go unanswered too.
    socket.once('upgrade', (response) => {
      wire = response.socket
    })
    await once(socket, 'message')
    if (isLoggedIn) {
      socket.send(frameOf(login, listen))
      // A WebSocket keeps order, so the pong shows that the server has read the login frame before
      // it.
      socket.ping()
      await once(socket, 'pong')
    }
    // The promise is made here because a close that comes before a test waits for it would
    // otherwise be missed.
    return { socket, wire, closed: new Promise((resolve) => socket.once('close', resolve)) }
  }
  /** The address of a connection by plain requests. */
  const poll = async (isLoggedIn: boolean) => {
    const address = `${bus}/1/${generateHouseId()}`
    await (await fetch(`${address}/xhr`, { method: 'POST' })).text()
    if (isLoggedIn) await fetch(`${address}/xhr_send`, { method: 'POST', body: frameOf(login, listen) })
    return address
  }
  return { ...lesson, server, bus, phone, rogue, show, lastCard, connect, poll }
}

/**
 * Messages are encoded twice, since a frame is a JSON array of texts that are JSON themselves: `{
 * type: 'ping' }` becomes `["{\"type\":\"ping\"}"]`.
 */
const frameOf = (...messages: object[]) => JSON.stringify(messages.map((message) => JSON.stringify(message)))
const pack = (text: string) => toBase64(packStream(textToBytes(text)))
/**
 * Valid JSON at any depth: 3 gives `[[[]]]`. A depth of `MB` takes 2 MB, less than the 3 MB photo
 * that gets through below.
 */
const nested = (depth: number) => '['.repeat(depth) + ']'.repeat(depth)

test('a frame beyond the limits closes its own connection, over a socket or by a request', async () => {
  const { connect, poll, show } = await startLesson()
  const cases: [isLoggedIn: boolean, frame: string][] = [
    [false, frameOf({ type: 'ping', padding: 'a'.repeat(100_000) })],
    [true, frameOf({ type: 'ping', padding: 'a'.repeat(5 * MB) })],
    [true, nested(MB)],
    [true, JSON.stringify([nested(MB)])],
    [true, JSON.stringify(Array(100_000).fill('x'))],
    [true, '[{"type":"ping"}]'],
  ]
  for (const [isLoggedIn, frame] of cases) {
    const { socket, closed } = await connect(isLoggedIn)
    socket.send(frame)
    await closed
    const address = await poll(isLoggedIn)
    // The server may hang up while the body is still under way, which makes `fetch` reject. Both
    // outcomes will do, as the next poll shows whether the connection has been closed.
    await fetch(`${address}/xhr_send`, { method: 'POST', body: frame }).catch(() => 'cut off')
    expect(await (await fetch(`${address}/xhr`, { method: 'POST' })).text()).toMatch(/^c\[/)
  }
  await show({ photo: 'a'.repeat(3 * MB) })
})

test('a message that comes in crumbs closes its own connection', async () => {
  const { connect } = await startLesson()
  const { socket, closed } = await connect(true)
  // With `fin: false` these are 2000 fragments of one message that never ends, and together they
  // hold only 2000 bytes.
  for (let count = 0; count < 2000; count++) socket.send('a', { fin: false })
  await closed
})

test('pages of other origins don’t get in, and who doesn’t log in doesn’t stay', async () => {
  const { bus, connect, show } = await startLesson({ loginTime: 1500 })
  const origin = 'https://elsewhere.test'
  // `once` rejects when an error comes before the awaited event, so a refused handshake ends up
  // here.
  await expect(once(new WebSocket(`${bus}/1/2/websocket`, { origin }), 'open')).rejects.toThrow()
  expect((await fetch(`${bus}/1/2/xhr`, { method: 'POST', headers: { origin } })).status).toBe(403)
  await (await connect(false)).closed
  await show()
})

test('unfinished frames share one bounded room', async () => {
  const { connect, show } = await startLesson({ memoryRoom: 64 * MB })
  const holders = await Promise.all(Array.from({ length: 40 }, () => connect(true)))
  for (const { socket } of holders) socket.send(Buffer.alloc(3 * MB), { fin: false })
  const open = () => holders.filter(({ socket }) => socket.readyState === WebSocket.OPEN).length
  // The 40 holders would need 120 MB of the 64 MB. 64 / 3 is about 21.3, so at most 21 of them may
  // stay open.
  await expect.poll(open, PATIENCE).toBeLessThanOrEqual(64 / 3)
  await show({ photo: 'a'.repeat(MB) })
})

test.each(['socket', 'request'])('a reader that stalls on a %s is closed, and the class goes on', async (way) => {
  // On a slow machine it would otherwise be let go for its silence first.
  const { connect, poll, show, server } = await startLesson({ pollPause: 60_000 })
  if (way === 'socket') (await connect(true)).wire.pause()
  else {
    const stalled = request(`${await poll(true)}/xhr_streaming`, { method: 'POST' }).on('error', () => {})
    // Only the response's head is awaited and nobody reads its body, so the stream backs up.
    await once(stalled.end(), 'response')
  }
  const photo = 'a'.repeat(3 * MB)
  // Up to 36 MB are sent, but the loop ends as soon as the server has reported something.
  for (let cards = 0; cards < 12 && server.told.length === 0; cards++) await show({ photo })
  await show()
  expect(server.told).toEqual([expect.stringContaining('reading too slowly')])
})

test('a device that has left its network without a word is gone, and one that only listens stays', async () => {
  // Has to come before the server starts, so that intervals it sets are the faked ones. Timeouts
  // and the network stay real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const { connect, rogue, server, session } = await startLesson()
  const [lost, idle] = [await connect(true), await connect(true)]
  // No other connection in this test registers here, so `isHeard` tells whether the lost one is
  // still counted.
  const address = `${session}.user.${rogue.userToken}`
  lost.socket.send(frameOf({ type: 'register', address }))
  await vi.waitFor(() => expect(server.bus.isHeard(address)).toBe(true))
  lost.wire.pause()
  for (let heartbeats = 0; heartbeats < 8; heartbeats++) {
    // The wait for the ping is set up before time moves, and gives the real network its turn
    // between the steps, 40 seconds in all.
    const beat = once(idle.socket, 'ping')
    vi.advanceTimersByTime(5000)
    await beat
  }
  await vi.waitFor(() => expect(server.bus.isHeard(address)).toBe(false))
  expect(idle.socket.readyState).toBe(WebSocket.OPEN)
})

test('a packed card that would never end or is far too large isn’t kept', async () => {
  const { show, lastCard } = await startLesson()
  const honest = [pack('{"id":"card 1"}')]
  await show(honest)
  await show(['4AAAgAAHAAAAAAAAAAA9iIgiNyikGjQP3///NzAAAA=='])
  // The pieces form one JSON text of 9,750,000 letters, though each packs to very little. The
  // learner still gets such a card; only the kept one must remain the honest one.
  await show([pack('"'), ...Array(150).fill(pack('a'.repeat(65_000))), pack('"')])
  await show([pack(nested(1000))])
  expect(await lastCard()).toEqual(honest)
  await show()
})

test('a card with a photo is unpacked aside, and dropped when it turns out too large', async () => {
  const { server, phone, show, lastCard } = await startLesson()
  const picture = { type: 'image/png', name: 'tree', ownerId: idOf(server.db, 'teacher') }
  const path = `/resource/downloadResourceFile?resourceId=${server.files.add('tree', picture).id}`
  // Random text hardly shrinks: 48,000 bytes make 64,000 characters, so ten pieces stay large even
  // when packed.
  const noise = pack(randomBytes(48_000).toString('base64'))
  const photo = (pieces: number) => [pack(`{"tree":"${path}","url":"`), ...Array(pieces).fill(noise), pack('"}')]
  await show(photo(10))
  expect(await lastCard()).toEqual(photo(10))
  // The learner may download the picture only after the card has been unpacked, which happens
  // later than its being kept; hence the polling.
  await expect.poll(async () => (await phone.download(path)).status, PATIENCE).toBe(200)
  // Adds 6,500,000 letters inside the `url` text, which barely lengthens the packed card. Its size
  // shows only during unpacking, so the card disappears after a while.
  await show(photo(10).toSpliced(1, 0, ...Array(100).fill(pack('a'.repeat(65_000)))))
  await expect.poll(lastCard, PATIENCE).toBeUndefined()
}, 90_000)

test('a learner can’t pose as somebody else, nor tell who has gone', async () => {
  const { server, page, session, rogue, settle } = await startLesson()
  page.listen(`${session}.presenter`)
  await settle()
  const { bus } = await openBus(server, rogue)
  const id = rogue.userToken
  bus.publish(`${session}.presenter`, {
    type: 'join',
    from: { id, userId: 'somebody', displayName: 'Amara Novak', firstName: 'Amara' },
    action: 'unregister',
    client: { token: 'somebody', type: 'user' },
  })
  await vi.waitFor(() => expect(page.heard).toHaveLength(1))
  // The sender's record is replaced as a whole by what the school knows under this id: the claimed
  // `userId` and names are gone, as are `action` and `client`.
  const from = { id, userId: id, userName: 'Ben Castillo', displayName: 'Ben Castillo' }
  expect(page.heard[0]?.body).toEqual({ type: 'join', from, ts: expect.any(Number) })
})

test('what a learner tells presenters is short, also when their pages have unpacked it', async () => {
  const { server, page, session, rogue, settle } = await startLesson()
  const presenters = `${session}.presenter`
  page.listen(presenters)
  await settle()
  const { bus } = await openBus(server, rogue)
  // About 3 MB as JSON, but very small when packed, so the packed form can't be judged by its
  // length.
  const many = { list: Array(MB).fill({}) }
  const assessment = { questionSetMode: 'Assessment' }
  const ask = JSON.stringify({ questionNumber: 1 })
  for (const [type, data] of Object.entries({
    join: many,
    questionGet: many,
    questionResponse: { ...many, ...assessment },
  })) {
    bus.publish(presenters, { type, data: [pack(JSON.stringify(data))] })
    bus.publish(presenters, { type, data, uncompressed: true })
    bus.publish(presenters, { type, data: assessment, more: 'a'.repeat(MB) })
  }
  // Sent last on the same connection, after nine messages that must not arrive. This one alone may
  // be heard, and still packed.
  bus.publish(presenters, { type: 'questionGet', data: [pack(ask)] })
  await vi.waitFor(() => expect(page.heard).not.toHaveLength(0), PATIENCE)
  expect(page.heard.map(({ body }) => body.data)).toEqual([[pack(ask)]])
})

test('a sign-in that has expired doesn’t log in', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const collaborationToken = await readCollaborationToken(teacher)
  const id = server.db.value<string>("SELECT id FROM account WHERE login = 'teacher'")!
  // The token was read while the sign-in was valid; only the time that has passed since makes it
  // useless.
  server.wait(31 * 60_000)
  const { listen } = await openBus(server, { collaborationToken })
  listen(newsAddress(id))
  await vi.waitFor(() => expect(server.told).toEqual([expect.stringContaining('register at news')]))
})
