import { OVAriaModal } from '../../modals/OVAriaModal.tsx'
import type { StackedPanel } from '../layouts/promptedPanels.ts'
import { PromptableWrapper } from './PromptableWrapper.tsx'

interface PanelDialogProps {
  title: string
  panel: StackedPanel
  onClose: () => void
}

/** An older panel in a window over a newer screen. Escape leaves it by its own rules. */
export function PanelDialog({ title, panel, onClose }: PanelDialogProps) {
  const leave = () => (panel.onBlur ? panel.onBlur() : onClose())
  return (
    <OVAriaModal active wrapperCls="ov-panel-dialog" titleText={title} underlayClickExits={false} onExit={leave}>
      <PromptableWrapper panel={panel} onClose={onClose} />
    </OVAriaModal>
  )
}
