// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { Drafts } from '#question-types/player/Drafts.ts'
import { ENGINE_REFUSALS } from '#tenant-server/contract/assessmentEngine.ts'
import { handInLeftDrafts } from './leftDrafts.ts'

const DAY = 24 * 60 * 60_000

test('what a child has begun waits at a shared device for a month while others join classes there', async () => {
  // Only the date is faked: real timers and promises go on, so the awaited work can finish.
  vi.useFakeTimers({ toFake: ['Date'] })
  const refusal = JSON.stringify({ errorMsgKeys: [ENGINE_REFUSALS.notFound] })
  // Each call gets a new response, because a body can be read only once.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(refusal, { status: 403 }))
  const drafts = new Drafts('of another child')
  drafts.keep('question', { answer: { answer: 'My essay' }, responseTime: 0 })
  const isThereAfter = async (days: number) => {
    // The days add up: the checks fall on day 0, day 29 and day 31, and only the last is beyond
    // the limit of 30.
    vi.setSystemTime(Date.now() + days * DAY)
    await handInLeftDrafts()
    return drafts.all.length > 0
  }
  expect([await isThereAfter(0), await isThereAfter(29), await isThereAfter(2)]).toEqual([true, true, false])
})
