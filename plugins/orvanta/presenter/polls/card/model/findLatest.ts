import type { Point } from '#lesson/model/Component.ts'
import { SEEN } from '../canvas/CanvasView.ts'
import { BUBBLE_TYPES, type BubbleRecord } from './BubbleRecord.ts'

const { POLL_CARD, TEACHER } = BUBBLE_TYPES

/**
 * The latest of a card's polls that has answers to see, or notes of the teacher beside its place, or else the latest: where
 * nobody has answered, or all answers were deleted, the card is empty.
 */
export function findLatest<Placed extends Point & { pollId: string }>(
  placed: readonly Placed[],
  polls: ReadonlyMap<string, { isAwaited?: boolean }>,
  bubbles: readonly Pick<BubbleRecord, 'type' | 'pollId' | 'x' | 'y'>[],
): Placed | undefined {
  const notes = bubbles.filter(({ type }) => type === TEACHER)
  const answers = bubbles.filter(({ type }) => type !== POLL_CARD && type !== TEACHER)
  const answered = new Set(answers.map(({ pollId }) => pollId))
  const hasNotes = ({ x, y }: Point) =>
    notes.some((note) => Math.abs(note.x - x) < SEEN.width / 2 && Math.abs(note.y - y) < SEEN.height / 2)
  return (
    placed.findLast((poll) => polls.get(poll.pollId)?.isAwaited || answered.has(poll.pollId) || hasNotes(poll)) ??
    placed.at(-1)
  )
}
