/*
 * Draws the control of a cover in one of two forms, chosen by the blob's mode. In spotlight mode
 * the body still takes presses, but its move function hands back the selected components as they
 * are, while two handles drawn above it move and size the spotlight. In other modes the body is an
 * ordinary translation handle. Both forms carry the remove cross, and a hidden model's control is
 * still rendered, only shifted far down.
 */
import type { SVGAttributes } from 'react'
import type { ComponentBlob, Length } from '../../model/Component.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import { readPixels } from '../../model/readPixels.ts'
import { spotlightPath } from '../geometry/spotlightPath.ts'
import { Transform } from '../geometry/Transform.ts'
import { ANCHOR_TYPES, FINGER, HANDLE_SIZE, InteractionAnchor } from './anchors/InteractionAnchor.tsx'
import { CROSS_INSET, RemoveButtonAnchor } from './anchors/RemoveButtonAnchor.tsx'
import { TranslationAnchor } from './anchors/TranslationAnchor.tsx'
import { controlBox, regionOf } from './frames.ts'
import type { ControlProps, DragStart } from './interaction.ts'
import { moveSpotlight, resizeSpotlight } from './moves/spotlight.ts'

/** The control of a cover: that is pulled aside as a whole, or stays while its spotlight is moved and sized. */
export function TransformRevealer(props: ControlProps) {
  const { model, cardModel, scaleFactor, onSelectionDidCreate, onContextMenuAction } = props
  const box = controlBox('TransformRevealer', model, scaleFactor)
  const { mode, spotlightX = 0, spotlightY = 0, spotlightRadius = 0 } = model.blob
  // Whichever handle is pressed, the selection handed on consists of this cover alone.
  const onDragStart = (event: Event, dragStart: DragStart) => onSelectionDidCreate?.(event, dragStart, [model])
  const body = { role: 'revealer-body-anchor', transform: regionOf(box), stroke: 'none', onDragStart }
  const card = getCardSize(cardModel)
  // The cross stays on the card when the cover's own corner has left it.
  const cross = (corner: Length | undefined, length: number) => {
    const start = readPixels(corner) * scaleFactor
    // The result is relative to the cover's corner, hence the final subtraction. On a card 1000
    // pixels long, a corner at 0 gives 64, one at -200 gives 264 (64 on the card) and one at 980
    // gives -12 (968 on the card). The outer maximum wins on a card too short for both limits.
    return Math.max(CROSS_INSET, Math.min(start + CROSS_INSET, length * scaleFactor - CROSS_INSET / 2)) - start
  }
  // Half a handle is taken off so that the square straddles the spotlight's lower edge: y 100,
  // radius 50 and scale 2 give 300 - 6 = 294.
  const lowest = { x: spotlightX * scaleFactor, y: (spotlightY + spotlightRadius) * scaleFactor - HANDLE_SIZE / 2 }
  return (
    <g transform={model.hidden ? 'translate(0 1000000)' : undefined}>
      <g transform={box.svgTransformWithoutScale}>
        {mode === 'spotlight' ? (
          <>
            <TranslationAnchor {...body} cursor="default" onInteractionMove={(context) => context.selectedComponents} />
            <InteractionAnchor
              role="spotlight-anchor"
              cursor="move"
              custom={({ props, style }) =>
                shapePath(scaleFactor, 0, 0, model.blob, { ...props, fill: 'transparent', style })
              }
              onInteractionMove={moveSpotlight}
              onDragStart={onDragStart}
            />
            <InteractionAnchor
              type={ANCHOR_TYPES.SQUARE}
              role="resize-spotlight-anchor"
              cursor="ns-resize"
              transform={new Transform({ ...lowest, w: HANDLE_SIZE, h: HANDLE_SIZE })}
              hit={FINGER}
              onInteractionMove={resizeSpotlight}
              onDragStart={onDragStart}
            />
          </>
        ) : (
          <TranslationAnchor {...body} />
        )}
        <RemoveButtonAnchor
          x={cross(model.styles.left, card.width)}
          y={cross(model.styles.top, card.height)}
          onContextMenuAction={onContextMenuAction}
        />
      </g>
    </g>
  )
}

/** The outline of the spotlight of a revealer whose corner is at (x, y). */
function shapePath(scale: number, x: number, y: number, blob: ComponentBlob, attributes?: SVGAttributes<SVGElement>) {
  // The path data comes after the spread, so passed attributes can't replace the outline.
  return <path {...attributes} d={spotlightPath(blob, x, y, scale).encode()} />
}

TransformRevealer.shapePath = shapePath
