// Kept for its names: nothing in the product uses this file.

import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { lettersOf } from '../../document/letters.ts'

export interface ActivityTextFieldProps {
  title: string
  value?: string | null
  placeholder?: string
  /** A longer text is taken, with a warning. */
  characterLimit?: number | null
  onChange: (text: string) => void
}

/** A text of a form that stands outside its table. */
export function ActivityTextField({ title, value, placeholder, characterLimit, onChange }: ActivityTextFieldProps) {
  const id = useId()
  const isTooLong = !!characterLimit && lettersOf(value ?? '').length > characterLimit
  return (
    <>
      {isTooLong && (
        <div className="activity-form-notification">
          <div className="alert notification-bar alert-warning textTooLongWarning" role="alert">
            <span className="p-icon-warning" aria-hidden />
            {stringFormat(lang.activity.builder.formValidation.tooManyCharactersWarning, characterLimit)}
          </div>
        </div>
      )}
      <div className="text-field form-row">
        <label className="field-title" htmlFor={id}>
          {title}
        </label>
        <input
          {...{ id, placeholder }}
          className="form-control"
          dir="auto"
          value={value ?? ''}
          onChange={({ target }) => onChange(target.value)}
        />
      </div>
    </>
  )
}
