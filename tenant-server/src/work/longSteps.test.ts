/*
 * Checks how long a learner must rest after steps that held the thread, first on `takeStep` alone
 * and then through a running server. Elapsed time and time at work are both mocked, because a rest
 * follows from the smaller of the two. Fake timers stand in for `setTimeout` only, so clock and
 * timers have to be moved separately.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { resource } from '../http/resource.ts'
import { idOf } from '../resources/classes/testClasses.ts'
import { CoverRoom } from '../resources/drive/core/CoverRoom.ts'
import { actorFor } from '../resources/drive/testDrive.ts'
import { storeLesson } from '../resources/lessons/storeLesson.ts'
import { startTestServer } from '../testServer.ts'
import { letOthersPass } from './letOthersPass.ts'
import { restOf, takeStep } from './longSteps.ts'
import { Shares } from './Shares.ts'
import { timeAtWork } from './timeAtWork.ts'
import { workingFor } from './workingFor.ts'

vi.mock('./timeAtWork.ts', { spy: true })
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('whoever holds up everybody for long rests far longer, over all connections, and nothing is lost', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  let clock = 0
  let worked = 0
  vi.spyOn(performance, 'now').mockImplementation(() => clock)
  vi.mocked(timeAtWork).mockImplementation(() => worked)
  const [requests, messages] = [new Shares(), new Shares()]
  const done: string[] = []
  // `seconds` is what the clock shows and `atWork` what the processor did; they differ only where
  // a test says so.
  const send = (name: string, what: string, seconds = 0, { to = requests, isStaff = false, atWork = seconds } = {}) =>
    to.take(name, () =>
      workingFor.run({ name, isStaff }, () =>
        takeStep(() => {
          clock += seconds * 1000
          worked += atWork * 1000
          done.push(what)
        }),
      ),
    )
  const pass = async (seconds: number) => {
    await letOthersPass()
    clock += seconds * 1000
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    // Each has a turn.
    for (let turn = 0; turn < 5; turn++) await letOthersPass()
    // Empties the list, so that each pass tells only what was done since the last.
    return done.splice(0)
  }

  send('a script', 'holds everybody up', 10.5)
  send('a script', 'again')
  send('a script', 'by a message', 0, { to: messages })
  send('a child', 'hello')
  // 10.5 s are 10,000 ms beyond the usual 500, and 10,000² / 1000 gives a rest of 100 s. After 90
  // s the script still waits, also with its message over the other connection; 15 s later both
  // come.
  expect(await pass(90)).toEqual(['holds everybody up', 'hello'])
  expect(await pass(15)).toEqual(['again', 'by a message'])

  send('a script', 'once more', 10.5)
  send('a script', 'at last')
  // The excess adds up to 20,000 ms, which makes 400 s: 390 are too few, and 15 more are enough.
  expect(await pass(390)).toEqual(['once more'])
  expect(await pass(15)).toEqual(['at last'])

  send('unlucky', 'while the disk stood still', 10.5, { atWork: 0.1 })
  send('a teacher', 'a long lesson', 10.5, { isStaff: true })
  send('unlucky', 'goes on')
  send('a teacher', 'goes on too')
  // Only 100 ms of the unlucky step were work, less than the usual 500, so no rest begins. Nor
  // does `takeStep` note one for staff, so the teacher's later turn doesn't come from a rest.
  expect(await pass(11)).toEqual(['while the disk stood still', 'a long lesson', 'goes on'])
  expect(await pass(11)).toEqual(['goes on too'])
})

test('an hour later a learner’s long steps are forgotten, also one that was hardly too long', () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  let clock = 0
  vi.spyOn(performance, 'now').mockImplementation(() => clock)
  vi.mocked(timeAtWork).mockImplementation(() => clock)
  const restAfter = (...steps: number[]) =>
    workingFor.run({ name: 'a pupil', isStaff: false }, () => {
      for (const milliseconds of steps)
        takeStep(() => {
          clock += milliseconds
        })
      return Math.round(restOf('a pupil'))
    })
  // The excess is 400 and then 400.4 ms, and 400.4² / 1000 is 160.3.
  expect(restAfter(900, 500.4)).toBe(160)
  vi.advanceTimersByTime(3_600_000)
  // The first timer to run leaves about 0.4 ms of excess, which is below 1, so the entry is
  // deleted. Were the old excess kept, the rest would be about 640.
  expect(restAfter(900)).toBe(160)
})

test('a learner rests after a long answer, whether they have asked or sent', async () => {
  let worked = 0
  // Bound before the spy takes its place, as the mock would otherwise call itself.
  const now = performance.now.bind(performance)
  vi.spyOn(performance, 'now').mockImplementation(() => now() + worked)
  // Real time isn't counted here, so signing in can't begin a rest, however slow the computer.
  vi.mocked(timeAtWork).mockImplementation(() => worked)
  const answer = () => {
    worked += 10_500
  }
  const long = { access: 'signed-in', answer } as const
  const { db, signIn } = await startTestServer({ moreResources: [resource({ 'GET /long': long, 'POST /long': long })] })
  for (const [login, request] of [['student1', 'GET /long'] as const, ['student2', 'POST /long'] as const]) {
    await (await signIn(login))(request)
    // The rest is about 100 s; the lower bound leaves room for the real time that passes before
    // this is asked.
    expect(restOf(idOf(db, login)), request).toBeGreaterThan(60_000)
  }
})

test('a learner rests after a list whose first cards took long to read, and a teacher never', async () => {
  let worked = 0
  const now = performance.now.bind(performance)
  vi.spyOn(performance, 'now').mockImplementation(() => now() + worked)
  vi.mocked(timeAtWork).mockImplementation(() => worked)
  // Makes the time pass inside the listing itself, not in an answer written for the test.
  vi.spyOn(CoverRoom.prototype, 'take').mockImplementation(() => {
    worked += 10_500
    return undefined
  })
  const { db, signIn } = await startTestServer()
  const restAfterList = async (login: 'student3' | 'teacher') => {
    storeLesson(actorFor(db, login), { cards: [] })
    await (await signIn(login))('POST /drive/list', {})
    return restOf(idOf(db, login))
  }
  expect(await restAfterList('student3')).toBeGreaterThan(60_000)
  expect(await restAfterList('teacher')).toBe(0)
})
