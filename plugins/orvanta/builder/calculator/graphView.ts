import type { Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/stage/geometry/Point.ts'

/** The middle of what is shown, and how many units the graph's shorter side spans. */
export interface GraphView extends Point {
  span: number
}

export const HOME_VIEW: GraphView = { x: 0, y: 0, span: 20 }

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))

/** Within these bounds numbers are exact enough to draw with. */
export function limitView({ x, y, span }: GraphView): GraphView {
  return { x: clamp(x, -1e6, 1e6), y: clamp(y, -1e6, 1e6), span: clamp(span, 1e-3, 1e7) }
}

export const pixelsPerUnit = ({ span }: GraphView, { width, height }: Size): number => Math.min(width, height) / span

/** Enlarges by a factor, and brings what was at one pixel of the graph to another. */
export function moveView(view: GraphView, size: Size, from: Point, to: Point, factor = 1): GraphView {
  const zoomed = limitView({ ...view, span: view.span / factor })
  const [before, after] = [pixelsPerUnit(view, size), pixelsPerUnit(zoomed, size)]
  const shift = (start: number, end: number, length: number) =>
    (start - length / 2) / before - (end - length / 2) / after
  return limitView({
    x: view.x + shift(from.x, to.x, size.width),
    y: view.y - shift(from.y, to.y, size.height),
    span: zoomed.span,
  })
}

/** The least of 1, 2 and 5 times a power of ten that is not below the given step. */
export function roundStep(least: number): number {
  const power = 10 ** Math.floor(Math.log10(least))
  return power * ([1, 2, 5].find((factor) => factor * power >= least) ?? 10)
}

export function multiplesBetween(from: number, to: number, step: number): number[] {
  const first = Math.ceil(from / step - 1e-9)
  return Array.from({ length: Math.floor(to / step + 1e-9) - first + 1 }, (_, index) => (first + index) * step)
}
