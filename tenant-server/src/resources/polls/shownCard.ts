import { z } from 'zod'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { line } from '../../http/fields.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import { cleanCard, richTextsOf } from '../lessons/cleanTexts.ts'
import { SAVED_CARD } from '../lessons/shapes.ts'

/** The wheel's cards are of a type that no lesson has. */
export const POLL_CARD = SAVED_CARD.extend({ type: line.optional(), tracks: z.unknown().optional() })

/** Cleaned, and without the teacher's notes and a student card. */
export function toShownCard({ notes: _, tracks: __, ...card }: Partial<z.infer<typeof POLL_CARD>> = {}): NewCard {
  const shown = cleanCard(card as NewCard)
  const texts = richTextsOf([shown])
  // A page lays all of them out at once.
  if (texts.length > 1) cleanRichText(texts.join(''))
  return shown
}
