/*
 * Draws up to two rectangles of the same size over a component: a visible frame if it has a
 * decoration, and above it a transparent one that takes presses while pickMode is on.
 */
import { createPointerEvents } from './createPointerEvents.ts'
import { controlBox } from './frames.ts'
import type { ControlProps } from './interaction.ts'

/** While an action is edited: the frame of a chosen component, and the surface by which one is picked. */
export function ActionStateControl({ model, scaleFactor, actionDecorations, onActionSelectComponent }: ControlProps) {
  const box = controlBox('ActionStateControl', model, scaleFactor)
  // The same object holds decorations by component id and the pickMode flag, so only an entry that
  // is an object counts as a frame.
  const decoration = actionDecorations?.[model.id]
  const rectangle = { width: box.w, height: box.h, rx: 10, ry: 10 }
  // The decoration is spread last and can therefore replace the stroke width of 2 and the empty
  // fill.
  return (
    <g transform={box.svgTransformWithoutScale}>
      {typeof decoration === 'object' && <rect {...rectangle} fill="none" strokeWidth={2} {...decoration} />}
      {Boolean(actionDecorations?.pickMode) && (
        <rect
          {...rectangle}
          {...createPointerEvents({ onPointerDown: () => onActionSelectComponent?.(model) })}
          data-anchor-role="action-state"
          fill="transparent"
          style={{ cursor: 'pointer', pointerEvents: 'auto' }}
        />
      )}
    </g>
  )
}
