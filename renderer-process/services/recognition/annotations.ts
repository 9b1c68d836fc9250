import {
  boundsOf,
  distanceToSegment,
  type Pair,
  resample,
  type Stroke,
  segmentsOf,
} from '#common/shell/recognition/strokes.ts'
import type { StrokeGroup } from '#lesson/model/Component.ts'

/** A scribble or a highlight of a card. */
export interface Annotation {
  blob?: { __groups?: StrokeGroup[] }
}

/** Finer than any eraser. */
const STEP = 1

/** A stroke for each annotation: the first point of every segment of its first group. */
export function convertAnnotations(annotations: readonly Annotation[]): Stroke[] {
  return annotations.map(({ blob }) =>
    (blob?.__groups?.[0]?.points ?? []).flatMap(({ points = [] }) => points.slice(0, 1).map(toPair)),
  )
}

/** The ink that is still seen. The annotations come backmost first, and an eraser only takes what lies beneath it. */
export function visibleStrokes(annotations: readonly Annotation[]): Stroke[] {
  let strokes: Stroke[] = []
  for (const annotation of annotations) {
    const group = annotation.blob?.__groups?.[0]
    if (group?.fill) strokes.push(...convertAnnotations([annotation]))
    else if (group) strokes = strokes.flatMap(erasing(group))
  }
  return strokes.filter((stroke) => stroke.length > 0)
}

/** Gives the pieces that the eraser's stroke leaves of another. */
function erasing({ fine, points: segments }: StrokeGroup): (stroke: Stroke) => Stroke[] {
  const sweeps = segments.flatMap(({ points = [], radius }) =>
    segmentsOf(points.map(toPair)).map((way) => ({ way, box: boundsOf([way]), reach: (fine || radius || 0) / 2 })),
  )
  return (stroke) => {
    // Most of a lesson's erasing was elsewhere on the card. Point by point it would keep the page for many seconds.
    const { left, right, top, bottom } = boundsOf([stroke])
    const near = sweeps.filter(({ box, reach }) => {
      const isBeside = box.left - reach > right || box.right + reach < left
      return !isBeside && box.top - reach <= bottom && box.bottom + reach >= top
    })
    if (near.length === 0) return [stroke]
    const isErased = (point: Pair) => near.some(({ way, reach }) => distanceToSegment(point, ...way) <= reach)
    const pieces: Stroke[] = [[]]
    for (const point of resample(stroke, STEP)) {
      if (isErased(point)) pieces.push([])
      else pieces.at(-1)!.push(point)
    }
    return pieces.length === 1 ? [stroke] : pieces.filter((piece) => piece.length > 1)
  }
}

const toPair = ({ x, y }: { x: number; y: number }): Pair => [x, y]
