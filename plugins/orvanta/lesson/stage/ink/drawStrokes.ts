import { isArc, type Segment, type Stroke, type StrokeGroup, sweepOf } from './strokes.ts'

/** For stored ink that names no width at all. */
const PLAIN_WIDTH = 2
/** On a phone, or in the picture of a card, a board's fine line would vanish: it has this many pixels, or thrice its own width. */
const LEAST_SEEN = 1.25
const MOST_GROWTH = 3
/**
 * Segments in one path. The time for a path grows with the square of its length, but where ink is translucent, a new one shows
 * as a darker joint.
 */
const LONGEST_PATH = { opaque: 100, translucent: 1000 }

/**
 * Paints ink in the given order, in card units: the one routine behind the stroke under the pen, a reloaded card and its
 * thumbnail. A stroke without a colour takes away what was painted before it.
 */
export function drawStrokes(context: CanvasRenderingContext2D, strokes: readonly Stroke[]): void {
  for (const stroke of strokes) {
    for (const group of stroke.blob?.__groups ?? []) drawStrokeGroup(context, group)
  }
}

export function drawStrokeGroup(
  context: CanvasRenderingContext2D,
  group: StrokeGroup,
  segments: readonly Segment[] = group.points ?? [],
): void {
  const { fill, opacity = 1 } = group
  context.save()
  context.lineCap = 'round'
  context.lineJoin = 'round'
  if (fill) {
    context.strokeStyle = fill
    context.globalAlpha = opacity
  } else {
    context.globalCompositeOperation = 'destination-out'
  }
  const leastWidth = fill ? (LEAST_SEEN * devicePixelRatio) / (context.getTransform()?.a || 1) : 0
  for (const run of runsOf(group, segments)) {
    const width = widthOf(group, run[0]!)
    context.lineWidth = Math.max(width, Math.min(leastWidth, width * MOST_GROWTH))
    context.beginPath()
    trace(context, run)
    context.stroke()
  }
  context.restore()
}

export function widthOf(group: StrokeGroup, segment: Segment): number {
  return group.fine || (!isArc(segment) && segment.radius) || PLAIN_WIDTH
}

/** The segments that are painted in one go. */
function runsOf(group: StrokeGroup, segments: readonly Segment[]): Segment[][] {
  // The eraser can't take back what it has done, so it works piece by piece, later just as under the hand.
  if (!group.fill) return segments.map((segment) => [segment])
  const isTranslucent = (group.opacity ?? 1) < 1
  const longest = LONGEST_PATH[isTranslucent ? 'translucent' : 'opaque']
  const runs: Segment[][] = []
  for (const segment of segments) {
    const run = runs.at(-1)
    // One path covers no pixel twice, so that a highlighter has no darker joints.
    if (run && run.length < longest && (isTranslucent || widthOf(group, run[0]!) === widthOf(group, segment)))
      run.push(segment)
    else runs.push([segment])
  }
  return runs
}

function trace(context: CanvasRenderingContext2D, segments: Segment[]): void {
  let end: { x: number; y: number } | undefined
  for (const segment of segments) {
    if (isArc(segment)) {
      const { center, radius, angles } = segment
      const [from, sweep] = [angles[0]!, sweepOf(angles)]
      context.moveTo(center.x + radius * Math.cos(from), center.y + radius * Math.sin(from))
      context.arc(center.x, center.y, Math.abs(radius), from, from + sweep, sweep < 0)
      end = undefined
      continue
    }
    const [start, ...rest] = segment.points ?? []
    if (!start) continue
    if (start.x !== end?.x || start.y !== end?.y) context.moveTo(start.x, start.y)
    const [a, b, c] = rest
    // A canvas leaves out a line without length, and a tap is to leave a dot.
    if (rest.every(({ x, y }) => x === start.x && y === start.y)) context.lineTo(start.x + 0.01, start.y)
    else if (a && b && rest.length === 2) context.quadraticCurveTo(a.x, a.y, b.x, b.y)
    else if (a && b && c && rest.length === 3) context.bezierCurveTo(a.x, a.y, b.x, b.y, c.x, c.y)
    else for (const { x, y } of rest) context.lineTo(x, y)
    end = rest.at(-1) ?? start
  }
}
