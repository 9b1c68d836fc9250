/*
 * Signs up a student by class code, without a mail to confirm. The request waits its turn, is
 * judged, has its password hashed and is judged again; only then are the account and the enrolment
 * written together. `judge` looks at the class code first, then at the shared fields, then at the
 * email.
 */
import { CLASS_REFUSALS } from '../../../contract/classes.ts'
import { REGISTRATION_REFUSALS } from '../../../contract/registration.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { hashPassword } from '../../auth/passwords.ts'
import { addUser, findUser, type User } from '../../auth/users.ts'
import { typedCode } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { CLASS_CODE, enrolByCode, requireOpenClass } from '../classes/enrolByCode.ts'
import { checkNewcomer, NEWCOMER_FIELDS } from './signUpFields.ts'

export const STUDENT_FIELDS = { ...NEWCOMER_FIELDS, classCode: typedCode }

/** How the sign-up form calls what is wrong with a class code. */
const CODE_REFUSALS: Record<string, string> = {
  [CLASS_REFUSALS.unknownCode]: REGISTRATION_REFUSALS.unknownCode,
  [CLASS_REFUSALS.noEnrolment]: REGISTRATION_REFUSALS.closedClass,
  [CLASS_REFUSALS.googleEnrolment]: REGISTRATION_REFUSALS.closedClass,
}

/** Makes a student's account and puts it into the class of the code: both, or neither. */
export async function signUpStudent(call: Call, sent: Read<typeof STUDENT_FIELDS>): Promise<User> {
  const { db, now, settings } = call
  const { username: login, firstName, lastName, email, classCode } = sent
  await Guesses.at(call, CLASS_CODE).waitForTurn()
  judge(call, sent)
  const password = await hashPassword(sent.password, settings.passwordCost)
  // Hashing is awaited, so another request may have taken the name or the address meanwhile, or
  // the class may have closed. Nothing from here to the writing awaits, so the second verdict
  // still holds when the account is added.
  judge(call, sent)
  const id = call.newId()
  return db.together(() => {
    addUser(db, {
      id,
      login,
      type: 'STUDENT',
      firstName,
      lastName,
      email: email || undefined,
      password,
      termsAcceptedAt: now,
    })
    enrolByCode(call, id, classCode)
    return findUser(db, id)!
  })
}

/** The code comes first: without one nobody learns which addresses have an account. */
function judge(call: Call, sent: Read<typeof STUDENT_FIELDS>): void {
  try {
    requireOpenClass(call, sent.classCode)
  } catch (error) {
    // An unknown class code becomes the form's own `unknownCode`, shown at the `classCode` field.
    // Errors outside the table, such as a failing database, are thrown on unchanged.
    const key = error instanceof Refusal && CODE_REFUSALS[error.keys[0] ?? '']
    throw key ? refusal(400, key).at('classCode') : error
  }
  checkNewcomer(call, sent, false)
  // A blank address is not looked up, so students without one don't get in each other's way.
  if (sent.email && call.db.one('SELECT 1 FROM account WHERE email = ?', sent.email))
    throw refusal(409, REGISTRATION_REFUSALS.studentEmailTaken).at('email')
}
