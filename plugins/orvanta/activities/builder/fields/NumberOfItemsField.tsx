/*
 * Draws a number field whose count belongs to the parent; the only state here is a text that was
 * refused. Typing reports a count from 1 to `max` through `onChange`. Apart from that, an effect
 * compares each new `max` with the one before and reports a count adjusted to it.
 */
import { useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

export interface NumberOfItemsFieldProps {
  title?: string
  /** 0 means all. */
  initialValue?: number
  max?: number
  onChange: (count: number) => void
}

/** How many of the table's rows are played. While that is all of them, it grows and shrinks with the table. */
export function NumberOfItemsField({ title, initialValue = 0, max = 0, onChange }: NumberOfItemsFieldProps) {
  const texts = lang.activity.builder.templates
  const id = useId()
  const [refused, setRefused] = useState<string>()
  // A stored 0 shows as `max`, and a count beyond the table is lowered to it: 5 with a `max` of 3
  // shows 3.
  const value = initialValue > 0 ? Math.min(initialValue, max) : max

  const lastMax = useRef(max)
  const follow = useEffectEvent((newMax: number) => {
    // A count equal to the old `max` meant all rows: 4 of 4 becomes 5 when a row is added, while 3
    // of 4 stays 3.
    const next = initialValue === lastMax.current ? newMax : value
    if (newMax !== lastMax.current && next !== initialValue) onChange(next)
    lastMax.current = newMax
  })
  useEffect(() => follow(max), [max])

  const handleChange = (typed: string) => {
    const count = Number.parseInt(typed, 10)
    // An empty text parses to NaN, which fails both comparisons and so is refused.
    const isValid = count >= 1 && count <= max
    setRefused(isValid ? undefined : typed)
    if (isValid) onChange(count)
  }
  return (
    <div className="form-row ov-number-of-items">
      <label htmlFor={id}>{title ?? texts.numberOfItemsToDisplayWithinActivity}</label>
      <input
        {...{ id, max }}
        className="form-control"
        type="number"
        min={1}
        disabled={max < 1}
        aria-invalid={refused !== undefined}
        value={refused ?? (value || '')}
        onChange={({ target }) => handleChange(target.value)}
        onBlur={() => refused !== undefined && handleChange(String(max))}
      />
      {refused !== undefined && <p className="help-block error">{stringFormat(texts.numberOfItemsRange, max)}</p>}
    </div>
  )
}
