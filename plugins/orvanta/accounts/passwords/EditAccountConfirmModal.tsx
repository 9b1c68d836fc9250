/*
 * Shows a question with a cancel and a confirm button, and on request a box for a reason. The
 * typed reason is the only state; it is handed to onModalSubmitClick on confirming and dropped on
 * cancelling. The component never hides itself, so the owner must stop rendering it after either
 * callback.
 */
import { type ReactNode, useId, useState } from 'react'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ModalWindow, ModalWindowBody } from '#ui-kit/modals/ModalWindow.tsx'

export interface EditAccountConfirmModalProps {
  titleLabel: string
  confirmPromptLabel: ReactNode
  /** Asks for a reason too. */
  reasonLabel?: string
  cancelLabel: string
  confirmLabel: string
  /**
   * Without a value the browser sets no limit on the length.
   */
  reasonMaxLength?: number
  onModalIgnoreClick: () => unknown
  /**
   * The reason is undefined when none was asked for or nothing was typed. An empty box doesn't
   * hold the confirmation back, so an owner that needs a reason has to check for it.
   */
  onModalSubmitClick: (reason?: string) => unknown
}

/** Asks before a change of an account that is hard to undo. */
export function EditAccountConfirmModal(props: EditAccountConfirmModalProps) {
  const { titleLabel, confirmPromptLabel, reasonLabel, cancelLabel, confirmLabel, reasonMaxLength } = props
  // Starts as undefined, but a text that was typed and deleted again leaves an empty string.
  const [reason, setReason] = useState<string>()
  // Ties the label to its box with an id that stays unique if several of these are on the page.
  const id = useId()
  return (
    <div className="edit-account-module-wrapper">
      <ModalWindow title={titleLabel} closable={false} wrapperCls="save-changes">
        <ModalWindowBody wrapperCls="ov-modal-window-content">
          <p>{confirmPromptLabel}</p>
          {reasonLabel && (
            <div className="form-row">
              <label className="field-label" title={reasonLabel} htmlFor={id}>
                {reasonLabel}
              </label>
              <textarea
                id={id}
                className="field-textarea form-control"
                maxLength={reasonMaxLength}
                onChange={(event) => setReason(event.target.value)}
              />
            </div>
          )}
          <div className="save-actions button-group">
            <Button buttonType={2} text={cancelLabel} action={() => props.onModalIgnoreClick()} />
            <Button
              buttonType={1}
              type="submit"
              wrapperCls="caution"
              text={confirmLabel}
              action={() => props.onModalSubmitClick(reason)}
            />
          </div>
        </ModalWindowBody>
      </ModalWindow>
    </div>
  )
}
