/*
 * Runs a sign-up form from the submit to the display of what went wrong. A submit normalizes and
 * checks the fields present, and calls send if no problem was found. The outcome is stored as one
 * attempt of values, problems and server error, which the inputs read through the form context.
 * They report edits back, which clears the problems concerned. Refusals not told at a field appear
 * below the inputs, unless the caller has declared them settled.
 */
import { type FormEvent, type ReactNode, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ComponentFormContext } from '#ui-kit/elements/form/ComponentForm.tsx'
import { FormError } from '../passwords/FormError.tsx'
import { RegistrationError } from '../passwords/RegistrationError.ts'
import { SIGNUP_FIELDS } from '../passwords/SIGNUP_FIELDS.ts'
import type { SignUpField } from './SIGN_UP_FIELDS.ts'
import { normalizeInput } from './SignUpRow.tsx'

/**
 * Keyed by the name of the input. A checkbox gives a boolean.
 */
export type SignUpValues = Record<string, string | boolean>

/** What the page hands to each of its views. */
export interface SignUpViewProps {
  sourceSystem: string
  isFreeSite: boolean
  hasTeacherRegistration: boolean
  hasStudentRegistration: boolean
  onBackDidClick: () => void
  onRegister: () => void
  onRoleDidSelect: (view: 'teacher' | 'student') => void
}

interface SignUpFormProps {
  title: string
  /** False where the school makes such accounts itself. */
  isOffered: boolean
  /** Those that have an input among the children are checked. */
  fields: Record<string, SignUpField>
  /** Fails with a `RegistrationError`. */
  send: (values: SignUpValues) => Promise<unknown>
  /** The codes of refusals that have been seen to since. */
  settled?: readonly string[]
  onBackDidClick: () => void
  children: ReactNode
}

/** How the last try to send has ended. */
interface Attempt {
  /**
   * What stood in the fields at that submit, not what stands there now. Edits are compared with
   * it.
   */
  values: SignUpValues
  problems: Record<string, string | undefined>
  serverError?: RegistrationError
}

/** What both sign-up forms share: on submit every field is checked, and the record is sent once. */
export function SignUpForm({
  title,
  isOffered,
  fields,
  send,
  settled = [],
  onBackDidClick,
  children,
}: SignUpFormProps) {
  const { back, submit, beckonLogin } = lang.registration.SignUpForm
  const [attempt, setAttempt] = useState<Attempt>({ values: {}, problems: {} })
  const [isSending, setIsSending] = useState(false)
  // A ref changes at once, while the state changes with the next render. A second submit in
  // between would otherwise send the record twice.
  const isBusy = useRef(false)

  const handleSubmit = async (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    if (isBusy.current) return
    // Read before the first await, because currentTarget is null once the event has been
    // dispatched.
    const form = event.currentTarget
    isBusy.current = true
    setIsSending(true)
    const next = await checkFields(form, Object.values(fields))
    if (!Object.values(next.problems).some(Boolean)) {
      await send(next.values).catch((error: unknown) => {
        // Whatever else send may throw is wrapped, so that the code below deals with one type of
        // error.
        next.serverError = error instanceof RegistrationError ? error : new RegistrationError()
      })
    }
    setAttempt(next)
    setIsSending(false)
    isBusy.current = false
    // Names with a problem found here or a message from the server. The focus then goes to the
    // first of them in the order of the page, which may differ from the order of the fields.
    const atFault = Object.keys(next.values).filter(
      (name) => next.problems[name] ?? next.serverError?.getFieldMessage(name),
    )
    Array.from(form.querySelectorAll('input'))
      .find(({ name }) => atFault.includes(name))
      ?.focus()
  }
  // A message stays until what it was said of has changed.
  const report = (name: string, value: unknown) =>
    setAttempt((last) => {
      // If 'Ann' was sent, a report of 'Ann' keeps the message and one of 'Anna' clears it.
      // Returning the same object spares a render.
      if (last.values[name] === value) return last
      // A mismatch was measured against the old password, so a new one clears the message at the
      // confirmation too.
      const confirmation = name === SIGNUP_FIELDS.PASSWORD ? { [SIGNUP_FIELDS.CONFIRMPASSWORD]: undefined } : {}
      return { values: last.values, problems: { ...last.problems, ...confirmation, [name]: undefined } }
    })

  const { values: json, problems, serverError } = attempt
  // One settled code is enough to hide the whole message at the form.
  const isSettled = serverError?.formLevelCodes.some((code) => settled.includes(code))
  return (
    <form className="ov-account-form ov-sign-up" noValidate onSubmit={handleSubmit}>
      <h1>{title}</h1>
      {isOffered ? (
        <ComponentFormContext value={{ json, problems, serverError, rejected: Boolean(serverError), report }}>
          {children}
        </ComponentFormContext>
      ) : (
        <p>{lang.security.signUp.schoolMakesAccounts}</p>
      )}
      <FormError text={serverError && !isSettled ? explainAtForm(serverError) : undefined} />
      <div className="button-group mod-end">
        <Button buttonType={3} text={back} action={onBackDidClick} />
        {isOffered && <Button buttonType={1} type="submit" text={submit} isLoading={isSending} />}
      </div>
      <p className="ov-account-page__aside">
        {beckonLogin.text1} {beckonLogin.text2} <a href={`#!/${ROUTES.LOGIN}`}>{beckonLogin.text3}</a>{' '}
        {beckonLogin.text4}
      </p>
    </form>
  )
}

/**
 * Starts the checks of all fields side by side and collects values and problems in one object,
 * each check writing under its own name. It resolves when the slowest is done.
 */
async function checkFields(form: HTMLFormElement, fields: SignUpField[]): Promise<Attempt> {
  const attempt: Attempt = { values: {}, problems: {} }
  const checks = fields.map(async ({ attrs: { name }, normalize, validate }) => {
    const input = form.elements.namedItem(name)
    // Fields without an input in the form are passed over and don't appear in the values either.
    if (!(input instanceof HTMLInputElement)) return
    // Has to come before the value is read, so that the text checked is also the text sent.
    normalizeInput(input, normalize)
    const value = input.type === 'checkbox' ? input.checked : input.value
    attempt.values[name] = value
    // An empty required input gets the common message without its own check being asked.
    const { valid, message } =
      value === '' && input.required
        ? { valid: false, message: lang.registration.SignUpInput.errors.requiredField }
        : await validate(value)
    if (!valid) attempt.problems[name] = message
  })
  await Promise.all(checks)
  return attempt
}

/** What isn't said at a field already. A refusal without any text is still told. */
function explainAtForm(error: RegistrationError): string {
  // If 'Taken' is said at a field and is the sole form error, nothing is left and the result is
  // ''. With no text in either place the default message is returned.
  const atFields = Object.keys(error.fieldLevelCodes).flatMap((name) => error.getFieldMessage(name) ?? [])
  const others = error.getFormErrors().filter((text) => !atFields.includes(text))
  return others.join(' ') || (atFields.length > 0 ? '' : lang.security.errorCodes.default)
}
