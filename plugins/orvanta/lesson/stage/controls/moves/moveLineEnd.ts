import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component } from '../../../model/Component.ts'
import { asItIsSeen, componentTransientId, shapeVertices } from '../../geometry/connectedLines.ts'
import { boxAround, type Point } from '../../geometry/Point.ts'
import { ShapePaths } from '../../geometry/ShapePaths.ts'
import { readEnds } from '../../geometry/Transform.ts'
import { freedomsOf } from '../cardInteractions.ts'
import type { JoinPoint, MoveFunction } from '../interaction.ts'

export const LINE_ENDS = ['Tail', 'Head'] as const
export type LineEnd = (typeof LINE_ENDS)[number]

/** Nearer than this to a vertex, in the stage's pixels, an end joins it. */
const JOIN_DISTANCE = 16
/** An end that is this near to level or upright, in card units, becomes so. */
const STRAIGHTEN_DISTANCE = 5

/** The move function of a line's end: on a shape's vertex it joins that, anywhere else it is free. */
export function moveLineEnd(end: LineEnd): MoveFunction {
  return (context) => {
    const { selectedComponents, startPointInCardSpace: start, currentPointInCardSpace: current } = context
    for (const line of selectedComponents) {
      if (!freedomsOf(line, context.inBuilder).resize) continue
      const [moved, other] = end === 'Head' ? endsOf(line).toReversed() : endsOf(line)
      const free = { x: moved!.x + current.x - start.x, y: moved!.y + current.y - start.y }
      const joint = nearest(context.joinPoints ?? [], free, JOIN_DISTANCE / (context.scaleFactor ?? 1))
      const place = joint ?? { x: straightened(free.x, other!.x), y: straightened(free.y, other!.y) }
      setEnds(line, ...(end === 'Head' ? ([other!, place] as const) : ([place, other!] as const)))
      if (joint) Object.assign(line.blob, { [`join${end}`]: joint.shape, [`join${end}Vert`]: joint.vertex })
      else part(line, end)
    }
    return selectedComponents
  }
}

/** Where a line's ends are seen on the card. */
export function endsOf(line: Component): [tail: Point, head: Point] {
  return readEnds(asItIsSeen(line))!
}

/** Has a copy say by its ends alone where it lies. */
export function setEnds(line: Component, tail: Point, head: Point): void {
  Object.assign(line.styles, asItIsSeen(line), boxAround([tail, head]))
  Object.assign(line.styles, { x1: tail.x, y1: tail.y, x2: head.x, y2: head.y })
}

export function part(line: Component, end: LineEnd): void {
  delete line.blob[`join${end}`]
  delete line.blob[`join${end}Vert`]
}

/** The vertices of all shapes but the lines. */
export function findJoinPoints(components: readonly Component[]): JoinPoint[] {
  const shapes = components.filter((shape) => shape.type === COMPONENT_TYPE.SHAPE && !ShapePaths.isOpenShape(shape))
  return shapes.flatMap((shape) =>
    verticesOrNone(shape).map((point, vertex) => ({ ...point, vertex, shape: componentTransientId(shape) })),
  )
}

/** A broken shape shows a placeholder, and has nothing to join or to edit. */
export function verticesOrNone(shape: Component): Point[] {
  try {
    return shapeVertices(shape)
  } catch {
    return []
  }
}

function nearest(points: JoinPoint[], { x, y }: Point, within: number): JoinPoint | undefined {
  const distanceOf = (point: Point) => Math.hypot(point.x - x, point.y - y)
  return points.filter((point) => distanceOf(point) < within).sort((a, b) => distanceOf(a) - distanceOf(b))[0]
}

const straightened = (value: number, other: number) => (Math.abs(value - other) < STRAIGHTEN_DISTANCE ? other : value)
