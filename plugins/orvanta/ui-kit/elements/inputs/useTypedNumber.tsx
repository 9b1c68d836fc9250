import { type ReactNode, useId, useState } from 'react'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { lang } from '#foundation/locale/lang.ts'
import { readStoredNumber, toStoredNumber } from '#foundation/locale/readNumber.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

interface TypedNumber {
  /** What belongs to the `input`. */
  field: object
  isUnclear: boolean
  /** What is wrong, to be shown below the field. */
  fault: ReactNode
}

/**
 * Lets a field take a number as the page's language writes it. Both ways it travels in its stored form, and is empty
 * while the text is no number. What can't be read stays there to be mended; what could be is written out when the field
 * is left, so that everybody sees how it was understood.
 */
export function useTypedNumber(
  value: string,
  onChange: (stored: string, typed: string) => void,
  read: (typed: string) => string = (typed) => toStoredNumber(typed),
  isAnswer = false,
): TypedNumber {
  const faultId = useId()
  const [typed, setTyped] = useState<{ text: string; stored: string; isLeft?: boolean }>()
  const isOwn = typed && (typed.stored === value || (readStoredNumber(typed.stored) ?? 0) === readStoredNumber(value))
  const isUnclear = Boolean(isOwn && !typed.stored && typed.text.trim())
  // The button that sends an answer rests meanwhile, so the reason doesn't wait. A sign alone is a beginning.
  const showsFault = isUnclear && Boolean(typed?.isLeft || (isAnswer && /[\p{L}\p{N}]/u.test(typed?.text ?? '')))
  const handleChange = (text: string) => {
    const stored = read(text)
    setTyped({ text, stored })
    onChange(stored, text)
  }
  return {
    isUnclear,
    field: {
      dir: 'ltr',
      autoComplete: 'off',
      'aria-invalid': showsFault || undefined,
      'aria-describedby': showsFault ? faultId : undefined,
      value: isOwn ? typed.text : formatNumber(value),
      onChange: ({ target }: { target: HTMLInputElement }) => handleChange(target.value),
      onBlur: () => setTyped(isUnclear && typed ? { ...typed, isLeft: true } : undefined),
    },
    fault: showsFault && (
      <span id={faultId} className="help-block error" role="alert">
        {stringFormat(lang.core.numberInput.unclear, formatNumber(isAnswer ? 0.5 : 1234.5))}
      </span>
    ),
  }
}
