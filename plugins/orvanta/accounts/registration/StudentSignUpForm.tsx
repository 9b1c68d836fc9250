/*
 * Fills the shared sign-up form with the student's inputs, the class code first, and sends the
 * checked values to the student registration. The checks, the display of errors and the guard
 * against double sending lie in SignUpForm.
 */
import { lang } from '#foundation/locale/lang.ts'
import { LegalConsentCheckbox } from '../sign-in/LegalConsentCheckbox.tsx'
import { RegistrationService } from './RegistrationService.ts'
import { STUDENT_SIGN_UP_FIELDS as FIELDS } from './SIGN_UP_FIELDS.ts'
import { SignUpForm, type SignUpValues, type SignUpViewProps } from './SignUpForm.tsx'
import { SignUpRow } from './SignUpRow.tsx'

export function StudentSignUpForm({
  sourceSystem,
  isFreeSite,
  hasStudentRegistration,
  onRegister,
  onBackDidClick,
}: SignUpViewProps) {
  const { title, titleFree } = lang.registration.StudentSignUpForm
  const send = async (values: SignUpValues) => {
    await RegistrationService.registerStudent({ ...values, sourceSystem })
    // Reached when the request has succeeded. A failure passes through to SignUpForm, which shows
    // it and keeps the inputs.
    onRegister()
  }
  return (
    <SignUpForm
      title={isFreeSite ? titleFree : title}
      isOffered={hasStudentRegistration}
      fields={FIELDS}
      send={send}
      onBackDidClick={onBackDidClick}
    >
      {(['CLASSCODE', 'FIRSTNAME', 'LASTNAME', 'USERNAME', 'EMAIL', 'PASSWORD', 'CONFIRMPASSWORD'] as const).map(
        (key) => (
          <SignUpRow key={key} field={FIELDS[key]} />
        ),
      )}
      <LegalConsentCheckbox {...FIELDS.LEGAL} />
    </SignUpForm>
  )
}
