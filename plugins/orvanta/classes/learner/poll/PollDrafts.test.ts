// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { openPollDrafts } from './PollDrafts.ts'

test('two children at one device keep what each of them has begun and sent in the running poll, until the next one', () => {
  const open = (id: string, learner: string) => openPollDrafts({ id }, learner)
  const ana = open('first', 'ana')
  ana.keepSent({ id: 'heron', answer: 'A heron' })
  ana.keepBegun({ answer: 'A swan' })
  open('first', 'ben')
  const loadedAgain = open('first', 'ana')
  expect(loadedAgain.begun).toEqual({ answer: 'A swan' })
  expect(loadedAgain.findUnsent()).toEqual([{ id: 'heron', answer: 'A heron' }])
  open('next', 'ben')
  expect(open('first', 'ana').begun).toBeUndefined()
})
