// Kept for its names: nothing in the product uses this file.

import type { ChangeEvent, KeyboardEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'

export interface TextInputProps extends BaseProps {
  placeholder?: string
  maxLength?: number
  /** Wins over what is typed whenever it isn't empty. */
  value?: string
  onChange?: (text: string) => unknown
  onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => unknown
}

/**
 * A text input that keeps what is typed in its own state, so it works without an owner that stores
 * the text.
 */
export class TextInput extends BaseComponent<TextInputProps, { value: string }> {
  static override readonly defaultProps: TextInputProps = {
    ...BaseComponent.defaultProps,
    placeholder: 'Type text here...',
    value: '',
    // The default handlers return a settled promise; nothing here waits for it.
    onChange: () => Promise.resolve(),
    onKeyDown: () => Promise.resolve(),
  }

  constructor(props: TextInputProps) {
    super(props)
    // Keeps what the base class put into the state. `value` is copied once; later changes of it
    // are read from the props in `render`.
    this.state = { ...this.state, value: props.value ?? '' }
  }

  handleChange = ({ target }: ChangeEvent<HTMLInputElement>): void => {
    // The text is kept even while the owner's `value` hides it.
    this.setState({ value: target.value })
    this.props.onChange?.(target.value)
  }

  override render(): ReactNode {
    // With `value` empty, typing 'ab' shows 'ab'. With `value` 'X', the field shows 'X' until the
    // owner passes something else.
    const { placeholder, maxLength, value, onKeyDown } = this.props
    return (
      <input
        type="text"
        className="form-control"
        placeholder={placeholder}
        maxLength={maxLength}
        aria-label={placeholder}
        value={value || this.state.value}
        onChange={this.handleChange}
        onKeyDown={onKeyDown}
      />
    )
  }
}
