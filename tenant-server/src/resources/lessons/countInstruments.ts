import { type ComponentType, COMPONENT_TYPE as TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'

/** A ruler has hundreds of lines. A calculator works out ten curves, point by point. */
const RULERS_A_CALCULATOR = 5
/** An ordinary card has one, and nothing beside it. */
const RULERS_A_GAME = 10
const SOUNDS_A_RULER = 6

const storedTypes = (...types: ComponentType[]) => new Set(types.map(getStoredType))

/** Their texts, outlines and pictures have limits of their own. */
const LIGHT = storedTypes(
  ...[TYPE.TEXT, TYPE.SHAPE, TYPE.IMAGE, TYPE.FLASH, TYPE.GROUP],
  ...[TYPE.SCRIBBLE, TYPE.HIGHLIGHT, TYPE.SVG, TYPE.PATH],
)
const GAMES = storedTypes(TYPE.LEARNINGACTIVITY, TYPE.LEARNING_ACTIVITY)
/** Each shows a page of its own in a frame, unless it is only a link. Widgets are never such. */
const PAGES = storedTypes(
  ...[TYPE.WEBPAGE, TYPE.WEB, TYPE.EMBEDDABLE, TYPE.THREE_D_MODEL, TYPE.SIMULATION, TYPE.GRAPH_CALCULATOR],
)

/** How much work a card's instruments, and all else that isn't light, are for a page, in rulers. */
export function countInstruments(components: readonly NewComponent[] = []): number {
  return components.reduce((total, component) => total + countOne(component), 0)
}

function countOne({ type, blob }: NewComponent): number {
  const stored = getStoredType(type)
  if (GAMES.has(stored)) return RULERS_A_GAME
  if (stored === getStoredType(TYPE.TOOL) && blob?.toolType === 'calculator') return RULERS_A_CALCULATOR
  // What holds HTML is framed, whatever it says of itself.
  const isOnlyLink = PAGES.has(stored) && blob?.isLink && !/<[a-z]/i.test(String(blob.content ?? ''))
  const isLight = LIGHT.has(stored) || isOnlyLink
  // The school is asked for each subscription.
  if (isLight && !blob?.subscriptionProductId) return 0
  return isLight || stored === getStoredType(TYPE.AUDIO) ? 1 / SOUNDS_A_RULER : 1
}
