import type { Size } from '#foundation/utils/geometry.ts'
import { type GraphView, pixelsPerUnit } from './graphView.ts'
import type { Term } from './readLine.ts'

/** A path counts in tenths of a pixel: whole numbers are written and read much faster. */
export const PATH_UNITS = 10

/** A step of more pixels than this between neighbours is looked into. */
const STEEP = 12
const HALVINGS = 32

/**
 * The path of a function, a point for each pixel across, up to `margin` pixels beyond each edge. It breaks at poles and
 * jumps, and where there is no value.
 */
export function traceCurve(curve: Term, view: GraphView, size: Size, margin = 0): string {
  const { width, height } = size
  const [top, bottom] = [-margin - STEEP, height + margin + STEEP]
  const scale = pixelsPerUnit(view, size)
  const rowAt = (column: number) => height / 2 - (curve(view.x + (column - width / 2) / scale) - view.y) * scale
  let path = ''
  let isDown = false

  function lineTo(column: number, row: number): void {
    if (!Number.isFinite(row)) return
    const seen = Math.min(bottom, Math.max(top, row))
    path += `${isDown ? ' ' : 'M'}${Math.round(column * PATH_UNITS)} ${Math.round(seen * PATH_UNITS)}`
    isDown = true
  }

  let last = rowAt(-margin)
  lineTo(-margin, last)
  for (let column = 1 - margin; column <= width + margin; column++) {
    const row = rowAt(column)
    const isUnseen = (last < top && row < top) || (last > bottom && row > bottom)
    const ends = !isUnseen && gap(last, row) > STEEP && findBreak(rowAt, column - 1, column)
    if (ends) {
      lineTo(ends[0], rowAt(ends[0]))
      isDown = false
      lineTo(ends[1], rowAt(ends[1]))
    }
    lineTo(column, row)
    last = row
  }
  return path
}

/** Closes in on the larger half of a step. A steep curve's step shrinks; at a break it doesn't. */
function findBreak(rowAt: Term, from: number, to: number): [number, number] | undefined {
  let [left, right, leftRow, rightRow] = [from, to, rowAt(from), rowAt(to)]
  for (let halving = 0; halving < HALVINGS; halving++) {
    const middle = (left + right) / 2
    const row = rowAt(middle)
    if (gap(leftRow, row) >= gap(row, rightRow)) [right, rightRow] = [middle, row]
    else [left, leftRow] = [middle, row]
    if (gap(leftRow, rightRow) < STEEP / 2) return undefined
  }
  return [left, right]
}

function gap(a: number, b: number): number {
  if (Number.isFinite(a) !== Number.isFinite(b)) return Infinity
  return Number.isFinite(a) ? Math.abs(a - b) : 0
}
