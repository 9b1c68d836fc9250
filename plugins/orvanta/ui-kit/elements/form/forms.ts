export {
  ComponentForm,
  ComponentFormContext,
  type ComponentFormContextValue,
  type ComponentFormProps,
} from './ComponentForm.tsx'
export { EntryListField, type EntryListFieldProps } from './EntryListField.tsx'
export type { EntryList } from './entryList.ts'
export { Form, type FormProps } from './Form.tsx'
export { FormRow, type FormRowProps } from './FormRow.tsx'
export type { FieldSource, FormOnChange, FormRecord } from './fieldChange.ts'
export { HelpBlock, type HelpBlockProps, ValidationMessage, type ValidationMessageProps } from './messages.tsx'
export { RadioColumnField, type RadioColumnFieldProps, type RadioOption } from './RadioColumnField.tsx'
export { TextInput, type TextInputProps } from './TextInput.tsx'
export { TwoColumnFormRow, type TwoColumnFormRowProps } from './TwoColumnFormRow.tsx'
