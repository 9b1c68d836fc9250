import { z } from 'zod'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import security from '#strings/en-US/security.json' with { type: 'json' }
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { WEB_ROOT } from '../../../contract/paths.ts'
import { REGISTRATION_REFUSALS } from '../../../contract/registration.ts'
import { checkPassword, hashPassword } from '../../auth/passwords.ts'
import { hashSecret, newSecret } from '../../auth/secrets.ts'
import { addUser, findUserByLogin, setEmailOptIn } from '../../auth/users.ts'
import { line } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Mailer } from '../../mail/mailer.ts'
import { findSchool } from '../configuration/school.ts'
import { checkRecaptcha, solvesCaptcha, spendCaptcha } from './captchas.ts'
import { addSignUp, findSignUpByKey, findWaitingSignUp, isStaffAddress } from './records.ts'
import { checkNewcomer, NEWCOMER_FIELDS, optIns, wantsEmailTips } from './signUpFields.ts'

export const TEACHER_FIELDS = {
  ...NEWCOMER_FIELDS,
  optIns,
  captchaCode: line.default(''),
  recaptchaToken: z.string().max(10_000).default(''),
}

type TeacherRecord = Read<typeof TEACHER_FIELDS>

/** Within some minutes, with an address that waits for its mail: each is a guess at a password, or one more mail. */
const TRIES_AGAIN = 5

/** Keeps a teacher's sign-up, and mails the link that makes an account of it. */
export async function signUpTeacher(call: Call, mail: Mailer, sent: TeacherRecord): Promise<void> {
  const { db, settings, headers } = call
  const { username: login, firstName, lastName, email } = sent
  if (settings.recaptcha) await checkRecaptcha(settings.recaptcha, sent.recaptchaToken, call.address)
  judge(call, sent)
  const findEarlier = () => findWaitingSignUp(call, 'email', email)
  const earlier = findEarlier()
  const addressTaken = refusal(409, REGISTRATION_REFUSALS.emailTaken).at('email')
  // A mail may get lost. Whoever then signs up again is known by the password.
  if (earlier) {
    const again = `sign-up again with ${email.toLowerCase()} from ${call.address}`
    if (!call.tries.begin(again, TRIES_AGAIN, call.now)) throw refusal(403, 'error.too.many.tries')
    if (!(await checkPassword(sent.password, earlier.password, settings.passwordCost))) throw addressTaken
  }
  const language = languageOf(headers)
  const texts = await translateInto(language ?? 'en-US', security.activation.mail)
  const password = await hashPassword(sent.password, settings.passwordCost)
  // Again, so that many requests at once don't share one captcha or one name.
  judge(call, sent)
  if (findEarlier()?.id !== earlier?.id) throw addressTaken
  if (!mail.countAsked(email.toLowerCase(), call.now)) throw refusal(403, 'error.too.many.tries')
  spendCaptcha(call)

  const [id, key] = [call.newId(), newSecret()]
  const emailOptIn = Number(wantsEmailTips(sent.optIns))
  addSignUp(call, { id, login, email, firstName, lastName, password, emailOptIn }, hashSecret(key))
  const link = `${mail.home()}${WEB_ROOT}${language ? `?lang=${language}` : ''}#!/${ROUTES.ACTIVATE_ACCOUNT}/${id}/${key}`
  // It holds nothing that was typed: the address may be somebody else's.
  const text = `${stringFormat(texts.confirm, findSchool(db).name)}\n${link}\n\n${texts.ignore}`
  await mail.send({ to: email, subject: texts.subject, text }).catch((error: unknown) => {
    db.run('DELETE FROM sign_up WHERE id = ?', id)
    throw error
  })
}

function judge(call: Call, sent: TeacherRecord): void {
  if (!call.settings.recaptcha && !solvesCaptcha(call, sent.captchaCode))
    throw refusal(400, REGISTRATION_REFUSALS.captcha)
  checkNewcomer(call, sent, true)
  if (isStaffAddress(call, sent.email)) throw refusal(409, REGISTRATION_REFUSALS.emailTaken).at('email')
}

/** Makes the account of whoever has opened the link. It signs nobody in. */
export function activate(call: Call, id: string, key: string): void {
  const { db } = call
  const signUp = findSignUpByKey(call, id, hashSecret(key))
  if (!signUp) throw refusal(400, REGISTRATION_REFUSALS.badLink)
  const { login, email, firstName, lastName, password, emailOptIn, madeAt } = signUp
  if (password === null) throw refusal(409, REGISTRATION_REFUSALS.alreadyActive)
  // The school may have made such an account meanwhile.
  if (findUserByLogin(db, login)) throw refusal(409, REGISTRATION_REFUSALS.nameTaken)
  if (isStaffAddress(call, email)) throw refusal(409, REGISTRATION_REFUSALS.emailTaken)
  db.together(() => {
    addUser(db, { id, login, type: 'STAFF', firstName, lastName, email, password, termsAcceptedAt: madeAt })
    setEmailOptIn(db, id, emailOptIn === 1, madeAt)
    db.run('UPDATE sign_up SET password = NULL WHERE id = ?', id)
  })
}
