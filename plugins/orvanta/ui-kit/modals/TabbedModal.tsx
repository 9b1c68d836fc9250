/*
 * Lays children out as the body of an OVAriaModal, between a header and a footer that fall back to
 * defaults. It keeps no state: the owner opens and closes it through `active`.
 */
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'
import { DefaultModalFooter, DefaultModalHeader } from './ModalLayout.tsx'
import { OVAriaModal, type OVAriaModalProps } from './OVAriaModal.tsx'

export interface TabbedModalProps {
  wrapperCls?: string
  /**
   * Left out or null gives the default header with `headerText`; `false` draws none.
   */
  Header?: ReactNode
  /** `false` for none. */
  Footer?: ReactNode
  headerText?: string
  active?: boolean
  modalProps?: OVAriaModalProps
  children?: ReactNode
}

/** A dialog with places for header, body and footer, as the property windows with tabs use it. */
export const TabbedModal = memo(function TabbedModal({
  wrapperCls = '',
  Header,
  Footer,
  headerText = 'Default Header Text',
  active = false,
  modalProps = {},
  children,
}: TabbedModalProps) {
  // `modalProps` comes last and so wins: a `titleText` in it renames the dialog for screen
  // readers, while the default header still shows `headerText`.
  return (
    <OVAriaModal wrapperCls="ov-modal--tabbed--modal-wrapper" active={active} titleText={headerText} {...modalProps}>
      <div className={clsx('ov-modal--tabbed', wrapperCls)}>
        {Header ?? <DefaultModalHeader wrapperCls="ov-modal__header" title={headerText} />}
        <div className="ov-modal__body">{children}</div>
        {Footer ?? <DefaultModalFooter wrapperCls="ov-modal__footer"> Default Footer </DefaultModalFooter>}
      </div>
    </OVAriaModal>
  )
})
