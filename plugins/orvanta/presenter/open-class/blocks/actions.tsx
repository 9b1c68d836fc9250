/*
 * Gives the header, the toolbar and the list their icon or text buttons, all drawn by the one
 * Action at the end. Each wrapper fixes its own block class and look after spreading the props, so
 * a caller can't replace them, and Action derives the classes, label and tooltip from what is
 * left.
 */
import clsx from 'clsx'
import { type MouseEvent, memo, type ReactNode } from 'react'

interface ActionProps {
  wrapperCls?: string
  /** Joined to the button's own class without a space, such as "--link". */
  variantCls?: string
  iconCls?: string
  text?: ReactNode
  type?: 'button' | 'submit'
  ariaLabel: string
  disabled?: boolean
}

type Click = (event: MouseEvent) => unknown
type Reach = { ariaHidden?: boolean; tabIndex?: number }

export const OVOCMHeaderAction = memo(function OVOCMHeaderAction({
  isMain,
  ...props
}: ActionProps & { isMain?: boolean; onClick?: Click }) {
  return <Action {...props} block="ov-ocm-header-action" look={`button button-${isMain ? 'primary' : 'tertiary'}`} />
})

export const OVOCMToolbarAction = memo(function OVOCMToolbarAction({
  onActionClick,
  ...props
}: ActionProps & { onActionClick?: Click }) {
  return <Action {...props} block="ov-ocm-toolbar-action" look="button button-secondary" onClick={onActionClick} />
})

export const OVOCMListAction = memo(function OVOCMListAction(props: ActionProps & Reach & { onClick?: Click }) {
  return <Action {...props} block="ov-ocm-list-action" />
})

function Action(props: ActionProps & Reach & { block: string; look?: string; onClick?: Click }) {
  const { block, look, wrapperCls, variantCls = '', iconCls, text, type = 'button', ariaLabel } = props
  // The variant is part of the block's name: "ov-ocm-header-action" with "--link" gives the single
  // class "ov-ocm-header-action--link". A button without text gets its label as a tooltip too, and
  // mod-icon if it has a look, which list actions don't. The default type keeps a button from
  // submitting a form around it.
  return (
    <button
      type={type}
      className={clsx(block + variantCls, look, look && !text && 'mod-icon', wrapperCls)}
      aria-label={ariaLabel}
      aria-hidden={props.ariaHidden}
      title={text ? undefined : ariaLabel}
      tabIndex={props.tabIndex}
      disabled={props.disabled}
      onClick={props.onClick}
    >
      {iconCls && <span className={iconCls} aria-hidden="true" />} {text && <span className="ov-cut">{text}</span>}
    </button>
  )
}
