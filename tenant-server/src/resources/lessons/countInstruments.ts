import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'

/** A ruler has hundreds of lines. A calculator works out ten curves, point by point. */
const RULERS_A_CALCULATOR = 5

/** How much work a card's instruments are for a page, in rulers. */
export function countInstruments(components: readonly NewComponent[] = []): number {
  const instruments = components.filter(({ type }) => getStoredType(type) === getStoredType(COMPONENT_TYPE.TOOL))
  const calculators = instruments.filter(({ blob }) => blob?.toolType === 'calculator')
  return instruments.length + calculators.length * (RULERS_A_CALCULATOR - 1)
}
