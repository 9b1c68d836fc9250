import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { type Size, toRad } from '#foundation/utils/geometry.ts'
import type { Component, ComponentBlob, ComponentStyles, Length, Point, StrokeGroup } from '../Component.ts'
import { getCardSize } from '../cardSizes.ts'
import type { Card } from '../Lesson.ts'
import { readPixels } from '../readPixels.ts'

interface Factors {
  sx: number
  sy: number
}

/** The card at another size, with all that is on it in the same places. Its student card is a card of its own. */
export function resizeCard(card: Card, { width, height }: Size): Card {
  if (card.styles.width === width && card.styles.height === height) return card
  const old = getCardSize(card)
  const factors = { sx: width / old.width, sy: height / old.height }
  const isScaled = factors.sx !== 1 || factors.sy !== 1
  const components = isScaled ? card.components.map((one) => scaleComponent(one, factors)) : card.components
  return { ...card, styles: { ...card.styles, width, height }, components }
}

export function isInk({ type }: { type: string }): boolean {
  return type === COMPONENT_TYPE.SCRIBBLE || type === COMPONENT_TYPE.HIGHLIGHT
}

function scaleComponent(component: Component, factors: Factors): Component {
  if (isInk(component)) return { ...component, blob: scaleInk(component.blob, factors) }
  const { sx, sy } = factors
  const styles = {
    ...scaleFields(component.styles, { x1: sx, x2: sx, y1: sy, y2: sy }),
    ...scaleBox(component.styles, factors),
  }
  if (Array.isArray(styles.points)) styles.points = styles.points.map((point) => scalePoint(point, factors))

  const blob = scaleFields(component.blob, { spotlightX: sx, spotlightY: sy, spotlightRadius: Math.sqrt(sx * sy) })
  if (component.type === COMPONENT_TYPE.TEXT && blob.content) {
    const oldWidth = readPixels(component.styles.width)
    blob.content = scaleFonts(blob.content, oldWidth ? readPixels(styles.width) / oldWidth : 1)
  }
  const { actions } = blob
  if (actions?.trigger?.failure) {
    // Where something that was dropped in the wrong place goes back to.
    const failure = actions.trigger.failure.map((operation) => scaleFields(operation, { left: sx, top: sy }))
    blob.actions = { ...actions, trigger: { ...actions.trigger, failure } }
  }
  return { ...component, styles, blob }
}

/** A turned box grows along its own sides, around its centre. A side in per cent follows the card by itself. */
function scaleBox(styles: ComponentStyles, { sx, sy }: Factors): ComponentStyles {
  const isRelative = [styles.width, styles.height].some((side) => String(side).includes('%'))
  const [oldWidth, oldHeight] = isRelative ? [0, 0] : [readPixels(styles.width), readPixels(styles.height)]
  const angle = toRad(Number(/rotate\(\s*(-?[\d.]+)/.exec(styles.transform ?? '')?.[1] ?? 0) || 0)
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const width = oldWidth * Math.hypot(sx * cos, sy * sin)
  const height = oldHeight * Math.hypot(sx * sin, sy * cos)
  return {
    left: round((readPixels(styles.left) + oldWidth / 2) * sx - width / 2),
    top: round((readPixels(styles.top) + oldHeight / 2) * sy - height / 2),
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
  return html.replace(/font-size:(\s*)([\d.]+)(?:px)?(?=\s*[;'"])/g, (_, space, size) => {
    return `font-size:${space}${Math.max(1, Math.floor(round(Number(size) * factor)))}px`
  })
}

function scalePoint(point: Point, { sx, sy }: Factors): Point {
  return scaleFields(point, { x: sx, y: sy })
}

function scaleFields<Fields extends object>(record: Fields, factors: Record<string, number>): Fields {
  const scaled = Object.entries(factors).flatMap(([field, factor]) => {
    const pixels = readPixels(Reflect.get(record, field) as Length, Number.NaN)
    return Number.isNaN(pixels) ? [] : [[field, round(pixels * factor)]]
  })
  return { ...record, ...Object.fromEntries(scaled) }
}

/** Every page works a ratio out for itself, and browsers differ in a sine's last digits. */
function round(pixels: number): number {
  return Math.round(pixels * 1000) / 1000 + 0
}
