import { lang } from '#foundation/locale/lang.ts'

/** One chosen entry in a field; a press takes it out. */
export function ChoiceChip({ text, disabled, onRemove }: { text: string; disabled?: boolean; onRemove: () => void }) {
  return (
    <button
      type="button"
      className="ov-chip"
      disabled={disabled}
      aria-label={`${lang.elementModal.deleteLabel} ${text}`}
      onClick={onRemove}
    >
      {text}
      <span className="p-icon-times" />
    </button>
  )
}
