/*
 * Draws a question with a no and a yes button in an OVAriaModal marked as an alert. The owner
 * opens and closes it through isActive, as the modal keeps no state. No and an exit of the dialog
 * both end in onModalExit; yes calls onModalConfirm first and then onModalExit too.
 */
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button, type ButtonType } from '../elements/buttons/Button.tsx'
import { ModalLayout } from './ModalLayout.tsx'
import { OVAriaModal } from './OVAriaModal.tsx'

export interface ConfirmationModalProps {
  isActive?: boolean
  titleText?: string
  titleId?: string
  bodyText?: ReactNode
  wrapperCls?: string
  yesLabel?: string
  /**
   * Its default depends on useCloseOnly: the close label if that is true, otherwise the no label.
   * The parameters must therefore name useCloseOnly before noLabel.
   */
  noLabel?: string
  yesButtonType?: ButtonType
  noButtonType?: ButtonType
  confirmIcon?: string
  /**
   * Leaves out the yes button, so onModalConfirm can't be reached.
   */
  useCloseOnly?: boolean
  /** Follows every answer, a confirmation too. */
  onModalExit?: () => unknown
  onModalConfirm?: () => unknown
}

/** Asks one question that is answered with yes or no. */
export const ConfirmationModal = memo(function ConfirmationModal({
  isActive = false,
  titleText,
  titleId,
  bodyText,
  wrapperCls,
  useCloseOnly = false,
  yesLabel = lang.elementModal.yesLabel,
  noLabel = useCloseOnly ? lang.elementModal.closeLabel : lang.elementModal.noLabel,
  yesButtonType = 1,
  noButtonType = 2,
  confirmIcon = 'caution',
  onModalExit,
  onModalConfirm,
}: ConfirmationModalProps) {
  const handleExit = () => onModalExit?.()
  // The exit follows at once, without waiting for a promise from onModalConfirm. If onModalConfirm
  // throws, the exit isn't reported.
  const handleConfirm = () => {
    onModalConfirm?.()
    handleExit()
  }
  return (
    <OVAriaModal
      active={isActive}
      titleText={titleText}
      titleId={titleId}
      wrapperCls={clsx('confirmation-modal', wrapperCls)}
      alert
      onExit={onModalExit && handleExit}
    >
      <ModalLayout
        Header={<h2>{titleText}</h2>}
        Body={<div className="ov-modal-layout__body-inner">{bodyText}</div>}
        Footer={
          <div className="ov-modal-layout__footer-actions">
            <Button buttonType={noButtonType} text={noLabel} action={handleExit} />
            {!useCloseOnly && (
              <Button buttonType={yesButtonType} text={yesLabel} icon={confirmIcon} action={handleConfirm} />
            )}
          </div>
        }
      />
    </OVAriaModal>
  )
})
