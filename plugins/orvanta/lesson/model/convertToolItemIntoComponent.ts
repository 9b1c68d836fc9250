import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { NewComponent } from './Component.ts'

/** What a tool places: a whole component, or the name and the settings of an instrument. */
export interface ToolItem extends Partial<NewComponent> {
  /** It goes onto a new card after the current one. */
  newCard?: boolean
  toolType?: string
  url?: string
  properties?: Record<string, unknown>
}

export function convertToolItemIntoComponent(item: ToolItem): NewComponent {
  const { type = COMPONENT_TYPE.TOOL, styles, blob, resource, toolType, url, properties, _focusOnCreate } = item
  return {
    type,
    styles: { left: 0, top: 0, ...styles },
    blob: { toolType, url, properties, ...blob },
    resource,
    _focusOnCreate,
  }
}
