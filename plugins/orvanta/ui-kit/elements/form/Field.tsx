/*
 * Draws a labelled form control with a hint or an error below it, and ties both to the control for
 * screen readers. Field makes one id and hands it to a render function, which draws the control
 * itself. TextField supplies such a function and picks the kind of control. The text is held by
 * the owner: it comes in as `value`, and each change goes out through `onChange`.
 */
import { observer } from 'mobx-react-lite'
import { type ChangeEvent, type ComponentProps, type ReactNode, useId } from 'react'
import { SecretInput } from './SecretInput.tsx'

interface FieldProps {
  label: string
  error?: string | false
  /** Stands below while nothing is wrong. */
  hint?: string
  /**
   * Called within Field's own render, so MobX observables read in it redraw the field. It must put
   * the id on the control, or the label points at nothing.
   */
  children: (control: { id: string; 'aria-label': string; 'aria-describedby'?: string }) => ReactNode
}

/** A control under its label, with what is wrong with it below. */
export const Field = observer(function Field({ label, error, hint, children }: FieldProps) {
  const id = useId()
  // The hint and the error can share this id, as an error takes the hint's place.
  const noteId = `${id}-note`
  return (
    <div className="form-row">
      <label htmlFor={id}>{label}</label>
      {children({ id, 'aria-label': label, 'aria-describedby': error || hint ? noteId : undefined })}
      {hint && !error && (
        <p id={noteId} className="help-block">
          {hint}
        </p>
      )}
      {error && (
        <div id={noteId} className="help-block error active" role="alert">
          <p>{error}</p>
        </div>
      )}
    </div>
  )
})

type TextFieldProps = Omit<FieldProps, 'children'> &
  Pick<
    ComponentProps<'input'>,
    | 'name'
    | 'type'
    | 'maxLength'
    | 'required'
    | 'autoFocus'
    | 'autoComplete'
    | 'autoCapitalize'
    | 'autoCorrect'
    | 'spellCheck'
    | 'min'
    | 'inputMode'
    | 'placeholder'
    | 'readOnly'
    | 'disabled'
  > & {
    value: string
    isMultiline?: boolean
    onChange: (text: string) => void
    onBlur?: () => void
  }

export function TextField({ label, error, hint, isMultiline, onChange, ...input }: TextFieldProps) {
  // `isMultiline` is looked at first, so `type` matters to this choice only for a single line.
  const Control = isMultiline ? 'textarea' : input.type === 'password' ? SecretInput : 'input'
  const handleChange = ({ target }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => onChange(target.value)
  return (
    <Field label={label} error={error} hint={hint}>
      {({ id, 'aria-describedby': noteId }) => (
        <Control
          id={id}
          aria-describedby={noteId}
          className="form-control"
          dir="auto"
          aria-invalid={!!error}
          onChange={handleChange}
          {...input}
        />
      )}
    </Field>
  )
}
