// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { drawInTurn } from './drawInTurn.ts'

test('a class’s drawings come at once, and between a script’s heavy ones the page is painted', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'requestAnimationFrame'] })
  let now = 0
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now)
  onTestFinished(() => {
    clock.mockRestore()
    vi.useRealTimers()
  })
  let drawn = 0
  const want = (milliseconds: number) =>
    drawInTurn(() => {
      now += milliseconds
      drawn++
    })
  for (let count = 0; count < 30; count++) want(1)
  const giveUp = want(1)
  for (let count = 0; count < 3; count++) want(300)
  giveUp()
  const afterEachFrame: number[] = []
  for (let frame = 0; frame < 3; frame++) {
    await vi.advanceTimersByTimeAsync(20)
    afterEachFrame.push(drawn)
  }
  // The first go draws the 30 light ones, 30 ms of its 50, and one heavy one, which ends it at
  // 330. The other two heavy ones get a frame each. Had the cancelled drawing run, the counts
  // would start at 32.
  expect(afterEachFrame).toEqual([31, 32, 33])
})
