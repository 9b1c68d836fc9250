import { SwitchButton, SwitchField } from 'react-aria-components'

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
    <SwitchField
      id={id}
      name={name}
      value={value}
      isSelected={checked}
      isDisabled={disabled}
      aria-label={ariaLabel}
      aria-labelledby={ariaLabelledBy}
      onChange={(isOn) => onChange?.({ [name]: isOn })}
      onFocus={() => onFocus?.(name)}
      onBlur={() => onBlur?.(name)}
    >
      <SwitchButton className="ov-toggle-switch">
        {icons && <span className={checked ? 'p-icon-check' : 'p-icon-times'} />}
      </SwitchButton>
    </SwitchField>
  )
}
