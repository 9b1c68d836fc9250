import { type ComponentProps, useState } from 'react'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { readNumber } from '../rules/typedAnswers.ts'

interface NumberFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  /** Written with a point. */
  value: string
  /** With the number written with a point, or with nothing while the field holds no number. */
  onChange: (number: string) => void
}

/**
 * A field for any number, with sign and exponent, that takes the decimal sign of the page's language. It checks the
 * text, as pasting and touch keyboards tell no keys.
 */
export function NumberField({ value, onChange, ...field }: NumberFieldProps) {
  const [typed, setTyped] = useState<{ text: string; value: string }>()
  const sign = (1.5).toLocaleString(formatLocale())[1] ?? '.'
  const handleChange = (text: string) => {
    const written = withLatinDigits(text.trim()).replaceAll(sign, '.').replaceAll('\u2212', '-')
    if (!/^[+-]?\d*\.?\d*(?:e[+-]?\d*)?$/i.test(written)) return
    const number = readNumber(written) === undefined ? '' : written
    setTyped({ text: text.trim(), value: number })
    onChange(number)
  }
  const isOwn = typed && (typed.value === value || (readNumber(typed.value) ?? 0) === readNumber(value))
  return (
    <input
      className="form-control ov-num"
      dir="ltr"
      autoComplete="off"
      {...field}
      value={isOwn ? typed.text : value.replace('.', sign)}
      onChange={({ target }) => handleChange(target.value)}
    />
  )
}

/** Arabic and Persian keyboards have their own decimal sign and digits, whose codes begin at multiples of 16. */
function withLatinDigits(text: string): string {
  return text
    .replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) % 16))
    .replaceAll('\u066b', '.')
}
