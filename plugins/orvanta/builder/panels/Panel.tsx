import clsx from 'clsx'
import { type FormEvent, type KeyboardEvent, type ReactNode, useId } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { CloseButton } from '#ui-kit/modals/CloseButton.tsx'
import './panels.css'

interface PanelProps {
  title: string
  className?: string
  /** With it the panel ends in this button and "Cancel". */
  submitText?: string
  canSubmit?: boolean
  isBusy?: boolean
  onSubmit?: () => unknown
  onCancel: () => unknown
  children: ReactNode
}

/** The frame of the builder's own panels: a title with a cross, what scrolls, and the buttons. */
export function Panel({
  title,
  className,
  submitText,
  canSubmit = true,
  isBusy,
  onSubmit,
  onCancel,
  children,
}: PanelProps) {
  const titleId = useId()
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault()
    if (canSubmit && !isBusy && event.target === event.currentTarget) onSubmit?.()
  }
  // In a field, Escape belongs to the field's own list or dialog, and must not throw away what was typed.
  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || !(event.target instanceof HTMLButtonElement)) return
    event.preventDefault()
    onCancel()
  }
  return (
    <form
      className={clsx('ov-builder-panel', className)}
      aria-labelledby={titleId}
      noValidate
      onSubmit={handleSubmit}
      onKeyDown={handleKeyDown}
    >
      <header>
        <h2 id={titleId}>{title}</h2>
        <CloseButton onClose={onCancel} />
      </header>
      <div className="ov-builder-panel__body">{children}</div>
      {submitText && (
        <footer className={clsx(DesktopBridge.isEmbeddedInsideDesktop() && 'mod-around-wheel')}>
          <Button text={lang.core.lessonBuilder.toolbar.theme.cancelLbl} action={() => onCancel()} />
          <Button buttonType={1} type="submit" text={submitText} disabled={!canSubmit} isLoading={isBusy} />
        </footer>
      )}
    </form>
  )
}

interface SelectFieldProps<Value extends string> {
  label: string
  value: Value
  /** The text of each value, in the order of the list. */
  texts: Record<Value, string>
  onChange: (value: Value) => unknown
}

export function SelectField<Value extends string>({ label, value, texts, onChange }: SelectFieldProps<Value>) {
  return (
    <Field label={label}>
      {({ id }) => (
        <select
          id={id}
          className="form-control"
          value={value}
          onChange={({ target }) => onChange(target.value as Value)}
        >
          {Object.entries<string>(texts).map(([choice, text]) => (
            <option key={choice} value={choice}>
              {text}
            </option>
          ))}
        </select>
      )}
    </Field>
  )
}
