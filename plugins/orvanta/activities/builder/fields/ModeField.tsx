/**
 * Draws the entries of `data` as buttons in a row and marks the one whose value equals `value` as
 * pressed; with no `value`, none is. It keeps no choice itself: a click only calls `onChange`, and
 * the mark moves once the parent passes the new value back.
 */
export interface ModeFieldProps<Mode extends string> {
  title: string
  data: { text: string; value: Mode }[]
  value?: Mode
  onChange: (value: Mode) => void
}

/** A few choices side by side. */
export function ModeField<Mode extends string>({ title, data, value, onChange }: ModeFieldProps<Mode>) {
  return (
    <fieldset className="ov-mode-field">
      <legend className="field-title">{title}</legend>
      <div className="ov-segmented">
        {data.map((mode) => (
          <button
            key={mode.value}
            type="button"
            aria-pressed={mode.value === value}
            onClick={() => onChange(mode.value)}
          >
            {mode.text}
          </button>
        ))}
      </div>
    </fieldset>
  )
}
