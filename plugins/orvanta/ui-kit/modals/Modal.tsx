/*
 * Combines OVAriaModal, ModalLayout and buttons into a dialog whose header and footer are
 * optional. The owner holds the open state in active. Cancel, the cross and an exit of OVAriaModal
 * all run through handleClose to onClose, while the submit button calls only its own action and
 * leaves the closing to the owner.
 */
import { memo, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../elements/buttons/Button.tsx'
import { CloseButton } from './CloseButton.tsx'
import { ModalLayout } from './ModalLayout.tsx'
import { OVAriaModal } from './OVAriaModal.tsx'

export interface ModalProps {
  wrapperCls?: string
  active?: boolean
  /** The heading. */
  headerText?: string
  /** The accessible name, where it differs from the heading. */
  titleText?: string
  /**
   * Also the default of showCloseButton. With showHeader alone there are a heading and a cross;
   * with showCloseButton alone there is only the cross; with neither, ModalLayout gets false and
   * draws no header.
   */
  showHeader?: boolean
  /**
   * Brings both buttons, submit and cancel; there is no way to have just one.
   */
  showFooter?: boolean
  showCloseButton?: boolean
  submitButtonText?: string
  submitButtonAction?: () => unknown
  disableSubmit?: boolean
  cancelButtonText?: string
  /** Cancel, the close button, Escape or a click beside the dialog. */
  onClose?: () => unknown
  /**
   * Handed on to OVAriaModal, which asks for a confirmation before it exits from a dialog with
   * unsaved words.
   */
  isDirty?: () => boolean
  children?: ReactNode
}

/** The general dialog: a heading, any content, and a submit and a cancel button. */
export const Modal = memo(function Modal({
  wrapperCls = '',
  active = false,
  headerText,
  titleText = headerText,
  showHeader = false,
  showFooter = false,
  showCloseButton = showHeader,
  submitButtonText = lang.elementModal.submitLabel,
  submitButtonAction,
  disableSubmit = false,
  cancelButtonText = lang.elementModal.cancelLabel,
  onClose,
  isDirty,
  children,
}: ModalProps) {
  // OVAriaModal gets it only if there is an onClose; the buttons get it in any case and then do
  // nothing.
  const handleClose = () => onClose?.()
  return (
    <OVAriaModal
      active={active}
      wrapperCls={wrapperCls}
      titleText={titleText}
      onExit={onClose && handleClose}
      isDirty={isDirty}
    >
      <ModalLayout
        Header={
          (showHeader || showCloseButton) && (
            <>
              {showHeader && <h2>{headerText}</h2>}
              {showCloseButton && <CloseButton onClose={handleClose} />}
            </>
          )
        }
        Body={children}
        Footer={
          showFooter && (
            <div className="ov-modal-layout__footer-actions">
              <Button text={cancelButtonText} action={handleClose} />
              <Button
                buttonType={1}
                text={submitButtonText}
                disabled={disableSubmit}
                action={() => submitButtonAction?.()}
              />
            </div>
          )
        }
      />
    </OVAriaModal>
  )
})
