import type { NewCard } from '#lesson/model/Lesson.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { CARD_VIEW_MODE } from '#lesson/stage/card/modes.ts'
import { seenComponents } from '#lesson/stage/card/playOperations.ts'

/** A card as it is seen where nobody can press anything on it. What a press would bring out there may be the answer. */
export function withoutHidden(card: NewCard): NewCard {
  const { components = [] } = card
  if (components.every(({ styles }) => styles?.visibility !== 'hidden')) return card
  const opened = openCard(card).components
  const seen = new Set(seenComponents(opened, CARD_VIEW_MODE.STATIC, []))
  return { ...card, components: components.filter((_, index) => seen.has(opened[index]!)) }
}
