/*
 * Edits a number within a range by typing, arrow keys or step buttons. Typed text is held as a
 * draft, apart from the owner's `value`, until the field is left. Every way of changing then ends
 * in `change`, which fits the number to the range, drops the draft and reports it.
 */
import clsx from 'clsx'
import { type KeyboardEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { StepButton } from './StepButton.tsx'
import { ENDING_KEYS, useHeld } from './useHeld.ts'
import { useTypedNumber } from './useTypedNumber.tsx'

export interface NumberInputProps {
  id?: string
  value?: number
  /**
   * Steps are counted from here. Below 0 it also drops the decimal keypad, as some phones' keypads
   * lack the minus.
   */
  min?: number
  max?: number
  /**
   * Must not be 0, as `change` divides by it.
   */
  step?: number
  disabled?: boolean
  wrapperCls?: string
  'aria-label'?: string
  'aria-labelledby'?: string
  onChange?: (value: number) => unknown
}

/** A number between two others that is typed or stepped. What is typed counts when the field is left, or at Enter. */
export function NumberInput({
  id,
  value = 0,
  min = 0,
  max = 1,
  step = 1,
  disabled = false,
  wrapperCls = '',
  onChange,
  ...names
}: NumberInputProps) {
  // Undefined while there is no draft; the field then shows `value`.
  const [typed, setTyped] = useState<string>()
  const { field, isUnclear, fault } = useTypedNumber(typed ?? String(value), setTyped)
  const current = typed ? Number(typed) : value
  const change = (wanted: number) => {
    // Rounds to the nearest step from `min`, then clamps. With 0 to 10 in steps of 4, 9 becomes 8,
    // while 10 rounds to 12 and is cut to 10, so `max` can be reached off the steps.
    const next = Math.max(min, Math.min(min + Math.round((wanted - min) / step) * step, max))
    setTyped(undefined)
    // A number equal to the current one isn't reported.
    if (next !== value) onChange?.(next)
  }
  // React's blur event bubbles, so this also runs when focus moves from the input to a step
  // button.
  const handleLeave = () => {
    if (typed) change(Number(typed))
    // An emptied field names no number; it shows the current one again.
    else if (!isUnclear) setTyped(undefined)
  }
  useHeld(typed !== undefined, handleLeave)
  const handleKeyDown = (event: KeyboardEvent) => {
    if (ENDING_KEYS.includes(event.key)) handleLeave()
    // Other keys give undefined and go on to the input untouched.
    const steps = { ArrowUp: step, ArrowDown: -step }[event.key]
    if (!steps) return
    event.preventDefault()
    // Steps from the draft if there is one: with '3' typed and a step of 1, ArrowUp gives 4.
    change(current + steps)
  }
  return (
    <div className={clsx(wrapperCls, 'ov-input', 'ov-number-input')}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: hears when its field is left */}
      <div className="form-control" onBlur={handleLeave} onKeyDown={handleKeyDown}>
        <input
          {...names}
          {...field}
          id={id}
          className="ov-number-input__field"
          inputMode={min < 0 ? undefined : 'decimal'}
          disabled={disabled}
        />
        <StepButton
          icon="p-icon-minus"
          label={lang.core.numberInput.less}
          disabled={disabled || current <= min}
          onStep={() => change(current - step)}
        />
        <StepButton
          icon="p-icon-plus"
          label={lang.core.numberInput.more}
          disabled={disabled || current >= max}
          onStep={() => change(current + step)}
        />
      </div>
      {fault}
    </div>
  )
}
