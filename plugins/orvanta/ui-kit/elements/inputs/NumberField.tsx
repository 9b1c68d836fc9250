import type { ComponentProps } from 'react'
import { useTypedNumber } from './useTypedNumber.tsx'

interface NumberFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'onBlur'> {
  /** In the stored form. */
  value: string
  /** With the number in the stored form, or with nothing while the field holds no number. */
  onChange: (stored: string, typed: string) => void
  /** Makes the stored form of what is typed, in place of the usual rules. */
  read?: (typed: string) => string
  /** It answers a question, which can be sent only as a number. */
  isAnswer?: boolean
}

/** A field for any number, with sign and exponent. It names no keypad, as those of some phones lack the minus. */
export function NumberField({
  value,
  onChange,
  read,
  isAnswer,
  className = 'form-control ov-num',
  ...input
}: NumberFieldProps) {
  const { field, fault } = useTypedNumber(value, onChange, read, isAnswer)
  return (
    <span className="ov-number-field">
      <input {...input} {...field} className={className} />
      {fault}
    </span>
  )
}
