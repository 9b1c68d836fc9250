/*
 * Binds text inputs to the section form, and shows fixed values in the same look. An editable
 * field registers under its name with useSectionField, while a read-only one registers nothing and
 * so can't affect whether the section is valid or dirty.
 */
import type { ComponentProps } from 'react'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { useSectionField } from './AccountSectionForm.tsx'
import { type FieldProps, findProblem } from './validation.ts'

type Attributes = Pick<
  ComponentProps<typeof TextField>,
  'type' | 'placeholder' | 'disabled' | 'autoComplete' | 'required' | 'isMultiline'
>

/**
 * What is not taken out here, such as label and hint, goes to the TextField last, so a `required`
 * passed directly wins over that of the rules. Without a maximum in the rules, 255 applies.
 */
export function AccountTextField(props: FieldProps<string> & Attributes) {
  const { name, value = '', originalValue = '', validation, onChange, ...attributes } = props
  const { error, change } = useSectionField(name, value !== originalValue, findProblem(value, validation))
  return (
    <TextField
      name={name}
      value={value}
      error={error}
      maxLength={validation?.maxLength ?? 255}
      required={validation?.required}
      onChange={onChange ?? change}
      {...attributes}
    />
  )
}

export function AccountTextAreaField(props: FieldProps<string>) {
  return <AccountTextField {...props} isMultiline />
}

/** Shows what the user can't change here. */
export function ReadOnlyField({ label, value = '', hint }: { label: string; value?: string; hint?: string }) {
  return <TextField label={label} value={value} hint={hint} readOnly onChange={() => {}} />
}
