// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { OVAriaModal, type OVAriaModalProps } from '../../modals/OVAriaModal.tsx'

export interface MenuModalProps extends Omit<OVAriaModalProps, 'active'> {
  /** Whether the menu is open. */
  mounted?: boolean
}

/** A builder's menu: a dialog with a row of large actions. */
export const MenuModal = memo(function MenuModal({ mounted, ...dialog }: MenuModalProps) {
  return (
    <OVAriaModal
      {...dialog}
      active={mounted}
      wrapperCls="menu-modal"
      titleText={lang.elementBuilderHeader.builderMenu.modalTitle}
    />
  )
})

export interface MenuModalActionProps<Data = unknown> {
  text?: string
  iconCls?: string
  disabled?: boolean
  wrapperCls?: string
  /** Handed back on a click. */
  data?: Data
  onClick?: (data: Data) => unknown
}

export const MenuModalAction = memo(function MenuModalAction({
  text = '',
  iconCls = '',
  disabled = false,
  wrapperCls = '',
  data,
  onClick,
}: MenuModalActionProps) {
  return (
    <button
      type="button"
      className={clsx('ov-menu-modal-action button button-secondary', wrapperCls)}
      disabled={disabled}
      onClick={() => onClick?.(data)}
    >
      <span className="ov-menu-modal-action__content">
        {iconCls && <span className={clsx('ov-menu-modal-action__icon', iconCls)} />}{' '}
        {text && <span className="ov-menu-modal-action__text">{text}</span>}
      </span>
    </button>
  )
})
