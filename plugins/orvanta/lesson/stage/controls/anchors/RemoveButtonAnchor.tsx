/*
 * Draws a round cross button that reports the remove action to its caller; it takes nothing away
 * itself.
 */
import { lang } from '#foundation/locale/lang.ts'
import { COMPONENT_ACTION_TYPES } from '../../../commands/COMPONENT_ACTION_TYPES.ts'
import { StageButton } from './StageButton.tsx'

/** How far it lies from the corner. */
export const CROSS_INSET = 64

export interface RemoveButtonAnchorProps {
  /**
   * Where the button is placed; a coordinate left out falls back to CROSS_INSET, so without both
   * it lies 64 pixels in and down.
   */
  x?: number
  y?: number
  hidden?: boolean
  /**
   * Without this callback a click does nothing.
   */
  onContextMenuAction?: (action: string) => void
}

/** The cross that takes a revealer off its card. */
export function RemoveButtonAnchor({
  x = CROSS_INSET,
  y = CROSS_INSET,
  hidden,
  onContextMenuAction,
}: RemoveButtonAnchorProps) {
  return (
    <StageButton
      x={x}
      y={y}
      anchorRole="remove-button-anchor"
      label={lang.core.cardComponent.contextMenuOptionDelete}
      hidden={hidden}
      onClick={() => onContextMenuAction?.(COMPONENT_ACTION_TYPES.REMOVE)}
    >
      <circle r={16} fill="rgba(0,0,0,0.3)" stroke="#FFF" strokeWidth={2} />
      <path d="M-8 -8 8 8M8 -8 -8 8" stroke="#FFF" strokeWidth={2} />
    </StageButton>
  )
}
