import { z } from 'zod'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { line } from '../../http/fields.ts'
import { findOutsideMedia, leaveOutMedia } from '../../richText/outsideMedia.ts'
import { cleanCard } from '../lessons/cleanTexts.ts'
import { SAVED_CARD } from '../lessons/shapes.ts'

/** The wheel's cards are of a type that no lesson has. */
export const POLL_CARD = SAVED_CARD.extend({ type: line.optional(), tracks: z.unknown().optional() })

/** Characters of a request. Reading a longer drawing would keep others waiting, and is for another thread. */
export const LONGEST_READ_AT_ONCE = 100_000

/** A learner's card, cleaned and as JSON already: it is only stored and passed on. */
export interface Drawing {
  card: string
  /** What the card loads from outside the school. */
  outside: string[]
}

export function toDrawing(card: NewCard): Drawing {
  return { card: JSON.stringify(card), outside: findOutsideMedia(card) }
}

/** As it is stored, beside what the learner was given. */
export function toStoredDrawing({ card, outside }: Drawing, given: object): string {
  return outside.length > 0 ? leaveOutMedia(card, outside, given) : card
}

/** Cleaned, and without the teacher's notes and a student card. */
export function toShownCard({ notes: _, tracks: __, ...card }: Partial<z.infer<typeof POLL_CARD>> = {}): NewCard {
  return cleanCard(card as NewCard)
}
