/*
 * Turns a shape component's stored type, styles and blob into an SvgPath, and builds the records
 * of new shape components. The type name in `blob.url` picks the way of drawing, and the transform
 * read from the styles gives the size. Component paths are drawn in a box whose corner is (0, 0),
 * so position, turn and flip stay with the Transform.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component, ComponentStyles, NewComponent, Primitive } from '../../model/Component.ts'
import { dualPointer, headHalfWidthFor, hline, line, pointer, vline } from './lines.ts'
import * as outlines from './outlines.ts'
import { type Box, boxAround, type Point } from './Point.ts'
import { hwr, toStoredPrimitive } from './recognisedShapes.ts'
import { SvgPath } from './SvgPath.ts'
import { OPEN_SHAPE_TYPES, type ShapeType } from './shapeTypes.ts'
import { readEnds, Transform } from './Transform.ts'
import { toPixels } from './toPixels.ts'

type Shape = Partial<Pick<Component, 'type' | 'styles' | 'blob'>>

export interface RecognisedShape {
  model?: string
  primitives?: Primitive[]
}

/**
 * Keys are the names stored in `blob.url`, so renaming one cuts off records that hold the old
 * name. `satisfies` demands an entry for each ShapeType while every function keeps its own
 * signature.
 */
const GENERATORS = {
  arrow: outlines.arrow,
  checkmark: outlines.checkmark,
  circle: outlines.circle,
  dual_pointer: dualPointer,
  eight_star: outlines.star,
  four_star: outlines.star,
  hexagon: outlines.hexagon,
  hline,
  hwr,
  line,
  octagon: outlines.octagon,
  parallelogram: outlines.parallelogram,
  pentagon: outlines.pentagon,
  pointer,
  polyline: outlines.polyline,
  rect: outlines.rect,
  rightTriangle: outlines.rightTriangle,
  roundedRect: outlines.roundedRect,
  smiley: outlines.smiley,
  speech_bubble: outlines.speechBubble,
  star: outlines.star,
  trapezoid: outlines.trapezoid,
  triangle: outlines.triangle,
  twelve_star: outlines.star,
  vline,
} satisfies Record<ShapeType, (...values: never[]) => SvgPath>

/**
 * A type without an entry gets undefined as its extra, even when the caller passes a number.
 */
const DEFAULT_EXTRAS: Record<string, number> = { roundedRect: 8, four_star: 4, eight_star: 8, twelve_star: 12 }

/**
 * Model names that aren't listed here become 'hwr' and keep their primitives.
 */
const RECOGNISED_TYPES: Record<string, ShapeType> = {
  rectangle: 'rect',
  square: 'rect',
  circle: 'circle',
  ellipse: 'circle',
}

/** The paths of all shapes, and the records of shape components. */
export const ShapePaths = {
  ...GENERATORS,
  dualPointer,
  speechBubble: outlines.speechBubble,
  getPathGeneratorByType,
  pathFactory,
  fromFundaraModel,
  createShapeComponentModel,
  createShapeComponentModelFromHWR,
  getShapeType,
  isOpenShape,
  isOpenPolyline,
}

function getPathGeneratorByType(type?: string) {
  const name = type || 'rect'
  // Own keys alone count, so a stored name such as "constructor" yields undefined and not an
  // inherited function.
  return Object.hasOwn(GENERATORS, name) ? GENERATORS[name as ShapeType] : undefined
}

/** A shape that fills a box. The extra value is a rounded rectangle's corner radius, or the number of a star's tips. */
function pathFactory(type: string | undefined, x: number, y: number, w: number, h: number, extra?: number): SvgPath {
  // The generators that take more than numbers are turned away here, and the lines get their own arguments.
  const generate = getPathGeneratorByType(type) as ((...values: (number | undefined)[]) => SvgPath) | undefined
  if (!generate || type === 'polyline') throw new TypeError(`No shape of the type "${type}" can be drawn from a box.`)
  if (type === 'hline') return hline(x, y, w)
  if (type === 'vline') return vline(x, y, h)
  // These generators take two end points instead of a size: x 10, y 20, w 100, h 50 becomes (10,
  // 20, 110, 70).
  if (OPEN_SHAPE_TYPES.includes(type ?? '')) return generate(x, y, x + w, y + h)
  const fallback = DEFAULT_EXTRAS[type ?? '']
  // An extra of 0 counts as missing, so a rounded rectangle given 0 gets a radius of 8.
  return generate(x, y, w, h, fallback && (extra || fallback))
}

