import { isSegmentCard } from '#lesson/model/cardKinds.ts'
import { findCardIndex } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'

/** Where a new card goes: right after this one and in its segment, or at the end when the lesson doesn't hold it. */
export function findPlaceAfter(lesson: Lesson | undefined, card: Card | undefined) {
  const cards = lesson?.cards ?? []
  const index = findCardIndex(lesson, card?.id) + 1 || cards.length
  return { index, parentId: cards.slice(0, index).findLast(isSegmentCard)?.id }
}
