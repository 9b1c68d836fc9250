import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { sum } from '#foundation/utils/numbers.ts'
import type { Component, ComponentStyles } from '../../model/Component.ts'
import { ShapePaths, transformOf } from './ShapePaths.ts'
import { toPixels } from './toPixels.ts'

/**
 * How often the dashes of all lines on a card may repeat. A browser takes about a second for them; a hundred dotted boxes have
 * some ten thousand.
 */
const MOST_DASHES = 100_000

/** How long the outlines of all shapes on a card may be together. Three hundred circles may each be a thousand cards wide. */
const MOST_LENGTH = 1_000_000_000

interface Lines {
  dashes: number
  length: number
}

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
  return findBeyond(components, 'dashes', MOST_DASHES)
}

/** The shapes that are left out, as a browser takes minutes for thousands of endless curves. */
export function findUndrawn(components: readonly Component[]): ReadonlySet<Component> {
  return findBeyond(components, 'length', MOST_LENGTH)
}

function findBeyond(components: readonly Component[], part: keyof Lines, most: number): ReadonlySet<Component> {
  const beyond = new Set<Component>()
  let left = most
  for (const component of components) {
    const amount = linesOf(component)[part]
    if (amount <= left) left -= amount
    else beyond.add(component)
  }
  return beyond
}

/** A card is drawn anew at each edit, and most of it stays. */
const measured = new WeakMap<Component, Lines>()

function linesOf(component: Component): Lines {
  let lines = measured.get(component)
  if (lines) return lines
  try {
    lines = measure(component)
  } catch {
    // Its view can't draw it either.
    lines = { dashes: 0, length: 0 }
  }
  measured.set(component, lines)
  return lines
}

function measure(component: Component): Lines {
  const { type, styles } = component
  if (type !== COMPONENT_TYPE.SHAPE) {
    const width = toPixels(styles.borderWidth ?? styles.strokeWidth)
    if (!width || borderStyleOf(styles) === 'solid') return { dashes: 0, length: 0 }
    const { w, h } = transformOf(component)
    // Dots lie as far apart as they are wide.
    return { dashes: (Math.abs(w) + Math.abs(h)) / Math.max(1, width), length: 0 }
  }
  const length = ShapePaths.fromFundaraModel(component).greatestLength
  const dashes = readDashes(styles.strokeDashArray)
  return { dashes: dashes.length > 0 ? length / sum(dashes) : 0, length }
}