/** A shape component's path in its own box. */
function fromFundaraModel(shape: Shape): SvgPath {
  const { styles = {}, blob = {} } = shape
  const type = getShapeType(shape)
  const { w, h } = transformOf(shape)
  const strokeWidth = toPixels(styles.strokeWidth) ?? 0
  if (type === 'hwr') return hwr(0, 0, w, h, strokeWidth, blob.primitives, blob.primitiveWidth, blob.primitiveHeight)
  if (type === 'polyline') {
    // A packed path wins over `points` and is stretched to the current box, so a resize needn't
    // rewrite the blob.
    if (blob.svgPath) return new SvgPath(blob.svgPath).destructiveRevertToOrigin(w, h)
    return outlines.polyline(styles.points ?? [], 0, 0, w, h, { closed: Boolean(styles.polylineClosed) })
  }
  if (!isOpenShape(shape)) return pathFactory(type, 0, 0, w, h)

  const [tail, head] = localEnds(shape)
  const generate = type === 'pointer' ? pointer : type === 'dual_pointer' ? dualPointer : line
  return generate(tail.x, tail.y, head.x, head.y, { headHalfWidth: headHalfWidthFor(strokeWidth) })
}

/**
 * A line's ends in its own box. They are measured from each other, not from the stored corner: nudging, aligning and
 * copying change only `left` and `top`, and the line must go along.
 */
export function localEnds(shape: Shape): [tail: Point, head: Point] {
  const type = getShapeType(shape)
  const { w, h } = transformOf(shape)
  // Unless all four numbers are stored, the ends come from the box: its diagonal, or for an hline
  // 100 wide, (0, 0) to (100, 0).
  const ends = readEnds(shape.styles ?? {}) ?? [
    { x: 0, y: 0 },
    { x: type === 'vline' ? 0 : w, y: type === 'hline' ? 0 : h },
  ]
  // Ends (30, 50) and (10, 20) have their corner at (10, 20) and become (20, 30) and (0, 0), still
  // tail first.
  const { left, top } = boxAround(ends)
  const local = ({ x, y }: Point) => ({ x: x - left, y: y - top })
  return [local(ends[0]), local(ends[1])]
}

/** The box of any component; that of a line reaches from end to end. */
export function transformOf(component: Shape): Transform {
  return Transform.fromFundaraStyles(component.styles, { openShape: isOpenShape(component) })
}

function createShapeComponentModel(type: string, styles: ComponentStyles): NewComponent {
  return { type: COMPONENT_TYPE.SHAPE, styles: { ...styles }, blob: { url: type } }
}

function createShapeComponentModelFromHWR(
  { model = '', primitives = [] }: RecognisedShape,
  bounds: Partial<Box>,
  pen: { fill?: string; width: number },
): NewComponent {
  const { left = 0, top = 0, width = 0, height = 0 } = bounds
  const ends = { x1: left, y1: top, x2: left + width, y2: top + height }
  // A pen width of 3 is stored as a stroke width of 6.
  const look = { baseOpacity: 1, fill: 'transparent', stroke: pen.fill, strokeWidth: 2 * pen.width }
  const type = Object.hasOwn(RECOGNISED_TYPES, model) ? RECOGNISED_TYPES[model]! : 'hwr'
  const shape = createShapeComponentModel(type, { ...bounds, ...ends, ...look })
  if (type !== 'hwr') return shape
  const stored = primitives.map((primitive) => toStoredPrimitive(primitive, { x: left, y: top }))
  // The size at recognition is kept beside the primitives, because `fromFundaraModel` passes both
  // it and the current box to `hwr`.
  return { ...shape, blob: { ...shape.blob, primitiveWidth: width, primitiveHeight: height, primitives: stored } }
}

function getShapeType({ blob }: Shape): string {
  return blob?.url || 'rect'
}

function isOpenShape(component: Shape): boolean {
  // A record without its `type` is never open, so `transformOf` would then take a line's size from
  // `width` and `height`, not from its ends.
  return component.type === COMPONENT_TYPE.SHAPE && OPEN_SHAPE_TYPES.includes(getShapeType(component))
}

function isOpenPolyline(component: Shape): boolean {
  return getShapeType(component) === 'polyline' && !component.styles?.polylineClosed
}
