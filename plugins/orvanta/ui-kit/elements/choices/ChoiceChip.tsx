import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

/** One chosen entry in a field; a press takes it out. */
export function ChoiceChip({ text, disabled, onRemove }: { text: string; disabled?: boolean; onRemove: () => void }) {
  return (
    <button
      type="button"
      className="ov-chip"
      disabled={disabled}
      aria-label={stringFormat(lang.core.list.remove, text)}
      onClick={onRemove}
    >
      {text}
      <span className="p-icon-times" />
    </button>
  )
}
