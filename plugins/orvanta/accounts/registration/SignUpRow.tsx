import { useId } from 'react'
import { SignUpInput } from '../passwords/SignUpInput.tsx'
import type { SignUpField } from './SIGN_UP_FIELDS.ts'

/** One text input of a sign-up form, below its label. */
export function SignUpRow({ field }: { field: SignUpField }) {
  const {
    attrs: { placeholder: label, title: hint, ...attrs },
    normalize,
    ...checks
  } = field
  const id = useId()
  return (
    <SignUpInput
      {...checks}
      attrs={{ ...attrs, id, 'aria-describedby': hint && `${id}-hint` }}
      onBeforeValidate={({ target, nativeEvent }) => isComposing(nativeEvent) || normalizeInput(target, normalize)}
      compose={(input, message, feedback) => (
        <div className="form-row">
          <label htmlFor={id}>{label}</label>
          <span className="ov-sign-up__input">
            {input}
            {feedback}
          </span>
          {message ||
            (hint && (
              <p id={`${id}-hint`} className="help-block">
                {hint}
              </p>
            ))}
        </div>
      )}
    />
  )
}

/** A phone's keyboard writes a word anew with each letter, and twice if the field has changed it meanwhile. */
const isComposing = (event: Event): boolean => event instanceof InputEvent && event.isComposing

/** The caret stays where it was. */
export function normalizeInput(input: HTMLInputElement, normalize: SignUpField['normalize']): void {
  const { value, selectionStart, selectionEnd } = input
  const text = normalize?.(value) ?? value
  if (text === value) return
  input.value = text
  if (input === document.activeElement) input.setSelectionRange(selectionStart, selectionEnd)
}
