/*
 * Draws a native select from plain options and reports the chosen value to its owner. The select
 * is controlled: it goes on showing the passed value until the owner passes another one.
 */
import clsx from 'clsx'

export interface DropdownOption {
  /**
   * Also the React key of the option, so it has to be unique within one list.
   */
  value: string
  text: string
}

export interface DropdownProps {
  /** What is chosen here, for those who don't see the heading above. */
  label?: string
  options?: DropdownOption[]
  /**
   * Only the value counts; the text shown comes from the option with the same value.
   */
  selectedItem: Pick<DropdownOption, 'value'>
  onSelectChange?: (value: string) => unknown
  disabled?: boolean
  wrapperCls?: string
}

/** The system's own list of choices. */
export function Dropdown({
  label,
  options = [],
  selectedItem,
  onSelectChange,
  disabled = false,
  wrapperCls = '',
}: DropdownProps) {
  return (
    <div className={clsx('shell-dropdown', { disabled }, wrapperCls)}>
      <select
        className="form-control"
        aria-label={label}
        value={selectedItem.value}
        disabled={disabled}
        onChange={({ target }) => !disabled && onSelectChange?.(target.value)}
      >
        {options.map(({ value, text }) => (
          <option key={value} value={value}>
            {text}
          </option>
        ))}
      </select>
    </div>
  )
}
