import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component, ComponentStyles } from './Component.ts'

/** Of a picture whose size is known once it is loaded: it then goes where its card has room, else into the middle. */
export const NEW_PICTURE: ComponentStyles = { centerHorizontally: true, centerVertically: true }

export function seeksRoom(component: Component): boolean {
  const { centerHorizontally, centerVertically } = placingOf(component)
  return component.type === COMPONENT_TYPE.IMAGE && Boolean(centerHorizontally && centerVertically)
}

/** Some lessons keep the two flags in a field of their own. */
export function placingOf({ styles }: Component): ComponentStyles {
  return { ...styles, ...(styles.renderingFlags as object) }
}
