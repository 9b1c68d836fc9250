/*
 * Sets out the inside of a dialog as header, body and footer, each in its own div. The header and
 * footer components below are separate plain wrappers that ModalLayout doesn't use itself.
 */
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'

export interface ModalLayoutProps {
  wrapperCls?: string
  /**
   * Its div is left out for an empty value such as undefined or false. A fragment counts as
   * present even with nothing in it, so callers pass false instead.
   */
  Header?: ReactNode
  Body: ReactNode
  Footer?: ReactNode
}

export const ModalLayout = memo(function ModalLayout({ wrapperCls = '', Header, Body, Footer }: ModalLayoutProps) {
  return (
    <div className={clsx('ov-modal-layout', wrapperCls)}>
      <div className="ov-modal-layout__inner">
        {Header && <div className="ov-modal-layout__header">{Header}</div>}
        <div className="ov-modal-layout__body">{Body}</div>
        {Footer && <div className="ov-modal-layout__footer">{Footer}</div>}
      </div>
    </div>
  )
})

interface DefaultModalHeaderProps {
  wrapperCls?: string
  title?: string
  children?: ReactNode
}

/**
 * The div of the title is drawn even for an empty title, and the children follow it.
 */
export const DefaultModalHeader = memo(function DefaultModalHeader({
  wrapperCls = '',
  title = '',
  children,
}: DefaultModalHeaderProps) {
  return (
    <header className={wrapperCls}>
      <div className="ov-modal__header-text">{title}</div>
      {children}
    </header>
  )
})

interface DefaultModalFooterProps {
  wrapperCls?: string
  children?: ReactNode
}

export const DefaultModalFooter = memo(function DefaultModalFooter({
  wrapperCls = '',
  children,
}: DefaultModalFooterProps) {
  return <div className={wrapperCls}>{children}</div>
})
