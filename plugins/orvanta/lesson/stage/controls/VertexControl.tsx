/*
 * Puts a numbered, draggable handle on each vertex of a shape, and the context menu beside them
 * unless anchors are hidden. A vertex's index in the list is its key, its label and what its move
 * function is made with, so all three rely on the same vertex order.
 */
import { INTERACTION_MODES } from '../card/modes.ts'
import { shapeVertices } from '../geometry/connectedLines.ts'
import { ShapePaths } from '../geometry/ShapePaths.ts'
import { FINGER, handleAt, InteractionAnchor } from './anchors/InteractionAnchor.tsx'
import { controlBox } from './frames.ts'
import type { ControlProps } from './interaction.ts'
import { ComponentContextMenuWrapper } from './menu/ComponentContextMenuWrapper.tsx'
import { moveVertex } from './moves/moveVertex.ts'

/** A numbered handle on each vertex of a shape. The points of a curved one can't be edited. */
export function VertexControl(props: ControlProps) {
  const { model, scaleFactor, interactionMode, hideAnchors, onDragStart } = props
  const box = controlBox('VertexControl', model, scaleFactor)
  // Only point editing is refused for curves, and the menu goes with the handles; in other modes a
  // curved shape still gets both.
  if (interactionMode === INTERACTION_MODES.EDIT_POINTS && ShapePaths.fromFundaraModel(model).containsCurve()) {
    return null
  }
  // Only positions are scaled: at scale 2 a vertex at (30, 40) gets its handle at (60, 80), still
  // 10 pixels wide.
  return (
    <g>
      {shapeVertices(model).map(({ x, y }, vertexId) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a vertex is known by its number
        <g key={`${model.id}-${vertexId}`} transform={`translate(${x * scaleFactor} ${y * scaleFactor})`}>
          <InteractionAnchor
            role="vertex-anchor"
            fill="purple"
            intraregion={handleAt(0, 0, 0, 0, 10)}
            hit={FINGER}
            onInteractionMove={moveVertex(vertexId)}
            onDragStart={onDragStart}
          />
          <text x={10} y={10} fontFamily="Verdana, sans-serif" fontSize={18} pointerEvents="none">
            {vertexId}
          </text>
        </g>
      ))}
      {!hideAnchors && <ComponentContextMenuWrapper {...props} box={box} />}
    </g>
  )
}
