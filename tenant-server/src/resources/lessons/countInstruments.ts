import { COMPONENT_TYPE as TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'

/** A ruler has hundreds of lines. A calculator works out ten curves, point by point. */
const RULERS_A_CALCULATOR = 5

/** Each shows a page of its own in a frame. */
const FRAMED = new Set(
  [
    ...[TYPE.WEBPAGE, TYPE.WEB, TYPE.EMBEDDABLE, TYPE.WIDGET, TYPE.HTM, TYPE.HTML],
    ...[TYPE.THREE_D_MODEL, TYPE.SIMULATION, TYPE.GRAPH_CALCULATOR],
  ].map(getStoredType),
)

/** How much work a card's instruments and framed pages are for a page, in rulers. */
export function countInstruments(components: readonly NewComponent[] = []): number {
  const instruments = components.filter(({ type }) => getStoredType(type) === getStoredType(TYPE.TOOL))
  const calculators = instruments.filter(({ blob }) => blob?.toolType === 'calculator')
  const frames = components.filter(({ type, blob }) => FRAMED.has(getStoredType(type)) && !blob?.isLink)
  return instruments.length + calculators.length * (RULERS_A_CALCULATOR - 1) + frames.length
}
