import { expect, test, vi } from 'vitest'
import { learnersTurn, passOnce } from './learnersTurn.ts'
import { letOthersPass } from './letOthersPass.ts'
import { Shares } from './Shares.ts'
import { workingFor } from './workingFor.ts'

test('sixty learners who send at once hold the thread one by one, whichever way their work comes', async () => {
  let clock = 0
  vi.spyOn(performance, 'now').mockImplementation(() => clock)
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
  let clock = 0
  vi.spyOn(performance, 'now').mockImplementation(() => clock)
  const done: string[] = []
  const send = async (kind: 'learner' | 'stranger') => {
    await learnersTurn(kind)
    clock += 50
    done.push(kind)
  }
  await Promise.all([...Array.from({ length: 20 }, () => send('learner')), send('stranger')])
  expect(done.indexOf('stranger')).toBeLessThan(2)
})
