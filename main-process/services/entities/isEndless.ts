import { holdsTooMuch } from '#common/entities/holdsTooMuch.ts'
import { allCards, type LessonComponent, type LessonDocument } from '#common/entities/LessonDocument.ts'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { COMPONENT_CODES } from '#foundation/constants/COMPONENT_CODES.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'

/** Of one card, beside its ink. */
const MOST_COMPONENTS = 20_000
/** A workbook on a card has the ink of all its pages. So many open within half a minute. */
const MOST_STROKES = 40_000
const MOST_CARDS = 5000

const INK: string[] = [COMPONENT_TYPE.SCRIBBLE, COMPONENT_TYPE.HIGHLIGHT]
/** Files name a type by its id or its name. */
const INK_TYPES = new Set([
  ...INK,
  ...COMPONENT_CODES.filter((code) => INK.includes(code.shortName)).map(({ id }) => id),
])

/** Whether a document, which somebody else may have made, has so many parts that its page would stand still. */
export function isEndless(kind: EntityKind, document: object): boolean {
  if (kind === 'assessment') return holdsTooMuch(document)
  if (kind !== 'lesson') return false
  const cards = allCards(document as LessonDocument)
  return cards.length > MOST_CARDS || cards.some(({ components }) => isEndlessCard(withChildren(components)))
}

function isEndlessCard(components: LessonComponent[]): boolean {
  const strokes = components.filter(({ type = '' }) => INK_TYPES.has(type)).length
  return strokes > MOST_STROKES || components.length - strokes > MOST_COMPONENTS
}

const withChildren = (components?: LessonComponent[] | null): LessonComponent[] =>
  components?.flatMap((component) => [component, ...withChildren(component.childComponents)]) ?? []
