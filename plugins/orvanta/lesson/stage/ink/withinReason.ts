import type { Size } from '#foundation/utils/geometry.ts'
import { widthOf } from './drawStrokes.ts'
import { isArc, outlineOf, regionAround, type Stroke, type StrokeGroup } from './strokes.ts'

/** Whole cards that all ink of a card may cover, piece by piece. A quarter of an hour with the eraser covers some hundred. */
const MOST_COVERED = 4000
/** The same for what erasers cover on all sheets on which they are painted. */
const MOST_ERASED = 6000
/** Of a card: what even a dot costs that is painted by itself. */
const LEAST_COVERED = 0.01
/** Lines in one path, from which on a browser needs more time for each. */
const LONG_PATH = 1000

/**
 * The strokes that a browser paints within seconds. No hand draws more, but a script sends some hundred thousand pieces, each
 * wider than the card: those strokes are left out.
 */
export function withinReason(strokes: readonly Stroke[], card: Size): Stroke[] {
  let left = MOST_COVERED
  return strokes.filter(({ blob }) => {
    const covered = coveredByAll(blob?.__groups, card)
    if (covered > left) return false
    left -= covered
    return true
  })
}

/** On how many sheets a browser paints the erasers among these strokes within seconds. */
export function countSheetsWithinReason(strokes: readonly Stroke[], card: Size): number {
  const erased = strokes.flatMap(({ blob }) => blob?.__groups?.filter(({ fill }) => !fill) ?? [])
  return Math.floor(MOST_ERASED / coveredByAll(erased, card))
}

function coveredByAll(groups: readonly StrokeGroup[] = [], card: Size): number {
  return groups.reduce((covered, group) => covered + coveredBy(group, card), 0)
}

function coveredBy(group: StrokeGroup, { width, height }: Size): number {
  let covered = LEAST_COVERED
  for (const segment of group.points ?? []) {
    const { left, top, right, bottom } = regionAround(outlineOf(segment), widthOf(group, segment) / 2)
    const area = ((right - left) * (bottom - top)) / (width * height)
    // A segment has two to four points. In one of many, which no pen of ours makes, each line costs more than the last.
    const lines = isArc(segment) ? 1 : Math.max(1, (segment.points?.length ?? 0) - 3)
    // What has no place isn't painted.
    if (area > 0 && left <= right) covered += area * lines * (1 + lines / LONG_PATH)
    if (!group.fill) covered += LEAST_COVERED
  }
  return covered
}
