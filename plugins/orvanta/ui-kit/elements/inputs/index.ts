export {
  ElementInput as default,
  ElementInput,
  ElementInput as Input,
  type ElementInputProps,
} from './ElementInput.tsx'
export { FormInput, type FormInputProps } from './FormInput.tsx'
export { NumberInput, type NumberInputProps } from './NumberInput.tsx'
