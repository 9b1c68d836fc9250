import { distanceFromPointToSegmentSquared } from '#foundation/utils/geometry.ts'
import { type InkPoint, type Segment, shortPoint } from './strokes.ts'

/** Card units by which a joined curve may miss the pen's way: less than anybody sees. */
const TOLERANCE = 0.15
/** How far the point that bends a curve may lie beside it. Small letters and circles are read from the ends alone. */
const MOST_BENT = 1
const MOST_JOINED = 24

/**
 * Makes one curve of as many neighbours as it can stand for. A pen reports hundreds of places a second, with which some
 * minutes of writing would fill a lesson. The last segment stays, so that the ends of closed shapes still meet.
 */
export function joinCurves(segments: readonly Segment[]): Segment[] {
  const joined: Segment[] = []
  let run: Segment[] = []
  for (const segment of segments) {
    run.push(segment)
    const canJoin = run.length > 1 && run.length <= MOST_JOINED && segment !== segments.at(-1)
    const curve = canJoin && isAlike(run[0]!, segment) && fitCurve(run)
    if (curve) joined.pop()
    else run = [segment]
    joined.push(curve || segment)
  }
  return joined
}

const isAlike = (one: Segment, other: Segment) =>
  [one, other].every(({ type, points = [] }) => type === 'curve' && (points.length === 2 || points.length === 3)) &&
  one.radius === other.radius

function fitCurve(run: readonly Segment[]): Segment | undefined {
  const way = run.flatMap((segment) => [placeOn(segment, 1 / 2), placeOn(segment, 1)])
  const [start, middle, end] = [placeOn(run[0]!, 0), way[run.length - 1]!, way.at(-1)!]
  const bend = { x: 2 * middle.x - (start.x + end.x) / 2, y: 2 * middle.y - (start.y + end.y) / 2 }
  if (!isNear(bend, [start, end], MOST_BENT)) return undefined
  const curve = { ...run[0]!, points: [start, shortPoint(bend), end] }
  const line = [0, 1 / 4, 1 / 2, 3 / 4, 1].map((part) => placeOn(curve, part))
  return way.every((place) => isNear(place, line, TOLERANCE)) ? curve : undefined
}

/** Of a curve with one point between its ends, or with none. */
function placeOn({ points = [] }: Segment, part: number): InkPoint {
  const [start, end] = [points[0]!, points.at(-1)!]
  const bend = points.length > 2 ? points[1]! : { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 }
  const [a, b, c] = [(1 - part) ** 2, 2 * part * (1 - part), part ** 2]
  return { x: a * start.x + b * bend.x + c * end.x, y: a * start.y + b * bend.y + c * end.y }
}

const isNear = ({ x, y }: InkPoint, line: readonly InkPoint[], reach: number) =>
  line.some((to, at) => {
    const from = line[at - 1]
    return from && distanceFromPointToSegmentSquared(x, y, from.x, from.y, to.x, to.y) <= reach ** 2
  })
