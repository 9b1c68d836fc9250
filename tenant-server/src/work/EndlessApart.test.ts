/*
 * Runs learners' tasks through `EndlessApart` on faked time, beside usual turns where learners
 * hold one place together. A task there keeps classmates waiting until it ends or 5000 ms have
 * passed. The order in `done`, or the signal a task is given, shows which line it took.
 */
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
  // The endless task now holds the idle other line instead. The classmate, who has had no turn
  // yet, comes before the second of `script`, which then queues behind the endless one.
  await vi.advanceTimersByTimeAsync(1)
  expect(done).toEqual(['classmate'])
  end()
  await Promise.all(all)
  expect(done).toEqual(['classmate', 'script', 'script'])
})

test('a class waits no longer for endless documents of two classmates, and all of them are worked on', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const [apart, usual] = [new EndlessApart(5000), new Turns(2, { ofLearners: 1 })]
  const done: string[] = []
  const as = (name: string, length: number) => {
    // The other line gives no signal, so a task that begins again there runs to its end.
    const work = (...[stop]: AbortSignal[]) =>
      new Promise<void>((resolve, reject) => {
        setTimeout(resolve, length)
        stop?.addEventListener('abort', () => reject(stop.reason))
      })
    return workingFor.run({ name, isStaff: false }, () => apart.take(usual, work)).then(() => done.push(name))
  }
  const all = [as('first', 60_000), as('second', 60_000), as('classmate', 100)]
  await vi.advanceTimersByTimeAsync(10_100)
  expect(done).toEqual(['classmate'])
  // `second` began at 5000, was stopped at 10,000 because `first` held the other line, and runs
  // there from 60,000 to 120,000.
  await vi.advanceTimersByTimeAsync(110_000)
  await Promise.all(all)
  expect(done).toEqual(['classmate', 'first', 'second'])
})

test('many documents that take nearly endlessly go to the other line too, and a long one of short pages stays', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const [apart, usual] = [new EndlessApart(5000), new Turns(2, { ofLearners: 1 })]
  const work = (length: number) => () => new Promise<void>((resolve) => void setTimeout(resolve, length))
  const open = async (name: string, count: number, length: number) => {
    const beside = vi.fn(work(length))
    const all = workingFor.run({ name, isStaff: false }, () =>
      Promise.all(Array.from({ length: count }, () => apart.take(usual, beside))),
    )
    await vi.advanceTimersByTimeAsync(count * length)
    await all
    return beside.mock.calls.filter(([stop]: unknown[]) => stop).length
  }
  // Each 300 ms add a debt of 20 × 300² / 5000 = 360 ms, far from the 50,000 that count as much.
  // One task of 4900 ms adds 96,040.
  expect(await open('scan', 60, 300)).toBe(60)
  expect(await open('script', 20, 4900)).toBeLessThan(5)
})
