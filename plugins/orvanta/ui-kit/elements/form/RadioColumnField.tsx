// Kept for its names: nothing in the product uses this file.

import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { Tick } from '../choices/Tick.tsx'

export interface RadioOption {
  text: string
  /**
   * It is also the React key of the option, so it must be unique within the list.
   */
  value: string
}

export interface RadioColumnFieldProps extends BaseProps {
  title?: string
  name?: string
  data?: RadioOption[]
  value?: string
  onChange?: (value: string) => unknown
}

/** Radio buttons in a column; a value that no option has gives way to the first option's. */
export class RadioColumnField extends BaseComponent<RadioColumnFieldProps> {
  /**
   * These stand in for properties that are left out: a field without `data` offers the values '1'
   * and '2'.
   */
  static override readonly defaultProps: RadioColumnFieldProps = {
    ...BaseComponent.defaultProps,
    title: 'Select',
    name: 'somethingUnique',
    data: [
      { text: 'Option 1', value: '1' },
      { text: 'Option 2', value: '2' },
    ],
    value: '1',
    // Does nothing, so without a handler a click changes nothing: the mark follows `value` alone.
    onChange: () => {},
  }

  override componentDidMount(): void {
    this.chooseKnownValue()
  }

  override componentDidUpdate(previous: RadioColumnFieldProps): void {
    // An update of state alone keeps the same props object and is passed over. Any new props are
    // checked again, since the options may have changed as well as the value.
    if (previous !== this.props) this.chooseKnownValue()
  }

  override render(): ReactNode {
    const { title, name, data = [], value, onChange } = this.props
    return (
      <div className="radio-field">
        <form>
          <div className="form-row radio-icon-version">
            <span className="field-title">{title}</span>
            {data.map((option) => (
              <Tick
                key={option.value}
                className="radio-button-column"
                group={name}
                checked={option.value === value}
                onChange={() => onChange?.(option.value)}
              >
                {option.text}
              </Tick>
            ))}
          </div>
        </form>
      </div>
    )
  }

  /**
   * Reports the first option through `onChange` and leaves it to the owner to pass it back as
   * `value`. With options '1' and '2', the value 'gone' reports '1'; once the owner passes '1',
   * nothing more is reported. An empty list reports nothing.
   */
  private chooseKnownValue(): void {
    const { data = [], value, onChange } = this.props
    const [first] = data
    if (first && 'value' in first && !data.some((option) => option.value === value)) onChange?.(first.value)
  }
}
