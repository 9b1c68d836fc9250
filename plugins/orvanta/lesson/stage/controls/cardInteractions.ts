import { COMPONENT_TRIGGER, getRestrictors, getRuntime, getTriggerType } from '../../model/actions/runtime.ts'
import type { Component, Restrictors } from '../../model/Component.ts'
import { CARD_MODES, type CardMode } from '../card/modes.ts'

/** What a teacher has given a component to do. */
export function componentActions(component: Component): { cloneable: boolean; actionable: boolean; anchor: boolean } {
  const runtime = getRuntime(component)
  const { cloneOnDrag, showAndHide, reorder, dragAndDrop, goToCard } = runtime.builder ?? {}
  const cloneable = Boolean(cloneOnDrag || component.styles?.cloneable)
  const actionable = Boolean(showAndHide || reorder || dragAndDrop || goToCard || (runtime.trigger && !cloneable))
  return { cloneable, actionable, anchor: Boolean(restrictorsOf(component).anchor) }
}

/** Outside the builder an anchored component takes no press. */
export function componentShouldBeAncored(mode: CardMode | undefined, component: Component): boolean {
  return mode !== CARD_MODES.BUILDER && componentActions(component).anchor
}

/** Media come anchored by a style, which holds until the teacher has anchored or freed them. */
export function restrictorsOf(component: Component): Restrictors {
  return { anchor: component.styles?.anchor, ...getRestrictors(getRuntime(component)) }
}

/** What may be done to a component by hand. Anchors don't hold in the builder, nor what is there to be dragged. */
export function freedomsOf(component: Component, inBuilder = false) {
  const { anchor, anchorMove, anchorResize, anchorRotate } = inBuilder ? ({} as Restrictors) : restrictorsOf(component)
  return {
    move: isDraggable(component) || (!anchor && !anchorMove),
    resize: !anchor && !anchorResize,
    rotate: !anchor && !anchorRotate,
  }
}

export const isDraggable = (component: Component) => getTriggerType(getRuntime(component)) === COMPONENT_TRIGGER.DRAG
