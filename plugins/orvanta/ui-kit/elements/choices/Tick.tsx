import clsx from 'clsx'
import type { ReactNode } from 'react'

interface TickProps {
  /** For a label of its row. */
  id?: string
  /** With the name of a group of them, it is a radio button. */
  group?: string
  name?: string
  checked: boolean
  disabled?: boolean
  /** A check box that looks like a switch, for what takes effect at once. */
  isSwitch?: boolean
  className?: string
  onChange: (checked: boolean) => unknown
  children: ReactNode
}

/** A check box or a radio button before its text. */
export function Tick({
  id,
  group,
  name = group,
  checked,
  disabled,
  isSwitch,
  className,
  onChange,
  children,
}: TickProps) {
  return (
    <label className={clsx('ov-check', disabled && 'is-disabled', className)}>
      <input
        id={id}
        type={group ? 'radio' : 'checkbox'}
        role={isSwitch ? 'switch' : undefined}
        name={name}
        checked={checked}
        disabled={disabled}
        onChange={({ target }) => onChange(target.checked)}
      />
      <i className={clsx(group && 'mod-radio', isSwitch && 'mod-switch')} />
      <span>{children}</span>
    </label>
  )
}
