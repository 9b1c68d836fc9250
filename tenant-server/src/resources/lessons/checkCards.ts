import type { NewComponent } from '#lesson/model/Component.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { refusal } from '../../http/refusal.ts'
import { MOST_ON_CARD, workOfTexts } from '../../richText/workOfTexts.ts'
import { countInstruments } from './countInstruments.ts'

interface Cards {
  cards: readonly Card[]
}

/** More than a whole group lays on a card. */
const MOST_INSTRUMENTS = 60
/** Characters. A hundred recognised drawings have fewer. */
const LONGEST_OUTLINES = 200_000

const LIMITS = [
  { most: MOST_ON_CARD, measure: workOfTexts },
  { most: MOST_INSTRUMENTS, measure: countInstruments },
  { most: LONGEST_OUTLINES, measure: countOutlines },
]

/** A learner's card holds no more than a page draws at once. What there was before may stay, or get less. */
export function checkCards(before: Cards | undefined, after: Cards): void {
  const twins = new Map(getAllCards(before).map((card) => [card.id, card]))
  for (const { id, components } of getAllCards(after)) {
    const old = twins.get(id)?.components
    if (components === old) continue
    for (const { most, measure } of LIMITS) {
      const work = measure(components)
      if (work > most && work > measure(old)) throw refusal(409, LESSON_REFUSAL.TOO_LARGE)
    }
  }
}

/** A page works out each point of a shape's outline before the browser draws it. */
function countOutlines(components: readonly NewComponent[] = []): number {
  const outlines = components.map(({ blob, styles }) => [blob?.svgPath, blob?.primitives, styles?.points])
  return JSON.stringify(outlines.flat().filter(Boolean)).length
}
