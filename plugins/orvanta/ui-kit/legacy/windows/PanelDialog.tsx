import { OVAriaModal, type OVAriaModalProps } from '../../modals/OVAriaModal.tsx'
import type { StackedPanel } from '../layouts/promptedPanels.ts'
import { PromptableWrapper } from './PromptableWrapper.tsx'

interface PanelDialogProps extends Pick<OVAriaModalProps, 'wrapperCls' | 'underlayColor'> {
  title: string
  panel: StackedPanel
  /** A press beside it leaves it, too. */
  isFlyout?: boolean
  onClose: () => void
}

/** An older panel over a newer screen. Escape leaves it by its own rules. */
export function PanelDialog({ title, panel, isFlyout, onClose, ...look }: PanelDialogProps) {
  const leave = () => (panel.onBlur ? panel.onBlur() : onClose())
  return (
    <OVAriaModal
      active
      wrapperCls="ov-panel-dialog"
      {...look}
      titleText={title}
      underlayClickExits={false}
      onExit={leave}
      onUnderlayClick={isFlyout ? leave : undefined}
    >
      <PromptableWrapper panel={panel} onClose={onClose} />
    </OVAriaModal>
  )
}
