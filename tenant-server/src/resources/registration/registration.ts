import { REGISTRATION_REFUSALS } from '../../../contract/registration.ts'
import { enter } from '../../auth/enter.ts'
import { findUserByLogin } from '../../auth/users.ts'
import { FileAnswer } from '../../http/FileAnswer.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { newCaptcha, solvesCaptcha } from './captchas.ts'
import { isSignUpOn, type SignUpKind } from './RegistrationSettings.ts'
import { STUDENT_FIELDS, signUpStudent } from './signUpStudent.ts'
import { activate, signUpTeacher, TEACHER_FIELDS } from './signUpTeacher.ts'

/**
 * From one address within some minutes. A whole class or a school's staff shares one, and each of them may slip a few times.
 */
const TRIES = { 'sign-up': 200, activation: 1000, captcha: 1000, 'user name': 1000 }

/** Accounts that people make themselves, where the operator allows it. */
export const registration = resource({
  'POST /student/register': {
    access: 'public',
    body: STUDENT_FIELDS,
    answer: async (call) => {
      // On a school's first morning all its classes sign up at once, from one address.
      admit({ ...call, address: `${call.address} for ${call.body.classCode}` }, 'sign-up', 'student')
      return enter(call, await signUpStudent(call, call.body), {})
    },
  },
  'POST /register/submit': {
    access: 'public',
    body: TEACHER_FIELDS,
    answer: (call) => {
      admit(call, 'sign-up', 'teacher')
      return signUpTeacher(call, call.settings.mail!, call.body)
    },
  },
  'POST /register/activate': {
    access: 'public',
    body: { userId: line, activationkey: line },
    answer: (call) => {
      admit(call, 'activation', 'teacher')
      activate(call, call.body.userId, call.body.activationkey)
      return true
    },
  },
  'POST /user/username/exist': {
    access: 'public',
    body: { userName: line },
    answer: (call) => {
      admit(call, 'user name', 'teacher', 'student')
      // Whether a waiting sign-up is the asker's own shows only with the whole form.
      return findUserByLogin(call.db, call.body.userName.trim()) !== undefined
    },
  },
  'GET /captcha': {
    access: 'public',
    answer: async (call) => {
      admit(call, 'captcha', 'teacher')
      const signs = newCaptcha(call)
      // Most schools never need the drawing library in this process.
      const { drawCaptcha } = await import('./drawCaptcha.ts')
      return new FileAnswer('image/png', await drawCaptcha(signs))
    },
  },
  'POST /captcha': {
    access: 'public',
    body: { userInput: line },
    answer: (call) => {
      admit(call, 'captcha', 'teacher')
      return solvesCaptcha(call, call.body.userInput)
    },
  },
})

function admit({ settings, tries, address, now }: Call, what: keyof typeof TRIES, ...kinds: SignUpKind[]): void {
  if (!kinds.some((kind) => isSignUpOn(settings, kind))) throw refusal(403, REGISTRATION_REFUSALS.off)
  if (!tries.begin(`${what} from ${address}`, TRIES[what], now)) throw refusal(403, 'error.too.many.tries')
}
