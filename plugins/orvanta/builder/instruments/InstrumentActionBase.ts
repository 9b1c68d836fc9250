import { type Pair, type Size, toDeg, toRad } from '#foundation/utils/geometry.ts'
import { along } from '#lesson/stage/geometry/lines.ts'
import type { Point } from '#lesson/stage/geometry/Point.ts'
import { Transform } from '#lesson/stage/geometry/Transform.ts'
import type { PenPoint } from '#lesson/stage/ink/pens.ts'

export type Phase = 'down' | 'move' | 'up'
export type Corner = 'tl' | 'tr' | 'br' | 'bl'
export type Properties = Readonly<Record<string, unknown>>

/** An instrument as it was when it was pressed. */
export interface Grip {
  T: Transform
  properties: Properties
  start: Point
  card: Size
}

/** What a pointer's place comes to. Nothing that the grip holds is changed. */
export interface Outcome {
  T?: Transform
  properties?: Properties
  /** Where the pen draws. */
  point?: PenPoint
  isRemoved?: boolean
}

/** The pointer is in card pixels. */
export type Handler = (pointer: Point, grip: Grip, phase: Phase) => Outcome

export const LARGEST = 5000

const MIDDLE: Pair = [0.5, 0.5]

/** What all instruments do alike. */
export const InstrumentActionBase = {
  /** The spot that is held stays on the card, from where it can be fetched again. */
  move({ x, y }, { T, start, card }) {
    const within = (place: number, from: number, end: number) =>
      Math.min(Math.max(place, Math.min(from, 0)), Math.max(from, end))
    const [dx, dy] = [within(x, start.x, card.width) - start.x, within(y, start.y, card.height) - start.y]
    return { T: new Transform({ ...T, x: T.x + dx, y: T.y + dy }) }
  },
  rotate: rotateAround(MIDDLE),
  remove: (_, __, phase) => ({ isRemoved: phase === 'up' }),
} satisfies Record<string, Handler>

/** Turns in whole degrees, so that the angle that an instrument shows is the one that it has. */
export function rotateAround(pivot: Pair): Handler {
  return (pointer, { T, start }) => {
    const at = pointOf(T, pivot)
    const angle = T.rangle + lineAngle(at, pointer) - lineAngle(at, start)
    return { T: turnedTo(T, toRad(Math.round(toDeg(angle))), pivot) }
  }
}

interface Resizing {
  /** The point of the box that stays where it is. */
  pivot: Pair
  /** How much wider a drag of one pixel makes it, along the instrument and across it. */
  growth: Pair
  smallest: number
  uniformScale?: boolean
}

/** Sets the width in whole pixels. The height stays, unless the scale is uniform. */
export function resizeFrom({ pivot, growth, smallest, uniformScale }: Resizing): Handler {
  return (pointer, { T, start }) => {
    const [from, to] = [T.fromCard(start), T.fromCard(pointer)]
    const wished = Math.round(T.w + (to.x - from.x) * growth[0] + (to.y - from.y) * growth[1])
    const w = Math.min(LARGEST, Math.max(smallest, wished))
    return { T: keeping(pivot, T, new Transform({ ...T, w, h: uniformScale ? (T.h * w) / T.w : T.h })) }
  }
}

/** Draws at the point of an edge that is nearest to the pointer. */
export function drawAlong(edge: readonly [Corner, Corner]): Handler {
  return (pointer, { T }) => ({ point: closestPointOnEdge(T, edge, pointer) })
}

/** Switches a property when the button is let go. */
export function toggle(name: string, next: (value: unknown) => unknown = (value) => !value): Handler {
  return (_, { properties }, phase) =>
    phase === 'up' ? { properties: { ...properties, [name]: next(properties[name]) } } : {}
}

export function closestPointOnEdge(T: Transform, [from, to]: readonly [Corner, Corner], pointer: Point): Point {
  const [tl, tr, br, bl] = T.corners
  const cornerDict = { tl, tr, br, bl }
  const [start, end] = [cornerDict[from], cornerDict[to]]
  const { at, length } = along(start, end)
  const ahead = ((pointer.x - start.x) * (end.x - start.x) + (pointer.y - start.y) * (end.y - start.y)) / (length || 1)
  return at(Math.min(length, Math.max(0, ahead)))
}

export function turnedTo(T: Transform, angle: number, pivot: Pair): Transform {
  return keeping(pivot, T, T.clone().rotate(angle - T.rangle))
}

/** Where on the card a point of the box is, given by fractions of its width and height. */
export const pointOf = (T: Transform, [x, y]: Pair): Point => T.toCard({ x: x * T.w, y: y * T.h })

export const lineAngle = (from: Point, to: Point): number => Math.atan2(to.y - from.y, to.x - from.x)

function keeping(pivot: Pair, before: Transform, after: Transform): Transform {
  const [was, is] = [pointOf(before, pivot), pointOf(after, pivot)]
  return new Transform({ ...after, x: after.x + was.x - is.x, y: after.y + was.y - is.y })
}
