/*
 * Floods a fresh test server with failed sign-ins and class codes, and checks who is still let in,
 * who gets 403 and who has to wait. Each `visitor()` is a browser of its own, so using one again
 * or making another decides where its failures count. Later steps build on the counts that earlier
 * ones left, so their order matters. The two tests of the slow lanes run on fake timers without a
 * server.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { type Ask, PASSWORD, startTestServer } from '../testServer.ts'
import { SlowLanes } from './SlowLanes.ts'

const times = <Result>(count: number, ask: (index: number) => Promise<Result>) =>
  Promise.all(Array.from({ length: count }, (_, index) => ask(index)))

test('a whole school signs in at once, whatever stale tokens its devices bring', async () => {
  const { visitor } = await startTestServer()
  await times(250, () =>
    visitor()('POST /login/submit', { userId: 'teacher', deviceId: 'a', deviceAccessToken: 'old' }),
  )
  const answers = await times(300, () => visitor()('POST /login/submit', { userId: 'teacher', password: PASSWORD }))
  expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([200]))
})

test('a school that mistypes its first passwords a thousand times still signs in at once', async () => {
  const { visitor } = await startTestServer()
  const signIn = async (ask: Ask, password = PASSWORD) =>
    (await ask('POST /login/submit', { userId: 'student1', password })).status
  // 260 students with 4 slips each make 1040 failures, more than the 1000 that are free for an
  // address. Each right password takes its student's 4 back there too, so they don't add up.
  for (let student = 0; student < 260; student++) {
    const ask = visitor()
    await times(4, () => signIn(ask, 'marbel42'))
    await signIn(ask)
  }
  expect(new Set(await times(150, () => signIn(visitor())))).toEqual(new Set([200]))
})

test('guesses at a password stop the browser that makes them, and nobody who has been there before', async () => {
  const { visitor } = await startTestServer()
  const signIn = async (ask: Ask, password = PASSWORD, userId = 'teacher') =>
    (await ask('POST /login/submit', { userId, password })).status
  const [own, classroom] = [visitor(), visitor()]
  for (const ask of [own, classroom]) await signIn(ask)
  await signIn(classroom, PASSWORD, 'student1')

  await times(21, () => signIn(classroom, 'wrong1'))
  expect([await signIn(classroom), await signIn(classroom, PASSWORD, 'student1')]).toEqual([403, 200])
  // Twenty failures in new browsers use up what is free for this account at the address, and the
  // next thousand what is free for the address itself. A browser known for the account waits in
  // neither lane.
  await times(20, () => signIn(visitor(), 'wrong1'))
  await times(1000, (index) => signIn(visitor(), 'wrong1', `nobody${index}`))
  expect(await signIn(own)).toBe(200)
  // In a browser that others have signed in to, somebody new gets a turn in the middle of a flood.
  const flood = () => void times(120, (index) => signIn(visitor(), 'wrong1', `nobody${index}`).catch(() => 0))
  flood()
  // This browser is known for the teacher but not for student2, so it has to wait in the address's
  // lane. There it queues as the teacher and takes turns with the strangers, whose larger crowd is
  // the one that gives up places.
  const newcomer = signIn(own, PASSWORD, 'student2')
  flood()
  expect(await newcomer).toBe(200)
  // Strangers aren't refused, but each has to wait so long for the next that guessing is hopeless.
  expect(await signIn(visitor(), 'wrong1')).toBe(401)
  // With 20 failures free in five minutes, this lane lets one pass every 15 seconds, and the guess
  // just answered has had its turn.
  const next = signIn(visitor(), 'wrong1')
  expect(await Promise.race([next, signIn(own)])).toBe(200)
})

test.each([
  ['at one address', () => '10.0.0.1'],
  ['at many addresses of one network', (index: number) => `2001:db8::${index + 1}`],
])('a crowd of guesses %s keeps nobody waiting who signs in elsewhere', async (_, addressOf) => {
  const { visitor } = await startTestServer({ trustProxy: ['loopback'], passwordCost: 13 })
  const signIn = (address: string, userId: string, password = PASSWORD) =>
    visitor()('POST /login/submit', { userId, password }, { 'X-Forwarded-For': address })
  let guessed = 0
  // Each guess names another account, and 60 are far below 1000, so no slow lane holds them. What
  // they crowd is the hashing of passwords.
  const guesses = times(60, (index) => signIn(addressOf(index), `nobody${index}`).then(() => guessed++))
  await vi.waitUntil(() => guessed > 0)
  expect(await signIn('10.0.0.2', 'teacher')).toMatchObject({ status: 200 })
  expect(guessed).toBeLessThan(30)
  await guesses
})

test('a new password forgives the wrong tries at the old one', async () => {
  const { signIn, db } = await startTestServer()
  const [ask, admin] = [await signIn('teacher'), await signIn('admin')]
  const trial = async (password: string) => (await ask('POST /login/submit', { userId: 'teacher', password })).status
  await times(21, () => trial('wrong1'))
  expect(await trial(PASSWORD)).toBe(403)
  const id = db.value<string>("SELECT id FROM account WHERE login = 'teacher'")!
  await admin('POST /user/password/save', { userId: id, password: 'pebble17', repeatPassword: 'pebble17' })
  // The stored hash is part of the name under which failures count, so this count starts at zero.
  expect(await trial('pebble17')).toBe(200)
})

test('wrong tries keep nobody out for longer when the clock is put back', async () => {
  const { signIn, wait } = await startTestServer()
  const ask = await signIn('teacher')
  const trial = async (password: string) => (await ask('POST /login/submit', { userId: 'teacher', password })).status
  await times(21, () => trial('wrong1'))
  expect(await trial(PASSWORD)).toBe(403)
  // The count now lies 180 minutes ahead, further than the window of 5, and is dropped. Without
  // the absolute value, -180 would pass as recent until the clock had caught up.
  wait(-3 * 60 * 60_000)
  expect(await trial(PASSWORD)).toBe(200)
})

test('of those who wait in a slow lane the last goes first, and the first gives up when it is full', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const lanes = new SlowLanes()
  const told: string[] = []
  const pass = (who: string) =>
    lanes.pass('a', 1000).then(
      () => told.push(who),
      () => told.push(`not ${who}`),
    )
  // Number 0 finds no lane and passes at once. The other 101 are one too many to wait, so number 1
  // gives up. The turns at 1000 and 2000 ms go to 101 and 100.
  for (let index = 0; index <= 101; index++) void pass(`${index}`)
  await vi.advanceTimersByTimeAsync(2500)
  expect(told).toEqual(['0', 'not 1', '101', '100'])
})

test('however many strangers crowd a slow lane, whoever is known here gets a turn', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const lanes = new SlowLanes()
  const told: string[] = []
  const pass = (person?: string) =>
    lanes.pass('a', 1000, person).then(
      () => told.push(person ?? 'stranger'),
      () => undefined,
    )
  const flood = () => {
    for (let index = 0; index < 150; index++) void pass()
  }
  flood()
  // Each of these takes a place from the 100 waiting strangers, which leaves 97. The second flood
  // only replaces strangers by strangers.
  for (const person of ['Ann', 'Ben', 'Ben']) void pass(person)
  flood()
  // Time for five turns. Whoever has had one goes to the end, so Ben's second comes after another
  // stranger's.
  await vi.advanceTimersByTimeAsync(5500)
  expect(told).toEqual(['stranger', 'stranger', 'Ann', 'Ben', 'stranger', 'Ben'])
})

test('wrong class codes stop their browser first, and then slow down the strangers at the address', async () => {
  const { visitor, signIn, wait } = await startTestServer()
  const teacher = await signIn('teacher')
  const { data } = await teacher('POST /session/create', {})
  const { sessionCode } = data as { sessionCode: string }
  await teacher('POST /session/start', { sessionCode })
  let guests = 0
  const join = async (ask: Ask, code = sessionCode, mode = 'learner') =>
    (await ask('POST /classroom/session/join', { sessionCode: code, userName: `Guest ${guests++}`, mode })).status

  const fidget = visitor()
  // One after another, as a browser gets its name with its first failure: sent at once, each try
  // would count as another browser's. The codes differ because a repeated one isn't counted.
  for (let tries = 0; tries < 50; tries++) await join(fidget, `NO${tries}`)
  expect([await join(fidget), await join(visitor())]).toEqual([403, 200])
  for (let round = 0; round < 10; round++) await times(100, (index) => join(visitor(), `NO${round}X${index}`))
  expect([await join(visitor()), await join(teacher, sessionCode, 'presenter')]).toEqual([200, 200])
  expect(await join(fidget)).toBe(403)
  // A count ends five minutes after its first failure.
  wait(6 * 60_000)
  expect(await join(fidget)).toBe(200)
})
