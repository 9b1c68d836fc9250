import { lang } from '#foundation/locale/lang.ts'
import { SIGNUP_FIELDS } from './SIGNUP_FIELDS.ts'

export interface SignUpError {
  message: string
  /** The field at fault; a message without one belongs to the whole form. */
  name?: string
}

const { CLASSCODE, EMAIL, USERNAME } = SIGNUP_FIELDS
const { errors } = lang.registration.SignUpInput
const { captchaError, recaptchaError } = lang.registration.TeacherSignUpForm
const unreachable = { message: errors.serviceunreachable }

/** What the back-end's keys mean in a sign-up form. Load this module only once the page has its texts. */
export const SIGNUP_ERRORS: Readonly<Record<string, SignUpError>> = {
  'user.username.already.taken': { message: errors.userName.exists, name: USERNAME },
  'student.register.email.already.used': { message: errors.email.exists, name: EMAIL },
  'error.email.duplicate': { message: errors.email.exists, name: EMAIL },
  'student.register.invalid.classcode': { message: errors.classCode.invalid, name: CLASSCODE },
  'student.register.not.configured': { message: errors.classCode.invalid, name: CLASSCODE },
  'security.login.userAlreadyActive': { message: errors.isAlreadyActive },
  'error.email.emailNotValid': { message: errors.email.invalid, name: EMAIL },
  'error.register.recaptcha': { message: recaptchaError },
  'error.register.captcha': { message: captchaError },
  'service.not.found': unreachable,
  'Internal Error': unreachable,
  'Internal Error ': unreachable,
  'Unable to determine Error from internal service.': unreachable,
}
