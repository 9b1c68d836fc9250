/*
 * Moves one vertex of a shape with the pointer and turns the shape into a polyline. The vertices
 * are taken in card coordinates, the frame is refitted around them, and they are then stored
 * relative to that new frame, so the untouched ones stay where they are seen.
 */
import { shapeVertices } from '../../geometry/connectedLines.ts'
import { boxAround } from '../../geometry/Point.ts'
import { ShapePaths, transformOf } from '../../geometry/ShapePaths.ts'
import { ALL_SHAPE_TYPES } from '../../geometry/shapeTypes.ts'
import { frameOf, reframe } from '../frames.ts'
import type { MoveFunction } from '../interaction.ts'

/** The move function of one vertex. Whatever the shape was, it is a polyline afterwards, its vertices in their order. */
export function moveVertex(index: number): MoveFunction {
  return ({ selectedComponents, startPointInCardSpace: start, currentPointInCardSpace: current }) => {
    for (const shape of selectedComponents) {
      // Must be read before the url changes below, while the path is still that of the old shape.
      const polylineClosed = ShapePaths.fromFundaraModel(shape).decomp.some(({ isClose }) => isClose)
      const vertices = shapeVertices(shape).map(({ x, y }, at) =>
        at === index ? { x: x + current.x - start.x, y: y + current.y - start.y } : { x, y },
      )
      const frame = frameOf(shape)
      // Measured in the shape's own frame, not on the card, so a turned shape gets a box that is
      // turned with it.
      const { left, top, width, height } = boxAround(vertices.map((vertex) => frame.fromCard(vertex)))
      reframe(shape, { left, top, right: left + width, bottom: top + height })

      // The reframing changed the box, so the frame from above no longer serves to convert the
      // points.
      const box = transformOf(shape)
      const points = vertices.map((vertex) => box.fromCard(vertex)).map(({ x, y }) => ({ x: box.x + x, y: box.y + y }))
      Object.assign(shape.styles, { points, polylineClosed })
      shape.blob.url = ALL_SHAPE_TYPES.POLYLINE
      delete shape.blob.svgPath
    }
    return selectedComponents
  }
}
