import { lang } from '#foundation/locale/lang.ts'
import { ModalLayout } from '#ui-kit/modals/ModalLayout.tsx'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'

/** It can't be closed: it goes when the window is wide enough again. */
export function UnsupportedSizeModal({ isActive = false }: { isActive?: boolean }) {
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
      />
    </OVAriaModal>
  )
}
