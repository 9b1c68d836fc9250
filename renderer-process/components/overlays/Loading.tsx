/*
 * Shows a waiting message with an animation over the window, and a cancel button if the owner
 * allows it. It doesn't know when the work ends; the owner stops rendering it.
 */
import { i18n } from '#common/shell/i18n.ts'
import { ShellButton } from '../ShellButton.tsx'
import { Transition } from '../Transition.tsx'
import { CoveringLayer } from './ConfirmationPanel.tsx'

export interface LoadingProps {
  /**
   * Undefined picks the default text, which lets an owner pass progress only once there is some.
   */
  text?: string
  canCancel?: boolean
  onCancel?: () => unknown
}

/** Covers the window while something is under way. */
export function Loading({ text = i18n.components.loading.loading, canCancel = false, onCancel }: LoadingProps) {
  // The layer gets no handler, so pressing beside the message does nothing; the cancel button is
  // the one way out.
  return (
    <Transition name="fade" covers>
      <div role="status" className="loading mod-w-overlay">
        <div className="ov-modal-wrapper">
          <div className="ov-modal-body">
            <span className="loading-message">{text}</span>
            <div className="loader-container">
              <img alt="" src="../../../assets/squares-loading.gif" />
            </div>
          </div>
          {canCancel && (
            <div className="ov-modal-actions">
              <ShellButton style="full" text={i18n.components.loading.cancelButton} isWayBack action={onCancel} />
            </div>
          )}
        </div>
        <CoveringLayer />
      </div>
    </Transition>
  )
}
