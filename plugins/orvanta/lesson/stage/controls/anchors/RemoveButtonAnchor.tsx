import { lang } from '#foundation/locale/lang.ts'
import { COMPONENT_ACTION_TYPES } from '../../../commands/COMPONENT_ACTION_TYPES.ts'
import { StageButton } from './StageButton.tsx'

export interface RemoveButtonAnchorProps {
  hidden?: boolean
  onContextMenuAction?: (action: string) => void
}

/** The cross that takes a revealer off its card. */
export function RemoveButtonAnchor({ hidden, onContextMenuAction }: RemoveButtonAnchorProps) {
  return (
    <StageButton
      x={64}
      y={64}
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
