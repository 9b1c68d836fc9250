import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { sum } from '#foundation/utils/numbers.ts'
import type { Component, ComponentStyles } from '../../model/Component.ts'
import { ShapePaths, transformOf } from './ShapePaths.ts'
import { toPixels } from './toPixels.ts'

/**
 * How often the dashes of all lines on a card may repeat. A browser takes about a second for them; a hundred dotted boxes have
 * some ten thousand.
 */
const MOST_ON_CARD = 100_000

/** The lengths of a line's dashes and gaps. Those that are too fine to be seen are none. */
export function readDashes(pattern: unknown): number[] {
  const lengths = (String(pattern ?? '').match(/[\d.]+/g) ?? []).map(Number)
  return lengths.every((length) => length >= 1) ? lengths : []
}

/** The tools keep a border's pattern as they keep an outline's: as the lengths of its dashes and gaps. */
export function borderStyleOf({ borderStyle = '', strokeDashArray = borderStyle }: ComponentStyles): string {
  if (borderStyle === 'dashed' || borderStyle === 'dotted') return borderStyle
  const dash = toPixels(strokeDashArray)
  if (!dash) return 'solid'
  return dash <= 2 ? 'dotted' : 'dashed'
}

/** The components whose lines are drawn without dashes, as those before them have all that a page draws at once. */
export function findUndashed(components: readonly Component[]): ReadonlySet<Component> {
  const undashed = new Set<Component>()
  let left = MOST_ON_CARD
  for (const component of components) {
    const count = countDashes(component)
    if (count <= left) left -= count
    else undashed.add(component)
  }
  return undashed
}

/** A card is drawn anew at each edit, and most of it stays. */
const counted = new WeakMap<Component, number>()

function countDashes(component: Component): number {
  let count = counted.get(component)
  if (count !== undefined) return count
  try {
    count = measure(component)
  } catch {
    // Its view can't draw it either.
    count = 0
  }
  counted.set(component, count)
  return count
}

function measure(component: Component): number {
  const { type, styles } = component
  if (type !== COMPONENT_TYPE.SHAPE) {
    const width = toPixels(styles.borderWidth ?? styles.strokeWidth)
    if (!width || borderStyleOf(styles) === 'solid') return 0
    const { w, h } = transformOf(component)
    // Dots lie as far apart as they are wide.
    return (Math.abs(w) + Math.abs(h)) / Math.max(1, width)
  }
  const dashes = readDashes(styles.strokeDashArray)
  return dashes.length > 0 ? ShapePaths.fromFundaraModel(component).greatestLength / sum(dashes) : 0
}
