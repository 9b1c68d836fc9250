/*
 * Connects the rich text editor to the section's form: its HTML goes out through `change`, and the
 * validation error comes back to the surrounding field.
 */
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { RichTextField, type RichTextFieldProps } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { useSectionField } from './AccountSectionForm.tsx'
import { type FieldProps, findProblem } from './validation.ts'

export function AccountRichTextField(props: FieldProps<string> & Pick<RichTextFieldProps, 'editor'>) {
  const { name, label, value = '', originalValue = '', validation, editor } = props
  // Both values default to an empty string, so a text that was missing and is still empty doesn't
  // count as changed.
  const { error, change } = useSectionField(name, value !== originalValue, findProblem(value, validation))
  return (
    <Field label={label} error={error}>
      {() => (
        <RichTextField
          name={name}
          editor={editor}
          aria-label={label}
          value={value}
          onChange={(event) => change(event.getData())}
        />
      )}
    </Field>
  )
}
