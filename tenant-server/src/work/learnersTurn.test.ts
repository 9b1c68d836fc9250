/*
 * Checks how learners, strangers and staff share the one thread. The clock moves only when a test
 * adds to it, so each piece of work costs exactly the milliseconds it claims. Clock and turn state
 * carry over from one test to the next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { learnersTurn, passOnce } from './learnersTurn.ts'
import { letOthersPass } from './letOthersPass.ts'
import { Shares } from './Shares.ts'
import { workingFor } from './workingFor.ts'

let clock = 0
beforeEach(() => void vi.spyOn(performance, 'now').mockImplementation(() => clock))

test('sixty learners who send at once hold the thread one by one, whichever way their work comes', async () => {
  const [requests, messages] = [new Shares(), new Shares()]
  const done: string[] = []
  const work = (kind: string) => {
    clock += 50
    done.push(kind)
  }
  const goOn = (name: string) =>
    workingFor.run({ name, isStaff: false }, async () => {
      await letOthersPass()
      work('long work')
    })
  const sent = Array.from({ length: 20 }, (_, index) => [
    requests.take(`${index}`, () => work('request')),
    messages.take(`${index}`, () => work('message')),
    goOn(`${index}`),
  ])
  // Starts with what was done at once while sending. A piece costs 50 ms and so uses up a slice of
  // 10: no pass may do two.
  let most = done.length
  while (done.length < 60) {
    const before = done.length
    await passOnce()
    most = Math.max(most, done.length - before)
  }
  await Promise.all(sent.flat())
  expect(most).toBe(1)
})

test('who signs in waits for no class', async () => {
  const done: string[] = []
  const send = async (kind: 'learner' | 'stranger') => {
    await learnersTurn(kind)
    clock += 50
    done.push(kind)
  }
  await Promise.all([...Array.from({ length: 20 }, () => send('learner')), send('stranger')])
  // Learners and strangers are taken alternately, so the stranger, though sent last, comes first
  // or second, whichever kind was next.
  expect(done.indexOf('stranger')).toBeLessThan(2)
})

test('a class gets as much time as a teacher whose long work never ends', async () => {
  let [answers, pieces] = [0, 0]
  const answer = async () => {
    await learnersTurn('learner')
    clock += 5
    answers += 1
  }
  const answering = Promise.all(Array.from({ length: 40 }, answer))
  while (answers < 40) {
    // Without a store this counts as staff. A piece of 50 ms during the wait makes the learners'
    // slice 50 instead of 10, so ten answers of 5 ms fit in, and 40 need about four pieces rather
    // than 20.
    await letOthersPass()
    clock += 50
    pieces += 1
  }
  await answering
  expect(pieces).toBeLessThan(10)
})
