import { expect, onTestFinished, test, vi } from 'vitest'
import { EndlessApart } from './EndlessApart.ts'
import { Turns } from './Turns.ts'
import { workingFor } from './workingFor.ts'

test('a class waits for one endless document of a classmate’s for a moment, and for no other', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const [apart, usual] = [new EndlessApart(5000), new Turns(2, { ofLearners: 1 })]
  const done: string[] = []
  const as = (name: string, work: () => Promise<unknown> = async () => {}) =>
    workingFor.run({ name, isStaff: false }, () => apart.take(usual, work)).then(() => done.push(name))
  let end = () => {}
  const endless = new Promise<void>((resolve) => {
    end = resolve
  })
  const all = [as('script', () => endless), as('script'), as('classmate')]
  await vi.advanceTimersByTimeAsync(4999)
  expect(done).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(done).toEqual(['classmate'])
  end()
  await Promise.all(all)
  expect(done).toEqual(['classmate', 'script', 'script'])
})
