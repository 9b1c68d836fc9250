import { isPollCard, isSegmentCard } from './cardKinds.ts'
import type { Card, Lesson } from './Lesson.ts'

/** Whether a class is led past the card: a poll of another session, unless the lesson has nothing else to show. */
export function isOfOtherClass({ cards }: Pick<Lesson, 'cards'>, card: Card, sessionTrackerId?: string): boolean {
  return wasAskedElsewhere(card, sessionTrackerId) && cards.some((one) => !isSegmentCard(one) && !isPollCard(one))
}

/**
 * Whether the card holds the polls of another session. Those that no session of a school's knows, such as those in a file,
 * are the lesson's own.
 */
export function wasAskedElsewhere(card: Card, sessionTrackerId?: string): boolean {
  return isPollCard(card) && card.askedIn !== undefined && card.askedIn !== (sessionTrackerId ?? null)
}
