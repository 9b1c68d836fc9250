import { BUBBLE_TYPES, type BubbleRecord } from './BubbleRecord.ts'

/**
 * The latest of a card's polls that has answers to see, or else the latest: where nobody has answered, or all answers were
 * deleted, the card is empty.
 */
export function findLatest<Placed extends { pollId: string }>(
  placed: readonly Placed[],
  polls: ReadonlyMap<string, { isAwaited?: boolean }>,
  bubbles: readonly Pick<BubbleRecord, 'type' | 'pollId'>[],
): Placed | undefined {
  const answers = bubbles.filter(({ type }) => type !== BUBBLE_TYPES.POLL_CARD)
  const answered = new Set(answers.map(({ pollId }) => pollId))
  return placed.findLast(({ pollId }) => polls.get(pollId)?.isAwaited || answered.has(pollId)) ?? placed.at(-1)
}
