import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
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

/** Whatever is put into the box of a drag exercise lies on it, but for a picture or shape that is larger than the box. */
function findPutInBoxes(moved: Component[], pointer: Point, card: Card): Component[] {
  const isBox = (one: Component) => getRuntime(one).builder?.dragAndDrop
  // Who moves a box puts nothing into one.
  const boxes = moved.some(isBox) ? [] : card.components.filter(isBox).map((one) => boxOf(one, card))
  return moved.filter((one) => {
    const { width, height } = boundingBox(one)
    // Of a text only the words are seen, however wide its frame is.
    const fits = (box: BoundingBox) => one.type === COMPONENT_TYPE.TEXT || width * height <= box.width * box.height
    return boxes.some((box) => isOver(box, one, pointer) && fits(box))
  })
}

const boxOf = (component: Component, card: Card) => boundingBox(asShown(component, card.components, getCardSize(card)))

/** Either the pointer or the middle of what it carries is over the box. */
function isOver(box: BoundingBox, carried: Component, pointer: Point): boolean {
  const { center: x, middle: y } = boundingBox(carried)
  return boxHolds(box, pointer) || boxHolds(box, { x, y })
}
