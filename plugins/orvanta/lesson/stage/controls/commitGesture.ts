import { ComponentEditingService } from '../../commands/ComponentEditingService.ts'
import { changeEvents } from '../../commands/changeEvents.ts'
import { type EditHandlers, sendEdit } from '../../commands/sendEdit.ts'
import {
  findByTargetId,
  getOnFailure,
  getOnSuccess,
  getRuntime,
  getTriggerTarget,
} from '../../model/actions/runtime.ts'
import type { Component } from '../../model/Component.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { Card } from '../../model/Lesson.ts'
import type { Point } from '../geometry/Point.ts'
import { boundingBox, boxHolds } from './boundingBox.ts'
import { asShown } from './selection.ts'

export interface GestureEnd {
  src: EditHandlers
  /** The card at the press. */
  before: Card
  /** The card now, which a co-editor may have changed meanwhile. */
  card: Card
  after: Component[]
  /** The component with a drag action that was let go in front of a class. */
  dropped?: Component
  /** Where the pointer let go. */
  point: Point
}

/** Raises the events of a finished gesture, all in one turn, so that they are one step to undo. */
export async function commitGesture({ src, before, card, after, dropped, point }: GestureEnd): Promise<void> {
  const changed = after.filter(({ id }) => card.components.some((component) => component.id === id))
  const present = (component: Component) => changed.find(({ id }) => id === component.id) ?? component
  const runtime = getRuntime(dropped)
  const isHit = dropped && landsOnTarget(present(dropped), point, card)
  // The move back would leave a group's members and joined lines behind, so what has those doesn't leave at all.
  const takesAlong = changed.some(({ id }) => id !== dropped?.id)
  const staysBehind = dropped && !isHit && takesAlong && getOnFailure(runtime).length > 0

  const events = staysBehind ? [] : changeEvents(card.id, before.components, changed)
  const sent = events.map((event) => sendEdit(src.onComponentEvent, { src, ...event, isPlayed: true }))
  if (dropped) {
    const components = staysBehind ? card.components : card.components.map(present)
    const ops = isHit ? getOnSuccess(runtime) : getOnFailure(runtime)
    ComponentEditingService.invokeRuntime({ src, card: { ...card, components }, ops })
  }
  await Promise.all(sent)
}

/** Either the pointer or the middle of what it carries is over the target. */
function landsOnTarget(dropped: Component, pointer: Point, card: Card): boolean {
  const target = findByTargetId(card.components, getTriggerTarget(getRuntime(dropped)))
  if (!target) return false
  const goal = boundingBox(asShown(target, card.components, getCardSize(card)))
  const { center: x, middle: y } = boundingBox(dropped)
  return boxHolds(goal, pointer) || boxHolds(goal, { x, y })
}
