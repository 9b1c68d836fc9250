import type { BadgeMetadata } from '../model/badgeRecords.ts'

export type Fraction = 'base' | 'topBend' | 'inset' | 'numberOfPoints' | 'smoothness' | 'pointiness'

type Point = { x: number; y: number }

/** Pairs of coordinates in a box from -0.5 to 0.5: one for a line, two for a quadratic curve, three for a cubic one. */
type Segment = number[]

/** Fills and outlines a badge's box with the styles that the context has. */
abstract class BadgeShape {
  /** Those that bend it. */
  abstract readonly fractions: readonly Fraction[]

  /** Its first point, and the segments from there. */
  protected abstract outline(metadata: BadgeMetadata): Segment[]

  draw(context: CanvasRenderingContext2D, height: number, width: number, metadata: BadgeMetadata, centre: Point): void {
    context.beginPath()
    for (const [index, segment] of this.outline(metadata).entries()) {
      const placed = segment.map((unit, axis) => (axis % 2 ? centre.y + unit * height : centre.x + unit * width))
      const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = placed
      if (index === 0) context.moveTo(a, b)
      else if (placed.length === 2) context.lineTo(a, b)
      else if (placed.length === 4) context.quadraticCurveTo(a, b, c, d)
      else context.bezierCurveTo(a, b, c, d, e, f)
    }
    context.fill()
    context.closePath()
    context.stroke()
  }
}

export class ShieldShape extends BadgeShape {
  readonly fractions = ['topBend', 'base'] as const

  protected outline({ topBend, base }: BadgeMetadata): Segment[] {
    const top = 0.1 * topBend - 0.5
    const side = 0.7 * base - 0.45
    return [[0, top], [0.25, top, 0.4, -0.45], ...lowerHalf(side), [-0.4, -0.45], [-0.25, top, 0, top]]
  }
}

export class ShieldInsetCornerShape extends BadgeShape {
  readonly fractions = ['inset', 'base'] as const

  protected outline({ inset, base }: BadgeMetadata): Segment[] {
    const edge = 0.35 - 0.1 * inset
    const corner = 0.1 * inset - 0.45
    const side = Math.max(0.5 * base - 0.4, corner)
    return [
      [0, -0.5],
      [edge, -0.5],
      [edge, corner, 0.4, corner],
      ...lowerHalf(side),
      [-0.4, corner],
      [-edge, corner, -edge, -0.5],
    ]
  }
}

/** Down the right side, round the tip, and up to where the left side begins. */
const lowerHalf = (side: number): Segment[] => [
  [0.4, side],
  [0.4, 0.4, 0, 0.5],
  [-0.4, 0.4, -0.4, side],
]

export class FancyShieldShape extends BadgeShape {
  readonly fractions = ['topBend', 'base'] as const

  protected outline({ topBend, base }: BadgeMetadata): Segment[] {
    const bend = 0.05 * topBend
    const belly = 0.175 + 0.12 * base
    return [
      [0, -0.5],
      [0.2 - bend, bend - 0.45, 0.3, -0.45],
      [0.4, -0.3],
      [0.3, -0.2, 0.4, -0.05],
      [0.55 + 0.12 * base, belly, 0, 0.5],
      // The left side is meant to be a little less full.
      [-0.55 - 0.08 * base, belly, -0.4, -0.05],
      [-0.3, -0.2, -0.4, -0.3],
      [-0.3, -0.45],
      [bend - 0.2, bend - 0.45, 0, -0.5],
    ]
  }
}

export class SealShape extends BadgeShape {
  readonly fractions = ['numberOfPoints', 'smoothness', 'pointiness'] as const

  /** Going on round the circle gives the left half as the mirror image of the right. */
  protected outline(metadata: BadgeMetadata): Segment[] {
    const points = 2 * Math.floor((14 * metadata.numberOfPoints + 6) / 2)
    const step = Math.PI / points
    const pull = 0.15 + 0.3 * metadata.smoothness
    const at = (vertex: number, turn = 0) => {
      const radius = vertex % 2 ? 0.5 : innerRadius(metadata)
      const angle = -Math.PI / 2 + (vertex + turn) * step
      return [radius * Math.cos(angle), radius * Math.sin(angle)]
    }
    const curves = Array.from({ length: 2 * points }, (_, from) => [
      ...at(from, pull),
      ...at(from + 1, -pull),
      ...at(from + 1),
    ])
    return [at(0), ...curves]
  }

  override draw(
    context: CanvasRenderingContext2D,
    height: number,
    width: number,
    metadata: BadgeMetadata,
    centre: Point,
  ) {
    super.draw(context, height, width, metadata, centre)
    const ring = (share: number) => {
      context.beginPath()
      context.arc(centre.x, centre.y, innerRadius(metadata) * height * share, 0, 2 * Math.PI)
      context.stroke()
    }
    context.save()
    context.lineWidth = 0.005 * height
    ring(0.9)
    ring(0.8)
    context.setLineDash([2, 3])
    ring(0.85)
    context.restore()
  }
}

const innerRadius = ({ pointiness }: BadgeMetadata) => 0.45 - 0.1 * (1 - pointiness)

const SHAPES = new Map<string, BadgeShape>([
  ['SHIELD_INSET_CORNER', new ShieldInsetCornerShape()],
  ['FANCY_SHIELD', new FancyShieldShape()],
  ['SEAL', new SealShape()],
])

/** The shield, unless the look names another. */
export const shapeOf = ({ badgeShape }: BadgeMetadata): BadgeShape => SHAPES.get(badgeShape) ?? new ShieldShape()
