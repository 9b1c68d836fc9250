import { z } from 'zod'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { line } from '../../http/fields.ts'
import { cleanCard } from '../lessons/cleanTexts.ts'
import { SAVED_CARD } from '../lessons/shapes.ts'

/** The wheel's cards are of a type that no lesson has. */
export const POLL_CARD = SAVED_CARD.extend({ type: line.optional(), tracks: z.unknown().optional() })

/** Cleaned, and without the teacher's notes and a student card. */
export function toShownCard({ notes: _, tracks: __, ...card }: Partial<z.infer<typeof POLL_CARD>> = {}): NewCard {
  return cleanCard(card as NewCard)
}
