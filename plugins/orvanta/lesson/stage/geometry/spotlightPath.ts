import type { ComponentBlob } from '../../model/Component.ts'
import { ShapePaths } from './ShapePaths.ts'
import type { SvgPath } from './SvgPath.ts'

/** The outline of a revealer's spotlight, for a revealer whose corner is at (x, y). */
export function spotlightPath(blob: ComponentBlob, x: number, y: number, scale = 1): SvgPath {
  const { spotlightX = 0, spotlightY = 0, spotlightRadius: radius = 0 } = blob
  const shape = blob.shape || 'circle'
  const [left, top, size] = [(x + spotlightX - radius) * scale, (y + spotlightY - radius) * scale, 2 * radius * scale]
  return ShapePaths.pathFactory(shape, left, top, size, size, shape === 'roundedRect' ? 3 : undefined)
}
