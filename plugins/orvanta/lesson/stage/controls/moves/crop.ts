import type { Edges } from '#foundation/utils/geometry.ts'
import type { Component } from '../../../model/Component.ts'
import type { Box } from '../../geometry/Point.ts'
import { transformOf } from '../../geometry/ShapePaths.ts'
import { reframe } from '../frames.ts'
import type { MoveFunction } from '../interaction.ts'
import { draggedEdges, type Handle } from './resize.ts'

/** The move function of a crop handle: the box changes, and the picture in it stays where it is and as large. */
export function cropBy(handle: Handle): MoveFunction {
  return (context) => {
    for (const picture of context.selectedComponents) {
      const whole = wholePicture(picture)
      const dragged = draggedEdges(picture, handle, context)
      const edges = {
        left: Math.max(dragged.left, whole.left),
        top: Math.max(dragged.top, whole.top),
        right: Math.min(dragged.right, whole.right),
        bottom: Math.min(dragged.bottom, whole.bottom),
      }
      const [width, height] = [whole.right - whole.left, whole.bottom - whole.top]
      const seen = {
        left: (edges.left - whole.left) / width,
        top: (edges.top - whole.top) / height,
        width: (edges.right - edges.left) / width,
        height: (edges.bottom - edges.top) / height,
      }
      if (!Object.values(seen).every(Number.isFinite)) continue
      picture.blob.crop = flippedLike(picture, seen)
      reframe(picture, edges)
    }
    return context.selectedComponents
  }
}

/** Where the uncut picture would lie, in the coordinates of the component's frame. */
export function wholePicture(picture: Component): Edges {
  const { w, h } = transformOf(picture)
  const crop = flippedLike(picture, { left: 0, top: 0, width: 1, height: 1, ...Object(picture.blob.crop) })
  const [width, height] = [w / (crop.width || 1), h / (crop.height || 1)]
  const [left, top] = [-crop.left * width, -crop.top * height]
  return { left, top, right: left + width, bottom: top + height }
}

/** A crop is stored in fractions of the file, whose left is on the right of a flipped picture. */
function flippedLike(picture: Component, crop: Box): Box {
  const { sx, sy } = transformOf(picture)
  return {
    ...crop,
    left: sx < 0 ? 1 - crop.left - crop.width : crop.left,
    top: sy < 0 ? 1 - crop.top - crop.height : crop.top,
  }
}
