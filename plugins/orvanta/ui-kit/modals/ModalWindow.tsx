/*
 * Draws a window in an OVAriaModal that is always active, so the owner closes it by no longer
 * drawing it. A click beside it doesn't exit but goes to promiseOverlayDidClick. Inside, the
 * header comes first, with a cross if the window is closable, and the children follow, for which
 * body and footer wrappers are offered.
 */
import clsx from 'clsx'
import type { KeyboardEvent, ReactNode } from 'react'
import { Heading } from 'react-aria-components'
import { CloseButton } from './CloseButton.tsx'
import { OVAriaModal } from './OVAriaModal.tsx'
import { ownsEnter } from './ownsEnter.ts'

export interface ModalWindowProps {
  title?: string
  wrapperCls?: string
  /** Without it there is no close control, and Escape does nothing. */
  closable?: boolean
  onClose?: () => unknown
  isDirty?: () => boolean
  /**
   * Hears Enter from anywhere inside, except where ownsEnter says that the element pressed in
   * needs the key itself.
   */
  onEnter?: (event: KeyboardEvent) => unknown
  promiseOverlayDidClick?: () => unknown
  children?: ReactNode
}

/** A window over the page, open as long as its owner draws it. */
export function ModalWindow({
  title,
  wrapperCls = '',
  closable = true,
  onClose,
  isDirty,
  onEnter,
  promiseOverlayDidClick,
  children,
}: ModalWindowProps) {
  const handleKeyDown = (event: KeyboardEvent) => {
    // Looks at event.target, the element that had the key, as the listener sits on the div around
    // all fields.
    if (event.key === 'Enter' && !ownsEnter(event.target)) onEnter?.(event)
  }
  return (
    <OVAriaModal
      active
      wrapperCls={wrapperCls}
      underlayClickExits={false}
      escapeExits={closable}
      onExit={onClose}
      isDirty={isDirty}
      onUnderlayClick={promiseOverlayDidClick}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: hears the keys of all fields inside */}
      <div className="ov-modal-window" onKeyDown={handleKeyDown}>
        {(title || closable) && (
          <ModalWindowHeader title={title}>{closable && <CloseButton onClose={() => onClose?.()} />}</ModalWindowHeader>
        )}
        {children}
      </div>
    </OVAriaModal>
  )
}

/**
 * The title slot is how a react-aria Dialog finds the heading that names it, which matters as
 * ModalWindow passes no titleText. ModalWindow leaves the header out only if there is neither a
 * title nor a cross.
 */
export function ModalWindowHeader({ title, children }: { title?: string; children?: ReactNode }) {
  return (
    <header className="ov-modal-window__header">
      <Heading slot="title">{title}</Heading>
      {children}
    </header>
  )
}

interface PartProps {
  wrapperCls?: string
  children?: ReactNode
}

export function ModalWindowBody({ wrapperCls, children }: PartProps) {
  return <div className={clsx('ov-modal-window__body', wrapperCls)}>{children}</div>
}

export function ModalWindowFooter({ wrapperCls, children }: PartProps) {
  return <footer className={clsx('ov-modal-window__footer', wrapperCls)}>{children}</footer>
}
