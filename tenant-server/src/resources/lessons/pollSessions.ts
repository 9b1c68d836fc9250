import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { isPollCard } from '#lesson/model/cardKinds.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { Store } from '../../store/Store.ts'

/** Tells of each poll card in which session it was asked, by its first poll: the empty text for one that was deleted. */
export function nameSessions<Shown extends NewCard>(db: Store, cards: readonly Shown[]): Shown[] {
  const polls = new Map(cards.filter(isPollCard).map((card) => [card, findPollId(card)]))
  if (polls.size === 0) return [...cards]
  const rows = db.all<{ id: string; trackerId: string }>(
    'SELECT id, tracker_id AS trackerId FROM poll WHERE id IN (SELECT value FROM json_each(?))',
    JSON.stringify([...polls.values()].filter(Boolean)),
  )
  const sessions = new Map(rows.map(({ id, trackerId }) => [id, trackerId]))
  return cards.map((card) => {
    const pollId = polls.get(card)
    return pollId ? { ...card, askedIn: sessions.get(pollId) ?? '' } : card
  })
}

export function findPollId({ components = [] }: NewCard): string | undefined {
  return components.find(({ type }) => type === COMPONENT_TYPE.POLL)?.blob?.bubbleMetadata?.pollId
}
