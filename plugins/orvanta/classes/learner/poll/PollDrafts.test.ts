// @vitest-environment jsdom
import { expect, onTestFinished, test, vi } from 'vitest'
import { openPollDrafts } from './PollDrafts.ts'

test('two children at one device keep what each of them has begun and sent, also in two classes, until these are over', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const open = (id: string, learner: string) => openPollDrafts({ id }, learner)
  const ana = open('first', 'ana')
  ana.keepSent({ id: 'heron', answer: 'A heron' })
  // The order matters: keeping a sent answer drops what was begun, so the swan has to come after
  // the heron.
  ana.keepBegun({ answer: 'A swan' })
  open('first', 'ben')
  // A new object reads everything from localStorage, as a reloaded page would.
  const loadedAgain = open('first', 'ana')
  expect(loadedAgain.begun).toEqual({ answer: 'A swan' })
  expect(loadedAgain.findUnsent()).toEqual([{ id: 'heron', answer: 'A heron' }])
  open('other class', 'ben').keepBegun({ answer: 'Half' })
  expect(open('first', 'ana').begun).toEqual({ answer: 'A swan' })
  // With the heron confirmed, nothing of Ana's in this poll is owed to the school, so opening her
  // next poll clears it, the begun swan included.
  loadedAgain.drop({ id: 'heron' })
  open('next', 'ana')
  expect(open('first', 'ana').begun).toBeUndefined()
  expect(open('other class', 'ben').begun).toEqual({ answer: 'Half' })
  vi.advanceTimersByTime(24 * 60 * 60_000)
  // Ana opens this one, so Ben's half answer goes because of its age and not because he moved on.
  open('tomorrow', 'ana')
  expect(open('other class', 'ben').begun).toBeUndefined()
})
