import { deepcopy } from '#foundation/utils/deepcopy.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { isGroup, withMembers } from '../../commands/groupComponents.ts'
import type { Component } from '../../model/Component.ts'
import {
  applyUpdateToAttachedShapes,
  componentTransientId,
  findConnectedLineComponents,
} from '../geometry/connectedLines.ts'
import type { Point } from '../geometry/Point.ts'
import { freedomsOf } from './cardInteractions.ts'
import { computeGroupInteraction } from './computeGroupInteraction.ts'
import { findGuides } from './findGuides.ts'
import type { AnchorAction, Guide, Guides, JoinPoint } from './interaction.ts'
import { findJoinPoints } from './moves/moveLineEnd.ts'
import { translate } from './moves/translate.ts'
import { selectionFrame } from './selection.ts'

export const LINE_END_ROLE = 'line-end-anchor'

export interface GestureStart {
  /** The card's components as they are shown at the press. */
  components: readonly Component[]
  card: Size
  selected: readonly Component[]
  anchor: AnchorAction
  start: Point
  inBuilder: boolean
  scaleFactor: number
}

/**
 * One drag of an anchor. It works on copies, and every move starts from the records as they were at the press. What
 * doesn't change with the pointer (who takes part, guides, vertices to join) is found once.
 */
export class Gesture {
  readonly isMove: boolean
  readonly joinPoints: JoinPoint[]
  private readonly begun: GestureStart
  /** What the anchor's move function is given. */
  private readonly subjects: readonly Component[]
  /** All that may change, and the shapes that its lines are joined to. */
  private readonly involved: Component[]
  private readonly guides: Required<Guides>
  private changed: Component[] = []

  constructor(begun: GestureStart) {
    this.begun = begun
    const { components, anchor, inBuilder } = begun
    const isMove = anchor.onInteractionMove === translate
    this.isMove = isMove
    const chosen = isMove ? withAttachedShapes(begun.selected, components, inBuilder) : begun.selected
    // In front of a class each keeps to its own restrictors; in the builder several snap to the guides as one.
    const frame = isMove && !inBuilder ? undefined : selectionFrame(chosen, components)
    this.subjects = frame ? [frame] : chosen

    const moved = withMembers(components, chosen)
    const names = new Set(moved.map(componentTransientId))
    const lines = findConnectedLineComponents(components).filter(
      (line) => names.has(componentTransientId(line)) || jointsOf(line).some((name) => names.has(name)),
    )
    const moving = new Set([...names, ...lines.map(componentTransientId)])
    const joined = new Set(lines.flatMap(jointsOf))
    const isAmong = (known: Set<string>) => (component: Component) => known.has(componentTransientId(component))
    this.involved = components.filter((one) => isGroup(one) || isAmong(moving)(one) || isAmong(joined)(one))

    const others = components.filter((component) => !isAmong(moving)(component) && !isGroup(component))
    this.guides = isMove && inBuilder ? findGuides(others, begun.card) : { xGuides: [], yGuides: [] }
    this.joinPoints = anchor.role === LINE_END_ROLE ? findJoinPoints(others) : []
  }

  /** The copies to show for a place of the pointer, and the guides that they have snapped to. */
  move(point: Point): { copies: Component[]; guides: Required<Guides> } {
    const { anchor, start, inBuilder, scaleFactor } = this.begun
    const guides = { xGuides: this.guides.xGuides.map(copyOf), yGuides: this.guides.yGuides.map(copyOf) }
    const selectedComponents = this.subjects.map((subject, index) => {
      const copy = deepcopy(subject)
      // A turn that may go one way only is added up step by step.
      const { lastAngle, currentAngle } = this.changed[index]?.blob ?? {}
      if (lastAngle !== undefined) Object.assign(copy.blob, { lastAngle, currentAngle })
      return copy
    })
    const context = { startPointInCardSpace: start, currentPointInCardSpace: point, joinPoints: this.joinPoints }
    this.changed = anchor.onInteractionMove?.({ ...context, inBuilder, selectedComponents, guides, scaleFactor }) ?? []

    // A group is stored upright, but its frame turns with the hand.
    const copies = [...this.outcome(this.changed), ...this.changed.filter(isGroup)]
    const isActive = ({ active }: Guide) => active
    return { copies, guides: { xGuides: guides.xGuides.filter(isActive), yGuides: guides.yGuides.filter(isActive) } }
  }

  /** The changed components as they are to be stored. */
  complete(): Component[] {
    const { onInteractionComplete } = this.begun.anchor
    return this.outcome(onInteractionComplete?.({ movingComponents: deepcopy(this.changed) }) ?? this.changed)
  }

  private outcome(changed: Component[]): Component[] {
    return computeGroupInteraction({ components: this.involved }, this.subjects, changed).movingComponents
  }
}

const copyOf = (guide: Guide): Guide => ({ ...guide })

const jointsOf = ({ blob }: Component) => [blob.joinHead, blob.joinTail].filter((name) => name !== undefined)

/** A line that is moved as a whole takes along the shapes that it is joined to, where they may move. */
function withAttachedShapes(selected: readonly Component[], components: readonly Component[], inBuilder: boolean) {
  const moved = withMembers(components, selected)
  const attached = applyUpdateToAttachedShapes({ components: [...components] }, [], moved).selectedComponents
  return [...selected, ...attached.filter((shape) => freedomsOf(shape, inBuilder).move)]
}
