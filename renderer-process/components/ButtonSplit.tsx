import clsx from 'clsx'
import { ShellButton, type ShellButtonProps } from './ShellButton.tsx'

export interface ButtonSplitProps extends Pick<ShellButtonProps, 'type' | 'style' | 'text' | 'wrapperCls'> {
  mainIcon?: string
  splitIcon?: string
  mainAction?: () => unknown
  splitAction?: () => unknown
  /** What the second button does; it shows only an icon. */
  splitTooltip?: string
  /** Only a look: both buttons still say that they were pressed. */
  disabled?: boolean
}

/** A button with a small second one beside it. */
export function ButtonSplit({
  type = 2,
  style = '',
  text = '',
  mainIcon = '',
  splitIcon = '',
  mainAction,
  splitAction,
  splitTooltip,
  disabled = false,
  wrapperCls = '',
}: ButtonSplitProps) {
  return (
    <div className={clsx('button-split', wrapperCls)}>
      <ShellButton
        type={type}
        style={style}
        text={text}
        icon={mainIcon}
        action={mainAction}
        wrapperCls={clsx('button-action', { disabled })}
      />
      <ShellButton
        icon={splitIcon}
        action={splitAction}
        tooltip={splitTooltip}
        wrapperCls={clsx('button-drpdwn', { disabled })}
      />
    </div>
  )
}
