import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { ComponentEditingService } from '../../commands/ComponentEditingService.ts'
import { changeEvents } from '../../commands/changeEvents.ts'
import { outermost, withMembers } from '../../commands/groupComponents.ts'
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
import { type BoundingBox, boundingBox, boxHolds } from './boundingBox.ts'
import { asShown } from './selection.ts'

export interface GestureEnd {
  src: EditHandlers
  /** The card at the press. */
  before: Card
  /** The card now, which a co-editor may have changed meanwhile. */
  card: Card
  after: Component[]
  /** It has carried them to another place, and neither stretched nor turned them. */
  isMove?: boolean
  /** The component with a drag action that was let go in front of a class. */
  dropped?: Component
  /** Where the pointer let go. */
  point: Point
}

/** Raises the events of a finished gesture, all in one turn, so that they are one step to undo. */
export async function commitGesture({ src, before, card, after, isMove, dropped, point }: GestureEnd): Promise<void> {
  const changed = after.filter(({ id }) => card.components.some((component) => component.id === id))
  const present = (component: Component) => changed.find(({ id }) => id === component.id) ?? component
  const runtime = getRuntime(dropped)
  const isHit = dropped && landsOnTarget(present(dropped), point, card)
  // The move back would leave a group's members and joined lines behind, so what has those doesn't leave at all.
  const takesAlong = changed.some(({ id }) => id !== dropped?.id)
  const staysBehind = dropped && !isHit && takesAlong && getOnFailure(runtime).length > 0

  const events = staysBehind ? [] : changeEvents(card.id, before.components, changed)
  const sent = events.map((event) => sendEdit(src.onComponentEvent, { src, ...event, isPlayed: true }))
  if (isMove) {
    const moved = events.flatMap(({ data }) => data.components.map(({ component }) => component))
    ComponentEditingService.bringToFront({ src, card, components: findPutInBoxes(moved, point, card), isPlayed: true })
  }
  if (dropped) {
    const components = staysBehind ? card.components : card.components.map(present)
    const ops = isHit ? getOnSuccess(runtime) : getOnFailure(runtime)
    ComponentEditingService.invokeRuntime({ src, card: { ...card, components }, ops })
  }
  await Promise.all(sent)
}

function landsOnTarget(dropped: Component, pointer: Point, card: Card): boolean {
  const target = findByTargetId(card.components, getTriggerTarget(getRuntime(dropped)))
  return target !== undefined && isOver(boxOf(target, card), dropped, pointer)
}

/** What lies on the box of a drag exercise from now on: all that was put there, but for what would cover the box. */
function findPutInBoxes(moved: Component[], pointer: Point, card: Card): Component[] {
  const boxes = card.components
    .filter((one) => getRuntime(one).builder?.dragAndDrop && !moved.some(({ id }) => id === one.id))
    .map((one) => boxOf(one, card))
  return outermost(moved).filter((piece) =>
    boxes.some(
      (box) => isOver(box, piece, pointer) && !withMembers(moved, [piece]).some((one) => wouldCover(one, box)),
    ),
  )
}

/** A map lies under its boxes. Of a text only the words are seen, however wide its frame is. */
function wouldCover(component: Component, box: BoundingBox): boolean {
  const { width, height } = boundingBox(component)
  const isSeen = component.type !== COMPONENT_TYPE.TEXT && component.type !== COMPONENT_TYPE.GROUP
  return isSeen && width * height > box.width * box.height
}

const boxOf = (component: Component, card: Card) => boundingBox(asShown(component, card.components, getCardSize(card)))

/** Either the pointer or the middle of what it carries is over the box. */
function isOver(box: BoundingBox, carried: Component, pointer: Point): boolean {
  const { center: x, middle: y } = boundingBox(carried)
  return boxHolds(box, pointer) || boxHolds(box, { x, y })
}
