/*
 * Runs `inSteps` on fake timers, so that steps of 4 and 15 seconds pass at once. What is being
 * made and who waits is kept per module, not per test: a key used in one test must not come back
 * in another, or it could join work left over there. `workingFor.run` sets the person by whom
 * waiting requests are counted.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Turns } from '../work/Turns.ts'
import { workingFor } from '../work/workingFor.ts'
import { requireWaiting } from '../work/workTogether.ts'
import { FileAnswer } from './FileAnswer.ts'
import { inSteps } from './inSteps.ts'

afterEach(() => void vi.useRealTimers())

test.each([
  ['has its pages', () => 'its pages'],
  ['has failed', () => Promise.reject(new Error('endless'))],
])('a browser that waits for a slow document asks again, and once it %s it isn’t made anew', async (name, end) => {
  vi.useFakeTimers()
  let finish = () => {}
  const make = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)).then(end))
  // Turns a failure into its message, so that both rows can compare results in the same way.
  const ask = () => inSteps(name, { resourceId: 'a', thumbnail: undefined }, make).catch(({ message }) => message)
  const first = ask()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(await first).toBeInstanceOf(FileAnswer)
  const second = ask()
  finish()
  const result = await second
  expect(['its pages', 'endless']).toContain(result)
  // Being sent on has marked the work as late, so its outcome, even a failure, is kept for 60
  // seconds.
  expect(await ask()).toBe(result)
  expect(make).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(60_000)
  void ask()
  expect(make).toHaveBeenCalledTimes(2)
})

test('whoever waits for many slow documents has connections left for other requests', async () => {
  vi.useFakeTimers()
  const sentOn: number[] = []
  const ask = async (number: number) => {
    // Never settles, so that only the timers can end the wait.
    await inSteps(`${number}`, {}, () => new Promise(() => {}))
    sentOn.push(number)
  }
  workingFor.run({ name: 'teacher', isStaff: true }, () => [1, 2, 3, 4, 5, 6].map(ask))
  workingFor.run({ name: 'colleague', isStaff: true }, () => ask(7))
  await vi.advanceTimersByTimeAsync(4000)
  // Requests 5 and 6 find more than four of this teacher's waiting and get the short step. The
  // colleague is counted apart, so request 7 has the full 15 seconds.
  expect(sentOn).toEqual([5, 6])
  await vi.advanceTimersByTimeAsync(11_000)
  expect(sentOn).toEqual([5, 6, 1, 2, 3, 4, 7])
})

test('a teacher’s browser gets the photos of a whole class from a slow computer, though it follows only twenty redirects', async () => {
  vi.useFakeTimers()
  const [computer, connections] = [new Turns(1), new Turns(6)]
  const draw = () => computer.take(() => new Promise((resolve) => setTimeout(resolve, 4000, 'a photo')))
  const load = async (number: number) => {
    // The first request and twenty redirects make 21 tries.
    for (let times = 0; times <= 20; times++) {
      const answer = await connections.take(() => inSteps(`photo ${number}`, {}, draw))
      if (answer === 'a photo') return answer
    }
    return 'a broken picture'
  }
  const photos = Array.from({ length: 35 }, (_, number) => number)
  const shown = workingFor.run({ name: 'teacher', isStaff: true }, () => Promise.all(photos.map(load)))
  // 35 photos of 4 seconds each take 140 seconds one after another, which leaves room within these
  // 200.
  await vi.advanceTimersByTimeAsync(200_000)
  expect(new Set(await shown)).toEqual(new Set(['a photo']))
})

test('pages that readers have left before their turn aren’t drawn, until somebody asks for them again', async () => {
  vi.useFakeTimers()
  const computer = new Turns(1)
  const drawn: string[] = []
  const draw = (page: string, time: number) =>
    computer.take(async () => {
      // Asked only when the turn has come, and before the page is noted as drawn.
      requireWaiting()
      drawn.push(page)
      await new Promise((resolve) => void setTimeout(resolve, time))
      return page
    })
  const open = (name: string, page: string, time = 100) => {
    let end = () => {}
    const onEnd = (hear: () => void) => {
      end = hear
    }
    // `inSteps` calls `onEnd` before its first wait, so `end` is already the real listener when
    // the lines below use it.
    const answer = workingFor.run({ name, isStaff: false, onEnd }, () => inSteps(page, {}, () => draw(page, time)))
    // A request ends with its answer, too.
    void answer.then(end)
    return { answer, leave: end }
  }
  const all = [open('anna', 'slow', 20_000), open('anna', 'left'), open('anna', 'shared'), open('ben', 'shared')]
  const sentOn = open('anna', 'sent on')
  all[1]!.leave()
  // Ben still waits for the same page, so it is drawn although Anna has left.
  all[2]!.leave()
  expect(await all[1]!.answer).toBeInstanceOf(FileAnswer)
  await vi.advanceTimersByTimeAsync(15_000)
  // Its reader counts as waiting for another 10 seconds, until second 25. The slow page is done at
  // second 20, so this one is still drawn.
  expect(await sentOn.answer).toBeInstanceOf(FileAnswer)
  const back = open('ben', 'shared')
  await vi.advanceTimersByTimeAsync(6000)
  expect(await back.answer).toBe('shared')
  expect(drawn).toEqual(['slow', 'shared', 'sent on'])
  // Work dropped because nobody waited is forgotten at once, so this request begins it anew.
  const again = open('anna', 'left')
  await vi.advanceTimersByTimeAsync(100)
  expect(await again.answer).toBe('left')
})
