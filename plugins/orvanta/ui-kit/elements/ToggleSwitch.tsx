import clsx from 'clsx'

export interface ToggleSwitchProps {
  name?: string
  value?: string
  checked?: boolean
  disabled?: boolean
  /** Shows a check mark or a cross beside the knob. */
  icons?: boolean
  id?: string
  ariaLabel?: string
  ariaLabelledBy?: string
  /** Told of one entry: the switch's name and its new state. */
  onChange?: (change: Record<string, boolean>) => unknown
  onFocus?: (name: string) => unknown
  onBlur?: (name: string) => unknown
}

/** An on/off switch that shows what its owner says. */
export function ToggleSwitch({
  name = '',
  value = '',
  checked = false,
  disabled = false,
  icons = false,
  id,
  ariaLabel,
  ariaLabelledBy,
  onChange,
  onFocus,
  onBlur,
}: ToggleSwitchProps) {
  return (
    <label className={clsx('ov-check ov-toggle-switch', disabled && 'is-disabled')}>
      <input
        type="checkbox"
        // biome-ignore lint/a11y/useAriaPropsForRole: a check box tells by itself whether it is on
        role="switch"
        id={id}
        name={name}
        value={value}
        checked={checked}
        disabled={disabled}
        aria-label={ariaLabel}
        aria-labelledby={ariaLabelledBy}
        onChange={({ target }) => onChange?.({ [name]: target.checked })}
        onFocus={() => onFocus?.(name)}
        onBlur={() => onBlur?.(name)}
      />
      <i className={clsx('mod-switch', icons && (checked ? 'p-icon-check' : 'p-icon-times'))} />
    </label>
  )
}
