// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { askSchool } from '#foundation/rest/askSchool.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { showWork } from './showWork.ts'

test('while the school works at what a press has asked for, the page shows it', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  showWork()
  // Starts a request that stays open until the returned function is called, which answers it.
  const ask = (care?: 'background') => {
    const { promise, resolve } = withResolvers<{ status: number; text: string }>()
    void askSchool({ method: 'GET', url: '/', care }, () => promise)
    return () => resolve({ status: 200, text: '' })
  }
  const isShownAfter = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds)
    return document.querySelector('.ov-work-sign') !== null
  }

  // No press has come before, so this request isn't counted, and leaving it open can't keep the
  // sign up later.
  ask()
  expect(await isShownAfter(2000), 'what the page asks by itself').toBe(false)
  document.body.click()
  ask('background')
  expect(await isShownAfter(600), 'what nobody waits for').toBe(false)
  // Asked 600 ms after the click, within the 1000 in which a request still counts as its result.
  const answer = ask()
  expect(await isShownAfter(400), 'a quick answer').toBe(false)
  expect(await isShownAfter(200)).toBe(true)
  answer()
  // The sign goes 100 ms after the last answer, so after 50 it is still there and the next request
  // finds it.
  await isShownAfter(50)
  // The click is now 1250 ms ago, too long for a new start, but the request counts because the
  // sign's timer is still set.
  const answerNext = ask()
  expect(await isShownAfter(300), 'the next request of the same press').toBe(true)
  answerNext()
  expect(await isShownAfter(200)).toBe(false)
})
