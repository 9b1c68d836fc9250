/*
 * Turns circles, domes and rounded rectangles into pixel rectangles, one row at a time. Every
 * piece is reduced to a function that tells which span of a row it covers; the spans of all pieces
 * are joined, and a row equal to the one above only makes the open rectangles taller. The result
 * therefore has no overlaps.
 */
import type { Rect, Shape } from '../../types.ts'

/**
 * Whole pixels; `end` is the first one no longer covered.
 */
type Span = [start: number, end: number]

/** The shape as rectangles of whole pixels, from top to bottom: what a window system cuts windows with. */
export function shapeRectangles(shape: Shape, scale = 1): Rect[] {
  const pieces = shape.map((piece) => scaledPiece(piece, scale))
  // Without pieces this is `Infinity` and `bottom` is `-Infinity`, so the loop never runs.
  const top = Math.min(...pieces.map((piece) => piece.top))
  const bottom = Math.max(...pieces.map((piece) => piece.bottom))
  const rectangles: Rect[] = []
  // Holds the same objects as `rectangles`, so that raising a height here changes the result. An
  // empty row empties it, and equal spans further down start anew.
  let open: Rect[] = []
  for (let y = Math.floor(top); y < bottom; y++) {
    // A row is measured at its middle.
    const spans = joined(pieces.flatMap((piece) => piece.spanAt(y + 0.5) ?? []))
    if (spans.length === open.length && spans.every(([x, end], i) => open[i]!.x === x && open[i]!.width === end - x)) {
      for (const rectangle of open) rectangle.height++
      continue
    }
    open = spans.map(([x, end]) => ({ x, y, width: end - x, height: 1 }))
    rectangles.push(...open)
  }
  return rectangles
}

interface Piece {
  top: number
  bottom: number
  /** The part of a row that the piece covers, a flat list for `flatMap`. */
  spanAt(y: number): [Span] | undefined
}

function scaledPiece(piece: Shape[number], scale: number): Piece {
  if ('circle' in piece) {
    const [x, y, radius] = piece.circle.map((value) => value * scale) as [number, number, number]
    return roundedPiece(x - radius, y - radius, 2 * radius, 2 * radius, radius)
  }
  if ('dome' in piece) {
    const [x, base, radius] = piece.dome
    const circle = scaledPiece({ circle: [x, base, radius] }, scale)
    const bottom = base * scale
    // With a base of 3.5, row 3 is measured at 3.5 and stays, row 4 at 4.5 and goes.
    return { ...circle, bottom, spanAt: (y) => (y > bottom ? undefined : circle.spanAt(y)) }
  }
  const { x, y, width, height } = piece.rect
  const radius = Math.min(piece.radius ?? 0, width / 2, height / 2)
  return roundedPiece(x * scale, y * scale, width * scale, height * scale, radius * scale)
}

function roundedPiece(left: number, top: number, width: number, height: number, radius: number): Piece {
  const bottom = top + height
  return {
    top,
    bottom,
    spanAt(y) {
      if (y < top || y > bottom) return undefined
      // How far the row reaches into a rounded corner, 0 between the corners. For a circle from 0
      // to 7 with radius 3.5, the row at 0.5 reaches in by 3, the inset is 3.5 - √3.25 ≈ 1.7, and
      // the span runs from 2 to 5.
      const intoCorner = Math.max(0, top + radius - y, y - (bottom - radius))
      const inset = radius - Math.sqrt(Math.max(0, radius ** 2 - intoCorner ** 2))
      const span: Span = [Math.round(left + inset), Math.round(left + width - inset)]
      // A sliver may round to no pixel at all.
      return span[1] > span[0] ? [span] : undefined
    },
  }
}

function joined(spans: Span[]): Span[] {
  const result: Span[] = []
  for (const [start, end] of spans.toSorted((a, b) => a[0] - b[0])) {
    const last = result.at(-1)
    // Spans that merely touch are joined too: 0 to 3 and 3 to 5 become 0 to 5. Sorting by start
    // makes a look at the last one enough.
    if (last && start <= last[1]) last[1] = Math.max(last[1], end)
    else result.push([start, end])
  }
  return result
}
