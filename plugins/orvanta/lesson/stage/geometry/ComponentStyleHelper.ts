// Kept for its names: nothing in the product uses this file.

import type { Size } from '#foundation/utils/geometry.ts'
import { toElementStyles } from '#ui-kit/legacy/binders/toElementStyles.ts'
import type { Point } from './Point.ts'
import { readTransformValue } from './Transform.ts'

type Styles = Record<string, unknown>

interface StyledModel {
  styles?: object
}

/**
 * Numbers under these names are written as they are; under other names they get px.
 */
const UNITLESS = new Set(['opacity', 'zIndex', 'lineHeight', 'fontWeight', 'fillOpacity', 'strokeOpacity', 'flex'])

/** Component styles for the older screens, which think of a component by its centre. */
export const ComponentStyleHelper = {
  applyStyles(element: HTMLElement, styles?: object): void {
    const entries = Object.entries(toElementStyles(styles)).map(([name, value]) => [
      name,
      typeof value === 'number' && !UNITLESS.has(name) ? `${value}px` : value,
    ])
    Object.assign(element.style, Object.fromEntries(entries))
  },

  getModelStyles(model?: StyledModel): Styles {
    // Styles may be a plain object or one with its own `toJSON`. A plain one is returned itself,
    // not a copy, so changing the result changes the model.
    const styles: { toJSON?(): Styles } = model?.styles ?? {}
    return styles.toJSON?.() ?? styles
  },

  /** A size in per cent is a share of the container, less the inset on both sides. */
  toComponentStyles(model: StyledModel, container: Size, offset: Point) {
    const styles = ComponentStyleHelper.getModelStyles(model)
    // One relative side is enough to bring in the inset for both axes. In a container 200 wide
    // with an inset of 10, a width of 50% gives (200 - 20) * 0.5 = 90, and with left 0 the centre
    // is at 0 + 10 + 45 = 55.
    const inset = isRelative(styles.width) || isRelative(styles.height) ? offset : { x: 0, y: 0 }
    const w = resolve(styles.width ?? styles._width ?? '100%', container.width - 2 * inset.x)
    const h = resolve(styles.height ?? styles._height ?? '100%', container.height - 2 * inset.y)
    const read = (name: string) => readTransformValue(styles.transform, name)
    return {
      w,
      h,
      x: resolve(styles.left) + inset.x + w / 2,
      y: resolve(styles.top) + inset.y + h / 2,
      angle: Math.round((read('rotate') ?? 0) * 10) / 10,
      flipX: read('scaleX') === -1,
      flipY: read('scaleY') === -1,
    }
  },

  // Goes back from the centre to the left and top corner that CSS wants.
  toDOMStyles({ w, h }: { w: number; h: number }, centre: Point, angle = 0, flip: { x?: boolean; y?: boolean } = {}) {
    // Steps that don't apply are false and drop out, so without a turn or flip the transform is an
    // empty string. The turn is written before the flips, and CSS transforms depend on that order.
    const steps = [angle !== 0 && ` rotate(${angle}deg)`, flip.x && ' scaleX(-1)', flip.y && ' scaleY(-1)']
    const transform = steps.filter(Boolean).join('')
    return { left: centre.x - w / 2, top: centre.y - h / 2, width: w, height: h, transform }
  },
}

/**
 * A missing value, an empty one and 0 count as relative too, not only per cent.
 */
const isRelative = (value: unknown) => !value || String(value).includes('%')

function resolve(value: unknown, total = 0): number {
  // `parseFloat` drops a unit, so '12px' gives 12, and what holds no number, such as 'auto', gives
  // 0.
  const number = Number.parseFloat(String(value)) || 0
  return isRelative(value) ? (number * total) / 100 : number
}
