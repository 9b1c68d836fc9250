/*
 * Shows a question with optional error, extra content, checkbox and two buttons, above a layer
 * that takes the presses beside it. The panel keeps no state: answers, the checkbox and presses on
 * the layer go to the owner's callbacks, and the owner changes the props or stops rendering it.
 * The layer is exported on its own, so other boxes can use it without the question.
 */
import clsx from 'clsx'
import { type ReactNode, useId } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { ShellButton } from '../ShellButton.tsx'
import { Transition } from '../Transition.tsx'

export interface ConfirmationPanelProps {
  title?: string
  message?: string
  /** Stands below the question. */
  error?: string
  children?: ReactNode
  checkboxText?: string
  checkboxChecked?: boolean
  /**
   * Gets no value: the owner has to flip checkboxChecked itself, or the box stays as it was.
   */
  checkboxOnChange?: () => unknown
  buttonYesText?: string
  buttonCancelText?: string
  showYes?: boolean
  /**
   * With this false and no onOverlayClick, the panel itself offers no way back, only the yes
   * button.
   */
  showCancel?: boolean
  disableYes?: boolean
  disableNo?: boolean
  /**
   * "delete" only adds the caution look to the yes button; the callbacks stay the same.
   */
  type?: 'delete' | ''
  onYes?: () => unknown
  onNo?: () => unknown
  /**
   * When given, a press on the layer becomes the way back and the cancel button is no longer
   * marked as one. A press there calls this and not onNo.
   */
  onOverlayClick?: () => unknown
  wrapperCls?: string
}

/** A question over the window. Whoever shows it also takes it away. */
export function ConfirmationPanel({
  title = '',
  message = '',
  error = '',
  children,
  checkboxText = '',
  checkboxChecked = false,
  checkboxOnChange,
  buttonYesText = i18n.components.confirm.yes,
  buttonCancelText = i18n.components.confirm.cancel,
  showYes = true,
  showCancel = true,
  disableYes = false,
  disableNo = false,
  type = '',
  onYes,
  onNo,
  onOverlayClick,
  wrapperCls = '',
}: ConfirmationPanelProps) {
  // Ties the message to the dialog as its description; useId keeps it distinct when several panels
  // are on the page.
  const id = useId()
  return (
    <Transition name="fade" covers>
      <div
        role="alertdialog"
        aria-label={title || message}
        aria-describedby={id}
        className={clsx('ov-modal mod-w-overlay', wrapperCls)}
        data-layer
      >
        <div className="ov-modal-wrapper">
          {title && (
            <header className="ov-modal-header">
              <h2>{title}</h2>
            </header>
          )}
          <div className="ov-modal-body">
            <form onSubmit={(event) => event.preventDefault()}>
              <div className="form-row">
                <p id={id}>{message}</p>
              </div>
              {error && (
                <div className="form-row">
                  <div className="help-block info active">
                    <p>{error}</p>
                  </div>
                </div>
              )}
              {children}
              {checkboxText && (
                <div className="form-row">
                  <label className="checkbox-column">
                    <input type="checkbox" checked={checkboxChecked} onChange={() => checkboxOnChange?.()} />
                    {checkboxText}
                  </label>
                </div>
              )}
              {showCancel && (
                <div className="form-row">
                  <ShellButton text={buttonCancelText} disabled={disableNo} isWayBack={!onOverlayClick} action={onNo} />
                </div>
              )}
              {showYes && (
                <div className="form-row">
                  <ShellButton
                    type={1}
                    wrapperCls={type === 'delete' ? 'caution' : ''}
                    text={buttonYesText}
                    disabled={disableYes}
                    action={onYes}
                  />
                </div>
              )}
            </form>
          </div>
        </div>
        <CoveringLayer onClick={onOverlayClick} />
      </div>
    </Transition>
  )
}

/** Keeps presses from what lies beneath. */
export function CoveringLayer({ onClick }: { onClick?: () => unknown }) {
  // The way-back mark is either true or undefined, never false: React would write false out as
  // text, and takeStepBack looks only for the attribute's presence. Without a handler the
  // attribute is therefore missing, and the layer just swallows presses.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a press beside the question; the keyboard has the buttons
    <div
      role="presentation"
      className="ov-modal-overlay"
      data-way-back={onClick !== undefined || undefined}
      onClick={() => onClick?.()}
    />
  )
}
