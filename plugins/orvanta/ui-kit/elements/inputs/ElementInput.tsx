/*
 * Wraps an input element so that a change reaches both its owner and the form around it.
 */
import clsx from 'clsx'
import { type ChangeEvent, type ComponentProps, PureComponent } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'

export interface ElementInputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'ref'> {
  name: string
  id: string
  wrapperCls?: string
  onChange?: (event: ChangeEvent<HTMLInputElement>, input: ElementInput) => unknown
  formOnChange?: FormOnChange
}

/** The plain input element: every further property goes to it unchanged. */
export class ElementInput extends PureComponent<ElementInputProps> {
  static readonly defaultProps = { name: 'ov-input-required-name', id: 'ov-input-required-id' }

  handleChange = (event: ChangeEvent<HTMLInputElement>): void => {
    // Both get the event, not the text, along with this component. The form's record is keyed by
    // the `id` in its props.
    this.props.onChange?.(event, this)
    this.props.formOnChange?.(event, this)
  }

  override render() {
    // Taken out so that `rest` holds none of them when it is spread onto the element. A
    // `className` in `rest` replaces the one built here.
    const { wrapperCls, onChange, formOnChange, ...rest } = this.props
    return <input className={clsx('ov-input', wrapperCls)} {...rest} onChange={this.handleChange} />
  }
}
