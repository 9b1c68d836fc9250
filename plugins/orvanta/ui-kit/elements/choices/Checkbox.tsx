/*
 * Draws a controlled check box inside its label and keeps no state of its own. A change of the
 * input goes to `handleChange`, which reports the opposite of the `checked` prop to the page and
 * then to the form. The mark moves only once the owner passes the new value back.
 */
import clsx from 'clsx'
import { type MouseEvent, PureComponent, type ReactNode } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'

export interface CheckboxProps {
  checked: boolean
  label: string
  id: string
  /**
   * A function is asked during render. Equal props skip the render, so a changed answer alone does
   * not show.
   */
  disabled?: boolean | (() => boolean)
  active?: boolean
  hideLabel?: boolean
  wrapperCls?: string
  onClick?: (event: MouseEvent<HTMLInputElement>, id: string) => unknown
  onChange?: (checked: boolean, checkbox: Checkbox) => unknown
  formOnChange?: FormOnChange
  children?: ReactNode
}

/** A check box that shows what its page says; its title is hidden unless the page asks for it. */
export class Checkbox extends PureComponent<CheckboxProps> {
  /**
   * Defaults stand in for undefined only; a handler given as null gets through, which is why the
   * calls below use `?.`.
   */
  static readonly defaultProps = {
    checked: false,
    label: 'checkbox-label-required',
    id: 'checkbox-id-required',
    disabled: false,
    active: false,
    hideLabel: true,
    wrapperCls: '',
    onClick: () => {},
    onChange: () => {},
    formOnChange: () => {},
  }

  /**
   * Negates the prop instead of reading the input: while `checked` is true, both listeners get
   * false. The page gets the component as second argument, the form gets the id. As an arrow
   * function it keeps `this` when the input calls it.
   */
  handleChange = (): void => {
    const { checked, id, onChange, formOnChange } = this.props
    onChange?.(!checked, this)
    formOnChange?.(!checked, id)
  }

  override render(): ReactNode {
    const { checked, label, id, disabled, active, hideLabel, wrapperCls, onClick, children } = this.props
    const isDisabled = typeof disabled === 'function' ? disabled() : disabled
    return (
      <label
        className={clsx(
          'ov-checkbox ov-form__checkbox ov-form-element',
          isDisabled && 'disabled',
          active && 'active',
          hideLabel && 'mod-hide-label',
          wrapperCls,
        )}
        aria-label={label}
        htmlFor={id}
      >
        <span className="ov-form-element__field-label">{label}</span>
        <div
          className={clsx('ov-checkbox__container ov-form-element__component ov-check', isDisabled && 'is-disabled')}
        >
          <input
            type="checkbox"
            id={id}
            className="ov-checkbox__checkbox"
            checked={checked}
            disabled={isDisabled}
            aria-label={label}
            onClick={(event) => onClick?.(event, id)}
            onChange={this.handleChange}
          />
          <i />
          {children && <div className="ov-checkbox__children">{children}</div>}
        </div>
      </label>
    )
  }
}
