import { expect, test } from 'vitest'
import { findLatest } from './findLatest.ts'

const answered = { responses: ['yes'] }
const unanswered = { responses: [] }

test.each([
  ['one that was answered before one that nobody answered', [answered, unanswered], '0'],
  ['one whose last answers are still to come', [answered, { isAwaited: true }], '1'],
  ['the last when nobody answered any', [unanswered, unanswered], '1'],
])('a card with several polls begins at %s', (_, polls, expected) => {
  const placed = polls.map((_poll, index) => ({ pollId: String(index) }))
  expect(findLatest(placed, new Map(polls.map((poll, index) => [String(index), poll])))?.pollId).toBe(expected)
})
