/*
 * Checks which of a card's polls findLatest picks, from short descriptions of what each poll
 * shows.
 */
import { expect, test } from 'vitest'
import type { BubbleType } from './BubbleRecord.ts'
import { findLatest } from './findLatest.ts'

interface Shown {
  isAwaited?: boolean
  shows?: BubbleType[]
}

const answered: Shown = { shows: ['POLL_CARD', 'OVERVIEW'] }
const question: Shown = { shows: ['POLL_CARD'] }
const summedUp: Shown = { shows: ['POLL_CARD', 'TEACHER'] }

test.each<[string, Shown[], string]>([
  ['one with answers before one that nobody answered, or whose answers were deleted', [answered, question], '0'],
  ['one whose answers the teacher has replaced by a note', [answered, summedUp], '1'],
  ['one whose last answers are still to come', [answered, { isAwaited: true }], '1'],
  ['the last when none has any', [question, {}], '1'],
])('a card with several polls begins at %s', (_, polls, expected) => {
  // The polls stand 2000 apart, so a bubble 200 to the right of one is still 1800 from the next.
  const placed = polls.map((_poll, index) => ({ pollId: String(index), x: 2000 * index, y: 0 }))
  // A teacher's note gets no pollId, so its place alone can tie it to a poll.
  const bubbles = placed.flatMap(({ pollId, x, y }, index) =>
    (polls[index]!.shows ?? []).map((type) => ({ type, x: x + 200, y, ...(type !== 'TEACHER' && { pollId }) })),
  )
  const byId = new Map(polls.map((poll, index) => [String(index), poll]))
  expect(findLatest(placed, byId, bubbles)?.pollId).toBe(expected)
})
