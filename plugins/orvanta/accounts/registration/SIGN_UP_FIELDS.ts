/*
 * Describes each sign-up input by its attributes, an optional rewriting of its text and a check
 * that yields validity and message. SignUpRow uses a description to draw and check an input while
 * it is edited, and SignUpForm uses the same one on submit. The teacher and student sets copy the
 * common one and differ in the email and the consent field. Checks answer at once except that of
 * the user name, which asks the server and shares its state across the module.
 */
import type { InputHTMLAttributes } from 'react'
import { Validators } from '#foundation/constants/Validators.ts'
import { lang } from '#foundation/locale/lang.ts'
import { readClassCode } from '#foundation/locale/readClassCode.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { SIGN_UP_LIMITS } from '#tenant-server/contract/registration.ts'
import { SIGNUP_FIELDS as NAMES } from '../passwords/SIGNUP_FIELDS.ts'
import type { Validity } from '../passwords/SignUpInput.tsx'
import { RegistrationService } from './RegistrationService.ts'

export interface SignUpField {
  /** The `placeholder` is shown as its label, and the `title` as a hint below. */
  attrs: InputHTMLAttributes<HTMLInputElement> & { name: string }
  /**
   * May answer later, so callers have to await it. Checkboxes hand in a boolean, other inputs
   * their text.
   */
  validate: (value: string | boolean) => Validity | Promise<Validity>
  /** Rewrites the text before it is checked. */
  normalize?: (text: string) => string
  /**
   * SignUpRow passes this and iconFeedback on to SignUpInput. The check on submit uses neither.
   */
  debounceDelay?: number
  iconFeedback?: boolean
}

const { placeholders, errors, hints } = lang.registration.SignUpInput

/**
 * Builds a check from a test of the text. The message comes along even when the value is valid, so
 * callers must look at valid first.
 */
const rule = (isMet: (text: string) => boolean, message: string) => (value: unknown) => ({
  valid: isMet(String(value)),
  message,
})

const nameField = (name: string, placeholder: string, autoComplete: string): SignUpField => ({
  attrs: { type: 'text', name, placeholder, autoComplete, required: true },
  normalize: (text) => text.slice(0, SIGN_UP_LIMITS.name),
  validate: rule((text) => text.trim() !== '', errors.requiredField),
})

/**
 * An optional address may be left empty, but one that is filled in has to be well formed: ''
 * passes and 'abc' is still put to the validator.
 */
const emailField = (required: boolean): SignUpField => ({
  attrs: {
    type: 'email',
    name: NAMES.EMAIL,
    placeholder: required ? placeholders.email : placeholders.emailOptional,
    autoComplete: 'off',
    required,
  },
  validate: rule((text) => (!required && text === '') || Validators.email(text), errors.email.invalid),
})

const PASSWORD = { type: 'password', autoComplete: 'new-password', required: true }

/** The inputs of the sign-up forms. Load this module only once the page has its texts. */
export const SIGN_UP_FIELDS = Object.freeze({
  CLASSCODE: {
    attrs: {
      type: 'text',
      name: NAMES.CLASSCODE,
      className: 'class-code',
      placeholder: placeholders.classCode,
      title: hints.classCodeFormat,
      maxLength: 5,
      autoComplete: 'off',
      required: true,
    },
    // The cut comes after the rewriting, so that the five characters kept are those of the
    // rewritten code.
    normalize: (text) => readClassCode(text).slice(0, 5),
    validate: rule(Validators.isValidClassCode, errors.classCode.format),
  },
  EMAIL: emailField(true),
  FIRSTNAME: nameField(NAMES.FIRSTNAME, placeholders.firstName, 'given-name'),
  LASTNAME: nameField(NAMES.LASTNAME, placeholders.lastName, 'family-name'),
  USERNAME: {
    attrs: {
      type: 'text',
      name: NAMES.USERNAME,
      placeholder: placeholders.userName,
      title: hints.userNameFormat,
      maxLength: SIGN_UP_LIMITS.userName,
      autoComplete: 'username',
      autoCapitalize: 'none',
      spellCheck: false,
      required: true,
    },
    debounceDelay: 600,
    iconFeedback: true,
    // Spaces around the name count neither for its length nor in the question to the server.
    validate: (value) => checkUserName(String(value).trim()),
  },
  PASSWORD: {
    attrs: { ...PASSWORD, name: NAMES.PASSWORD, placeholder: placeholders.password, title: hints.passwordFormat },
    validate: rule(isGoodPassword, errors.password.format),
  },
  CONFIRMPASSWORD: {
    attrs: { ...PASSWORD, name: NAMES.CONFIRMPASSWORD, placeholder: placeholders.confirmPassword },
    validate: rule(
      (text) => text === document.querySelector<HTMLInputElement>(`input[name=${NAMES.PASSWORD}]`)?.value,
      errors.password.mismatch,
    ),
  },
  LEGAL: {
    attrs: { type: 'checkbox', name: NAMES.LEGAL, required: true },
    // A strict comparison, so that a text such as 'true' doesn't pass for a ticked box.
    validate: (isTicked) => ({ valid: isTicked === true, message: errors.legal }),
  },
} satisfies Record<string, SignUpField>)

/**
 * The spread comes first, so that the entries below replace the common ones. The consent is
 * optional and passes whether ticked or not.
 */
export const TEACHER_SIGN_UP_FIELDS = {
  ...SIGN_UP_FIELDS,
  EMAIL: emailField(AppConfig.isCloudEnabled()),
  EMAILCONSENT: { attrs: { type: 'checkbox', name: NAMES.EMAILCONSENT }, validate: () => ({ valid: true }) },
}

export const STUDENT_SIGN_UP_FIELDS = { ...SIGN_UP_FIELDS, EMAIL: emailField(false) }

/**
 * The request under way, or undefined when there is none. Answers aren't kept beyond it, so a name
 * that is checked again later is asked again.
 */
let asking: { name: string; isTaken: Promise<boolean> } | undefined
let lastTyped = ''

/** One request at a time, then one for what stands in the field by now. A failed one lets the name pass. */
async function checkUserName(name: string): Promise<Validity> {
  // Noted before the length is tested, so that older checks still waiting learn of a name that is
  // too short or too long as well.
  lastTyped = name
  if (name.length < SIGN_UP_LIMITS.shortestUserName || name.length > SIGN_UP_LIMITS.userName)
    return { valid: false, message: errors.userName.format }
  // Say 'anna' is being asked while 'annab' and then 'annabel' are typed. Both wait here.
  // Afterwards the check of 'annab' sees that it is outdated and goes on with 'annabel', and both
  // share one request. It is a loop because another name may have been asked by the time a check
  // wakes.
  while (asking && asking.name !== name) await asking.isTaken
  if (name !== lastTyped) return checkUserName(lastTyped)
  asking ??= {
    name,
    isTaken: RegistrationService.validateUserName(name)
      .catch(() => false)
      .finally(() => {
        // This runs before isTaken settles for those who wait, so they find the place free.
        asking = undefined
      }),
  }
  return { valid: !(await asking.isTaken), message: errors.userName.exists }
}
