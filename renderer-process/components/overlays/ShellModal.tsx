/*
 * Frames any content as a dialog with a heading and a close button. It holds no open state: the
 * close button only calls the owner's callback, and the box goes when the owner stops rendering
 * it.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { ShellButton } from '../ShellButton.tsx'
import { Transition } from '../Transition.tsx'

export interface ShellModalProps {
  /**
   * Also the name that screen readers announce for the dialog.
   */
  headerText?: string
  onCancel?: () => unknown
  isFullScreen?: boolean
  /**
   * Adds a class and nothing more; no covering layer is rendered here, so there is no press beside
   * the box to handle.
   */
  hasOverlay?: boolean
  children?: ReactNode
}

/** A box over the window with a button that closes it. */
export function ShellModal({
  headerText = 'Header Text',
  onCancel,
  isFullScreen = false,
  hasOverlay = false,
  children,
}: ShellModalProps) {
  return (
    <Transition name="fade" covers>
      <div
        role="dialog"
        aria-label={headerText}
        className={clsx('ov-modal', { 'mod-full-screen': isFullScreen, 'mod-w-overlay': hasOverlay })}
      >
        <div className="ov-modal-wrapper">
          <header className="ov-modal-header">
            <h2>{headerText}</h2>
            <ShellButton
              icon="close"
              wrapperCls="header-button"
              isWayBack
              tooltip={i18n.components.panel.close}
              action={onCancel}
            />
          </header>
          <div className="ov-modal-body">
            <div className="ov-modal-body-inner">{children}</div>
          </div>
        </div>
      </div>
    </Transition>
  )
}
