import type { EditEvent } from '../../editing/EditEvent.ts'
import type { Component } from '../../model/Component.ts'
import type { Card } from '../../model/Lesson.ts'
import type { InteractionMode } from '../card/modes.ts'
import type { Point } from '../geometry/Point.ts'
import type { PointerRecord } from './createPointerEvents.ts'

/** A line that a moved component snaps to: upright among the `xGuides`, level among the `yGuides`. */
export interface Guide {
  value: number
  /** For centres; the others are for edges. */
  inner: boolean
  /** The id of what it was taken from. */
  source: string
  active?: boolean
  /** How far it reaches along the other axis. */
  from: number
  to: number
}

export interface Guides {
  xGuides?: Guide[]
  yGuides?: Guide[]
}

/** A vertex that a line's end can be joined to. */
export interface JoinPoint extends Point {
  /** What lines call its shape. */
  shape: string
  vertex: number
}

export interface InteractionContext {
  inBuilder: boolean
  /** Copies of the records as they were at the press, for the move function to change and hand back. */
  selectedComponents: Component[]
  startPointInCardSpace: Point
  currentPointInCardSpace: Point
  guides?: Guides
  joinPoints?: JoinPoint[]
  scaleFactor?: number
}

export type MoveFunction = (context: InteractionContext) => Component[]

/** What dragging an anchor does. */
export interface AnchorAction {
  role?: string
  /** A finger that misses it by a little presses the neighbour, if one is there. */
  yields?: boolean
  onInteractionMove?: MoveFunction
  onInteractionComplete?: (context: { movingComponents: Component[] }) => Component[]
}

/** An arrow key moves a handle, in card units. */
export type OnStep = (anchor: AnchorAction, handle: Element, by: Point) => unknown

export interface DragStart {
  target: EventTarget | null
  /** There when an anchor was pressed. */
  anchorProps?: AnchorAction
  /** In the page. */
  start: Point
  press: PointerRecord
}

export function dragStartOf(press: PointerRecord, anchorProps?: AnchorAction): DragStart {
  return { target: press.event.target, anchorProps, start: { x: press.pointer.pageX, y: press.pointer.pageY }, press }
}

export interface CoEditor {
  firstName?: string
  lastName?: string
  namesakeLogin?: string
}

/** While an action is edited: the attributes of the chosen components' frames by id, and `pickMode`. */
export type ActionDecorations = Record<string, unknown>

export type OnModeChange = (mode?: InteractionMode) => void

/** The right button asks for a frame's menu, at its own place. */
export interface MenuRequest {
  /** The id of the component that the frame is for. */
  id: string
  clientX: number
  clientY: number
}

/** What the interaction layer gives every control. */
export interface ControlProps {
  model: Component
  cardModel?: Card
  /** The stage's pixels for one card unit. */
  scaleFactor: number
  inBuilder?: boolean
  /** The card's size. */
  width?: number
  height?: number
  interactionMode?: InteractionMode
  selectedComponents?: readonly Component[]
  movingComponents?: readonly Component[]
  selectedByUser?: Record<string, CoEditor | undefined>
  actionDecorations?: ActionDecorations
  contextMenuEnable?: boolean
  menuRequest?: MenuRequest
  /** A gesture is under way, and the handles are out of its sight. */
  hideAnchors?: boolean
  /** Presses inside the frame reach what lies beneath. */
  clickThrough?: boolean
  onModeChange?: OnModeChange
  onDragStart?: (event: Event, dragStart: DragStart) => void
  onStep?: OnStep
  onSelectionDidCreate?: (event: Event, dragStart: DragStart, components: Component[]) => unknown
  onComponentEvent?: (event: EditEvent) => unknown
  onCardEvent?: (event: EditEvent) => unknown
  onActionSelectComponent?: (component: Component) => unknown
  onContextMenuAction?: (action: string, onModeChange?: OnModeChange) => void
  onDoubleClick?: (event: MouseEvent, model: Component) => void
}
