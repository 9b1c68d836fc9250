export type Pair = [x: number, y: number]

/** The way of the pen from its press to its release. */
export type Stroke = Pair[]

export interface Bounds {
  left: number
  top: number
  right: number
  bottom: number
  width: number
  height: number
  /** The middle. */
  x: number
  y: number
}

export function boundsOf(strokes: readonly Stroke[]): Bounds {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const [x, y] of strokes.flat()) {
    left = Math.min(left, x)
    right = Math.max(right, x)
    top = Math.min(top, y)
    bottom = Math.max(bottom, y)
  }
  const middle = { x: (left + right) / 2, y: (top + bottom) / 2 }
  return { left, top, right, bottom, width: right - left, height: bottom - top, ...middle }
}

export const distance = ([ax, ay]: Pair, [bx, by]: Pair): number => Math.hypot(bx - ax, by - ay)

export function distanceToSegment(point: Pair, from: Pair, to: Pair): number {
  const [dx, dy] = [to[0] - from[0], to[1] - from[1]]
  const along = ((point[0] - from[0]) * dx + (point[1] - from[1]) * dy) / (dx * dx + dy * dy || 1)
  const share = Math.min(1, Math.max(0, along))
  return distance(point, [from[0] + share * dx, from[1] + share * dy])
}

/** Each point with the next; a single point with itself. */
export function segmentsOf(stroke: Stroke): Array<[Pair, Pair]> {
  return stroke.length === 1 ? [[stroke[0]!, stroke[0]!]] : stroke.slice(1).map((to, place) => [stroke[place]!, to])
}

export const lengthOf = (stroke: Stroke): number =>
  segmentsOf(stroke).reduce((sum, [from, to]) => sum + distance(from, to), 0)

/** The same way with its points `step` apart, however quick the hand was. Both ends stay. */
export function resample(stroke: Stroke, step: number): Stroke {
  const points = stroke.slice(0, 1)
  let due = step
  for (const [from, to] of segmentsOf(stroke)) {
    const length = distance(from, to)
    for (; due < length; due += step)
      points.push([from[0] + ((to[0] - from[0]) * due) / length, from[1] + ((to[1] - from[1]) * due) / length])
    due -= length
  }
  return [...points, ...stroke.slice(1).slice(-1)]
}
