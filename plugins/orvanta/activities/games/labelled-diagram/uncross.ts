import { intersectLineSegments } from '#foundation/utils/geometry.ts'
import type { Point } from '../../kit/DisplayObject.ts'

const MOST_EXCHANGES = 200

/**
 * The labels in an order in which their lines don't cross. The line of the k-th runs from the k-th anchor to its end;
 * a label without an end has no line, and keeps its place.
 */
export function uncross<Label>(labels: Label[], anchors: Point[], endOf: (label: Label) => Point | undefined): Label[] {
  const order = [...labels]
  const lineAt = (index: number): [number, number, number, number] | undefined => {
    const [start, end] = [anchors[index]!, endOf(order[index]!)]
    return end && [start.x, start.y, end.x, end.y]
  }
  const cross = (one: number, other: number) => {
    const [first, second] = [lineAt(one), lineAt(other)]
    const meeting = first && second && intersectLineSegments(...first, ...second)
    return meeting?.onLine1 && meeting.onLine2
  }
  const partnerOf = (one: number) => order.findLastIndex((_, other) => other > one && cross(one, other))

  for (let exchanges = 0; exchanges < MOST_EXCHANGES; exchanges++) {
    const one = order.findIndex((_, index) => partnerOf(index) >= 0)
    if (one < 0) break
    const other = partnerOf(one)
    ;[order[one], order[other]] = [order[other]!, order[one]!]
  }
  return order
}
