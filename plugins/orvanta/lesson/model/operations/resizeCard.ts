import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { type Size, toRad } from '#foundation/utils/geometry.ts'
import type { Component, ComponentBlob, ComponentStyles, Length, Point, StrokeGroup } from '../Component.ts'
import { isPollCard } from '../cardKinds.ts'
import { getCardSize } from '../cardSizes.ts'
import type { Card } from '../Lesson.ts'
import { readPixels } from '../readPixels.ts'

/** How a place on the card changes: it is scaled, and then moved. */
interface Factors {
  sx: number
  sy: number
  dx?: number
  dy?: number
}

/**
 * The card at another size. What the teacher has put on it keeps its proportions and lies to each other as before; what
 * belongs to the card itself, as a theme's texts do, is stretched with it. Its student card is a card of its own.
 */
export function resizeCard(card: Card, { width, height }: Size): Card {
  if (card.styles.width === width && card.styles.height === height) return card
  const old = getCardSize(card)
  const factors = { sx: width / old.width, sy: height / old.height }
  const isScaled = factors.sx !== 1 || factors.sy !== 1
  const belongs = (one: Component) => isPollCard(card) || isPartOfCard(one)
  const inProportion = keepProportions(
    card.components.filter((one) => !belongs(one)),
    old,
    factors,
  )
  const components = isScaled
    ? card.components.map((one) => scaleComponent(one, belongs(one) ? factors : inProportion))
    : card.components
  return { ...card, styles: { ...card.styles, width, height }, components }
}

const WITH_WORDS: string[] = [COMPONENT_TYPE.TEXT, COMPONENT_TYPE.SHAPE]
const FILLING: string[] = [COMPONENT_TYPE.LEARNING_ACTIVITY, COMPONENT_TYPE.LEARNINGACTIVITY, COMPONENT_TYPE.REVEALER]

function isPartOfCard({ type, elementType, styles }: Component): boolean {
  return Boolean(elementType) || FILLING.includes(type) || isRelative(styles)
}

/** A side in per cent follows the card by itself. */
function isRelative({ width, height }: ComponentStyles): boolean {
  return [width, height].some((side) => String(side).includes('%'))
}

/**
 * One scale for all, around the card's middle. What has reached the card's edges reaches them again, so that nothing
 * shrinks from ratio to ratio; anything else keeps its share of the card, unless it would leave it.
 */
function keepProportions(components: Component[], { width, height }: Size, { sx, sy }: Factors): Factors {
  const points = components.flatMap(outlineOf)
  // One by one: a lesson's writing has more points than a function takes arguments.
  const reach = (places: number[], side: number) =>
    Math.min(
      1,
      places.reduce((most, place) => Math.max(most, Math.abs((2 * place) / side - 1)), 0.01),
    )
  const across = reach(
    points.map(({ x }) => x),
    width,
  )
  const down = reach(
    points.map(({ y }) => y),
    height,
  )
  const wanted = Math.max(across, down) > 0.99 ? Math.max(sx, sy) : Math.sqrt(sx * sy)
  const scale = Math.min(wanted, sx / across, sy / down)
  return { sx: scale, sy: scale, dx: ((sx - scale) * width) / 2, dy: ((sy - scale) * height) / 2 }
}

/** Points that the component reaches. */
function outlineOf(component: Component): Point[] {
  const { styles, blob } = component
  if (isInk(component)) {
    const segments = (blob.__groups ?? []).flatMap(({ points }) => points ?? [])
    return segments.flatMap(({ points, center }) => points ?? center ?? [])
  }
  const [width, height] = [readPixels(styles.width), readPixels(styles.height)]
  const [x, y] = [readPixels(styles.left) + width / 2, readPixels(styles.top) + height / 2]
  const [cos, sin] = angleOf(styles).map(Math.abs) as [number, number]
  const [w, h] = [(width * cos + height * sin) / 2, (width * sin + height * cos) / 2]
  return [
    { x: x - w, y: y - h },
    { x: x + w, y: y + h },
  ]
}

