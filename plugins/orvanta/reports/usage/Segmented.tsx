/**
 * Draws a labelled row of buttons, with the one equal to the current value marked as pressed. It
 * keeps no state: a click only reports its value, and the caller passes the new one back in.
 */
interface SegmentedProps<Value extends string> {
  label: string
  values: readonly Value[]
  value: Value
  textOf: (value: Value) => string
  onChange: (value: Value) => void
}

export function Segmented<Value extends string>({ label, values, value, textOf, onChange }: SegmentedProps<Value>) {
  return (
    <fieldset className="ov-segmented" aria-label={label}>
      {values.map((one) => (
        <button key={one} type="button" aria-pressed={one === value} onClick={() => onChange(one)}>
          {textOf(one)}
        </button>
      ))}
    </fieldset>
  )
}
