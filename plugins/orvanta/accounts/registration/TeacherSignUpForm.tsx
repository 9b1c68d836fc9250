/*
 * Fills the shared sign-up form with the teacher's inputs and one of two captchas, and sends the
 * record together with the captcha's proof. Either captcha hands its proof to prove, which keeps
 * the latest promise in a ref, and send awaits that promise before the request. After a refusal
 * that uses up the proof, a new round mounts the captcha afresh.
 */
import { useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { REGISTRATION_REFUSALS } from '#tenant-server/contract/registration.ts'
import { RegistrationError } from '../passwords/RegistrationError.ts'
import { LegalConsentCheckbox } from '../sign-in/LegalConsentCheckbox.tsx'
import { EmailConsent } from './EmailConsent.tsx'
import { GoogleRecaptcha } from './GoogleRecaptcha.tsx'
import { ImageCaptcha } from './ImageCaptcha.tsx'
import { LocaleRedirectionNotice } from './LocaleRedirectionNotice.tsx'
import { RegistrationService } from './RegistrationService.ts'
import { TEACHER_SIGN_UP_FIELDS as FIELDS } from './SIGN_UP_FIELDS.ts'
import { SignUpForm, type SignUpValues, type SignUpViewProps } from './SignUpForm.tsx'
import { SignUpRow } from './SignUpRow.tsx'

export function TeacherSignUpForm({
  sourceSystem,
  isFreeSite,
  hasTeacherRegistration,
  onRegister,
  onBackDidClick,
}: SignUpViewProps) {
  const texts = lang.registration.TeacherSignUpForm
  const usesRecaptcha = AppConfig.isRecaptchaEnabled()
  /** What proves that a captcha was solved. It may still be on its way when the form is sent. */
  const proof = useRef<Promise<object | undefined>>(undefined)
  const [isSolved, setSolved] = useState(false)
  const [round, setRound] = useState(0)

  // The code for a missing proof. It is raised by send and counts as settled once a captcha is
  // solved, which hides the old message at the form.
  const unsolved = usesRecaptcha ? REGISTRATION_REFUSALS.recaptcha : REGISTRATION_REFUSALS.captcha

  const prove = async (next?: Promise<object | undefined>) => {
    // Called without an argument, as on expiry, this drops the proof and marks the captcha as
    // unsolved.
    proof.current = next
    const solution = await next
    // An older check that ends late must not overrule a newer one, so its result is ignored.
    if (proof.current === next) setSolved(solution !== undefined)
  }
  const send = async ({ emailconsent, ...values }: SignUpValues) => {
    const solution = await proof.current
    // Built like an answer of the server, so that SignUpForm treats it like any other refusal. It
    // is thrown outside the try, and the captcha on display stays.
    if (!solution) throw new RegistrationError({ responseJSON: { errorMsgKeys: [unsolved] } })
    // The tick itself isn't sent under its own name. It goes out encoded in optIns, which is an
    // empty list when there is no consent.
    const consent = EmailConsent.encodeConsent(emailconsent === true)
    try {
      await RegistrationService.register({ ...values, ...solution, optIns: consent ? [consent] : [], sourceSystem })
    } catch (error) {
      // The service's token counts once. Our own picture outlasts a refusal that names a field.
      const namesField = error instanceof RegistrationError && Object.keys(error.fieldLevelCodes).length > 0
      if (usesRecaptcha || !namesField) {
        // The old proof goes together with the old captcha, or the next submit would send it
        // again.
        void prove()
        // The round is the key of the captcha, and a new key makes React mount it from scratch.
        setRound(round + 1)
      }
      // Passed on, since SignUpForm has to show the refusal and onRegister must not be reached.
      throw error
    }
    onRegister()
  }
  return (
    <SignUpForm
      title={isFreeSite ? texts.titleFree : texts.title}
      isOffered={hasTeacherRegistration}
      fields={FIELDS}
      send={send}
      settled={isSolved ? [unsolved] : undefined}
      onBackDidClick={onBackDidClick}
    >
      <LocaleRedirectionNotice />
      {FIELDS.EMAIL.attrs.required && <p className="ov-muted">{texts.allreq}</p>}
      {(['FIRSTNAME', 'LASTNAME', 'EMAIL', 'USERNAME', 'PASSWORD', 'CONFIRMPASSWORD'] as const).map((key) => (
        <SignUpRow key={key} field={FIELDS[key]} />
      ))}
      {usesRecaptcha ? (
        <GoogleRecaptcha
          key={round}
          onRespond={(recaptchaToken) => prove(Promise.resolve({ recaptchaToken }))}
          onExpired={prove}
        />
      ) : (
        <ImageCaptcha key={round} onCheck={prove} />
      )}
      <LegalConsentCheckbox {...FIELDS.LEGAL} isTeacher />
      <EmailConsent {...FIELDS.EMAILCONSENT} />
    </SignUpForm>
  )
}
