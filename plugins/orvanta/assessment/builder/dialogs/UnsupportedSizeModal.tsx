/*
 * Covers the builder with a notice whose one action is to exit. It holds no state: the caller
 * decides through isActive when it shows, and the button runs the caller's onExit.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ModalLayout } from '#ui-kit/modals/ModalLayout.tsx'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'

interface UnsupportedSizeModalProps {
  /**
   * Counts as false when left out, so the notice stays inactive unless it is asked for.
   */
  isActive?: boolean
  /** Leaves the builder, whose own button lies beneath. */
  onExit(): unknown
}

/** It can't be closed: it goes when the window is wide enough again. */
export function UnsupportedSizeModal({ isActive = false, onExit }: UnsupportedSizeModalProps) {
  const { unsupportedTitle, unsupportedText } = lang.assessmentBuilder.unsupportedModal
  return (
    <OVAriaModal
      alert
      active={isActive}
      wrapperCls="ab-modal ab-unsupported-size"
      titleText={lang.assessmentBuilder.unsupportedModal.label}
    >
      <ModalLayout
        Body={
          <div className="ov-modal-layout__body-inner empty-state">
            <span className="unsupported-icon p-icon-desktop" aria-hidden />
            <h2>{unsupportedTitle}</h2>
            <p>{unsupportedText}</p>
          </div>
        }
        Footer={<Button text={lang.core.header.exit} action={onExit} />}
      />
    </OVAriaModal>
  )
}
