import { type ComponentType, COMPONENT_TYPE as TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'

/** A ruler has hundreds of lines. A calculator works out ten curves, point by point. */
const RULERS_A_CALCULATOR = 5
/** An ordinary card has one, and nothing beside it. */
const RULERS_A_GAME = 10
const PLAYERS_A_RULER = 6

const storedTypes = (...types: ComponentType[]) => new Set(types.map(getStoredType))

/** Their texts, outlines and pictures have limits of their own. */
const LIGHT = storedTypes(
  ...[TYPE.TEXT, TYPE.SHAPE, TYPE.IMAGE, TYPE.FLASH, TYPE.GROUP],
  ...[TYPE.SCRIBBLE, TYPE.HIGHLIGHT, TYPE.SVG, TYPE.PATH],
)
const PLAYERS = storedTypes(TYPE.AUDIO, TYPE.VIDEO)
const GAMES = storedTypes(TYPE.LEARNINGACTIVITY, TYPE.LEARNING_ACTIVITY)
/** Each shows a page of its own in a frame, unless it is only a link. */
const FRAMED = storedTypes(
  ...[TYPE.WEBPAGE, TYPE.WEB, TYPE.EMBEDDABLE, TYPE.WIDGET, TYPE.HTM, TYPE.HTML],
  ...[TYPE.THREE_D_MODEL, TYPE.SIMULATION, TYPE.GRAPH_CALCULATOR],
)

/** How much work a card's instruments, and all else that isn't light, are for a page, in rulers. */
export function countInstruments(components: readonly NewComponent[] = []): number {
  return components.reduce((total, component) => total + countOne(component), 0)
}

function countOne({ type, blob }: NewComponent): number {
  const stored = getStoredType(type)
  if (GAMES.has(stored)) return RULERS_A_GAME
  if (stored === getStoredType(TYPE.TOOL) && blob?.toolType === 'calculator') return RULERS_A_CALCULATOR
  const isLight = LIGHT.has(stored) || (FRAMED.has(stored) && blob?.isLink)
  // The school is asked for each subscription.
  if (isLight && !blob?.subscriptionProductId) return 0
  return isLight || PLAYERS.has(stored) ? 1 / PLAYERS_A_RULER : 1
}
