// Kept for its names: nothing in the product uses this file.

import type { Card, NewCard } from './Lesson.ts'
import { openCard } from './storedForm.ts'

/** A card for those who keep one by itself: complete, and unaffected by what becomes of the record it was made from. */
export const CardRecord = class {
  constructor(card: NewCard = {}) {
    Object.assign(this, openCard(JSON.parse(JSON.stringify(card))), { id: card.id })
  }

  toJSON() {
    return { ...this }
  }
} as unknown as new (
  card?: NewCard,
) => CardRecord

export type CardRecord = Card & { toJSON(): Card }
