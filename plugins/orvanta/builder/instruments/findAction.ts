import type { Pair } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/stage/geometry/Point.ts'
import type { Transform } from '#lesson/stage/geometry/Transform.ts'
import type { Lang } from '#strings/root.ts'
import {
  type Corner,
  closestPointOnEdge,
  drawAlong,
  type Handler,
  InstrumentActionBase,
  type Properties,
} from './InstrumentActionBase.ts'

export interface ButtonAction {
  action: keyof Lang['cardTools']['actions']
  icon: string
  /** Its width, in card pixels. */
  radius: number
  /** In fractions of the instrument's width and height. */
  center: Pair
  handler: Handler
  /** Of a switch. */
  isOn?(properties: Properties): boolean
}

/** A round area that isn't drawn. A radius below 1 is a share of the instrument's width. */
interface AreaAction {
  action: string
  radius: number
  center: Pair
  handler: Handler
}

interface EdgeAction {
  action: string
  line: readonly [Corner, Corner]
  distance: number
  handler: Handler
}

export type InstrumentAction = ButtonAction | AreaAction | EdgeAction

/** Half a fingertip, in pixels of the screen. */
const FINGER = 22

const MOVE: AreaAction = { action: 'move', radius: Infinity, center: [0.5, 0.5], handler: InstrumentActionBase.move }

export function button(action: ButtonAction['action'], center: Pair, handler: Handler): ButtonAction {
  return { action, center, handler, icon: ICONS[action], radius: 18 }
}

const ICONS: Record<ButtonAction['action'], string> = {
  remove: 'p-icon-times',
  resize: 'p-icon-expand',
  rotate: 'p-icon-rotate-left',
  toggleDrawArc: 'p-icon-tool-arc-lines',
  toggleFullProtractor: 'p-icon-eye',
  toggleMetric: 'p-icon-eye',
  toggleStandard: 'p-icon-eye',
}

export const edge = (action: string, ...line: [Corner, Corner]): EdgeAction => ({
  action,
  line,
  distance: 10,
  handler: drawAlong(line),
})

export const isButton = (action: InstrumentAction): action is ButtonAction => 'icon' in action
export const isEdge = (action: InstrumentAction): action is EdgeAction => 'line' in action

/** What a press on an instrument means: the nearest button, else the nearest edge or an area, else its body. */
export function findAction(
  actions: readonly InstrumentAction[],
  T: Transform,
  press: Point,
  scale: number,
): InstrumentAction {
  const distanceTo = (action: InstrumentAction) => {
    const { x, y } = isEdge(action) ? closestPointOnEdge(T, action.line, press) : T.toCard(centerOf(action, T))
    return Math.hypot(x - press.x, y - press.y)
  }
  const reached = actions.filter((action) => distanceTo(action) <= reachOf(action, T, scale))
  const nearest = (some: InstrumentAction[]) => some.toSorted((a, b) => distanceTo(a) - distanceTo(b))[0]
  const [pressedButton, pressedEdge] = [nearest(reached.filter(isButton)), nearest(reached.filter(isEdge))]
  // A button reaches beyond its drawing only where there is room: an edge beside it can still be drawn along.
  const isCrowded = pressedButton && pressedEdge && distanceTo(pressedEdge) < distanceTo(pressedButton) - 9
  return (isCrowded ? pressedEdge : pressedButton) ?? pressedEdge ?? reached[0] ?? MOVE
}

/** How far from its centre or its edge an action answers, in card pixels. */
export function reachOf(action: InstrumentAction, T: Transform, scale: number): number {
  if (isEdge(action)) return action.distance * Math.min(2, Math.max(1, 1 / scale))
  if (action.radius < 1) return action.radius * T.w
  return Math.max(isButton(action) ? action.radius / 2 : action.radius, FINGER / scale)
}

/** In the instrument's own drawing. A button doesn't stick out over its top or left edge. */
export function centerOf(action: ButtonAction | AreaAction, { w, h }: Transform): Point {
  const least = isButton(action) ? action.radius / 2 : 0
  return { x: Math.max(least, w * action.center[0]), y: Math.max(least, h * action.center[1]) }
}
