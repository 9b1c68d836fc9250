import { lang } from '#foundation/locale/lang.ts'
import { findTextFault, type TextRule } from '../profileRules.ts'

export interface Validation extends TextRule {
  requiredValidationMsg?: string
  minLengthValidationMsg?: string
  /** For a text that misses the pattern, or of which the section says that it is invalid. */
  validationMsg?: string
  /** False: invalid, whatever the rules say. */
  isValidOverride?: boolean
}

/** What all fields take. */
export interface FieldProps<Value> {
  name: string
  label: string
  hint?: string
  value?: Value
  /** The stored value. */
  originalValue?: Value
  validation?: Validation
  /** In the place of the section's own, for what is no part of the profile. */
  onChange?: (value: Value) => unknown
}

/** What to tell of a text, if anything is wrong with it. */
export function findProblem(text: string, validation: Validation = {}): string | undefined {
  const { requiredValidationMsg, minLengthValidationMsg, validationMsg, isValidOverride } = validation
  const fault = findTextFault(validation, text) ?? (isValidOverride === false ? 'pattern' : undefined)
  const messages = {
    required: requiredValidationMsg ?? lang.security.requiredFieldLabel,
    maxLength: lang.user.editAccount.validationMsgs.tooLongMsg,
    minLength: minLengthValidationMsg,
    pattern: validationMsg,
  }
  return fault && (messages[fault] ?? lang.security.errorCodes['error.invalid.request'])
}
