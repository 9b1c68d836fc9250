interface Answered {
  isAwaited?: boolean
  responses?: readonly unknown[]
}

/** The latest of a card's polls that has something to see, or else the latest: where nobody answered, the card is empty. */
export function findLatest<Placed extends { pollId: string }>(
  placed: readonly Placed[],
  polls: ReadonlyMap<string, Answered>,
): Placed | undefined {
  const isSeen = ({ isAwaited, responses }: Answered = {}) => isAwaited || responses?.length
  return placed.findLast(({ pollId }) => isSeen(polls.get(pollId))) ?? placed.at(-1)
}
