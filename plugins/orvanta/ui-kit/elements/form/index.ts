/** The form's own members under the short names that forms use; `Input` here is the labelled one. */
export { Checkbox } from '../choices/Checkbox.tsx'
export { FormCombobox as Combobox } from '../choices/FormCombobox.tsx'
export { FormDropdown as Dropdown } from '../choices/FormDropdown.tsx'
export { FormMultiselect as Multiselect } from '../choices/FormMultiselect.tsx'
export { Input } from '../inputs/Input.tsx'
export { TextArea } from '../inputs/TextArea.tsx'
export { Form as default, Form } from './Form.tsx'
export { FormRow } from './FormRow.tsx'