function angleOf({ transform }: ComponentStyles): [cos: number, sin: number] {
  const angle = toRad(Number(/rotate\(\s*(-?[\d.]+)/.exec(transform ?? '')?.[1] ?? 0) || 0)
  return [Math.cos(angle), Math.sin(angle)]
}

export function isInk({ type }: { type: string }): boolean {
  return type === COMPONENT_TYPE.SCRIBBLE || type === COMPONENT_TYPE.HIGHLIGHT
}

function scaleComponent(component: Component, factors: Factors): Component {
  if (isInk(component)) return { ...component, blob: scaleInk(component.blob, factors) }
  const { sx, sy, dx = 0, dy = 0 } = factors
  const [across, down] = [
    { by: sx, from: dx },
    { by: sy, from: dy },
  ]
  const styles = {
    ...scaleFields(component.styles, { x1: across, x2: across, y1: down, y2: down }),
    ...scaleBox(component.styles, factors),
  }
  if (Array.isArray(styles.points)) styles.points = styles.points.map((point) => scalePoint(point, { sx, sy }))

  const blob = scaleFields(component.blob, {
    spotlightX: across,
    spotlightY: down,
    spotlightRadius: { by: Math.sqrt(sx * sy) },
  })
  if (WITH_WORDS.includes(component.type) && blob.content) {
    const oldWidth = readPixels(component.styles.width)
    blob.content = scaleFonts(blob.content, oldWidth ? readPixels(styles.width) / oldWidth : 1)
  }
  const { actions } = blob
  if (actions?.trigger?.failure) {
    // Where something that was dropped in the wrong place goes back to.
    const failure = actions.trigger.failure.map((operation) => scaleFields(operation, { left: across, top: down }))
    blob.actions = { ...actions, trigger: { ...actions.trigger, failure } }
  }
  return { ...component, styles, blob }
}

/** A turned box grows along its own sides, around its centre. */
function scaleBox(styles: ComponentStyles, { sx, sy, dx = 0, dy = 0 }: Factors): ComponentStyles {
  const [oldWidth, oldHeight] = isRelative(styles) ? [0, 0] : [readPixels(styles.width), readPixels(styles.height)]
  const [cos, sin] = angleOf(styles)
  const width = oldWidth * Math.hypot(sx * cos, sy * sin)
  const height = oldHeight * Math.hypot(sx * sin, sy * cos)
  return {
    left: round((readPixels(styles.left) + oldWidth / 2) * sx + dx - width / 2),
    top: round((readPixels(styles.top) + oldHeight / 2) * sy + dy - height / 2),
    ...(oldWidth && { width: round(width) }),
    ...(oldHeight && { height: round(height) }),
  }
}

/** The cached picture shows the strokes where they were. */
function scaleInk({ annotationCache: _, ...blob }: ComponentBlob, factors: Factors): ComponentBlob {
  const scaleStroke = (stroke: StrokeGroup): StrokeGroup => ({
    ...stroke,
    points: (stroke.points ?? []).map((segment) => ({
      ...segment,
      ...(segment.center && { center: scalePoint(segment.center, factors) }),
      ...(segment.points && { points: segment.points.map((point) => scalePoint(point, factors)) }),
    })),
  })
  return blob.__groups ? { ...blob, __groups: blob.__groups.map(scaleStroke) } : blob
}

function scaleFonts(html: string, factor: number): string {
  if (factor === 1) return html
  const scale = (_: string, space: string, size: string) =>
    `font-size:${space}${Math.max(1, Math.floor(round(Number(size) * factor)))}px`
  // A lesson about style sheets has such words, too.
  return html.replace(/<[^<>]*>/g, (tag) => tag.replace(/font-size:(\s*)([\d.]+)(?:px)?(?=\s*[;'"])/g, scale))
}

function scalePoint(point: Point, { sx, sy, dx, dy }: Factors): Point {
  return scaleFields(point, { x: { by: sx, from: dx }, y: { by: sy, from: dy } })
}

function scaleFields<Fields extends object>(
  record: Fields,
  scales: Record<string, { by: number; from?: number }>,
): Fields {
  const scaled = Object.entries(scales).flatMap(([field, { by, from = 0 }]) => {
    const pixels = readPixels(Reflect.get(record, field) as Length, Number.NaN)
    return Number.isNaN(pixels) ? [] : [[field, round(pixels * by + from)]]
  })
  return { ...record, ...Object.fromEntries(scaled) }
}

/** Every page works a ratio out for itself, and browsers differ in a sine's last digits. */
function round(pixels: number): number {
  return Math.round(pixels * 1000) / 1000 + 0
}
