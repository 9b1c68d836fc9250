import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import security from '#strings/en-US/security.json' with { type: 'json' }
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { WEB_ROOT } from '../../../contract/paths.ts'
import { rememberBrowser } from '../../auth/browsers.ts'
import { hashSecret, newSecret } from '../../auth/secrets.ts'
import { setPassword } from '../../auth/setPassword.ts'
import { findUser } from '../../auth/users.ts'
import { line } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { asSchool } from '../../work/workingFor.ts'
import { isPasswordElsewhere } from '../authProviders/storedProviders.ts'
import { cutOff } from '../users/shutOut.ts'

const KEY_LASTS = 60 * 60_000
/** After the holidays a whole school asks, all from its one address. What each account gets has a limit of its own. */
const REQUESTS_PER_ADDRESS = 1500
/** That work, of one account. More mails would only fill its mailbox, and use up what the school may send. */
const MOST_LINKS = 3
/** Each keeps others waiting who set a password. */
const TRIES = 10

/** A way back in for whoever has forgotten the password: a mail with a link that works once and not for long. */
export const passwordReset = resource({
  'POST /password/reset/send': {
    access: 'public',
    body: { email: line },
    answer: async (call) => {
      const { db, now, address, tries, settings, body, headers } = call
      const { mail } = settings
      if (!mail) throw refusal(409, 'error.mail.not.available')
      // The answer doesn't tell which addresses have an account, unless a mail can't be sent.
      if (!tries.begin(`password mail from ${address}`, REQUESTS_PER_ADDRESS, now))
        throw refusal(403, 'error.too.many.tries')
      const language = languageOf(headers)
      const texts = await translateInto(language, security.resetPassword.mail)
      const accounts = db.all<{ id: string; login: string }>(
        'SELECT id, login FROM account WHERE email = ? AND is_active',
        body.email,
      )
      for (const { id, login } of accounts) {
        if (countLinks(db, id, now) >= MOST_LINKS || !mail.countAsked(id, now)) continue
        // A mail that leads to the school instead counts by it, too.
        const link = asSchool(() => newResetLink(db, id, now, mail.home(), language))
        const way = isPasswordElsewhere(db, findUser(db, id)!)
          ? stringFormat(texts.keptBySchool, login)
          : `${stringFormat(texts.choose, login)}\n${link}`
        const letter = { to: body.email, subject: texts.subject, text: `${way}\n\n${texts.ignore}` }
        await mail.send(letter).catch((error: unknown) => {
          // Beyond the limit a later try would get the answer of one that was sent.
          db.run('DELETE FROM password_reset WHERE key = ?', hashSecret(link.slice(link.lastIndexOf('/') + 1)))
          throw error
        })
      }
    },
  },
  'POST /password/reset/check': {
    access: 'public',
    body: { userId: line, resetKey: line },
    answer: (call) => {
      checkKey(call, call.body)
      return true
    },
  },
  'POST /password/reset': {
    access: 'public',
    body: { userId: line, resetKey: line, newPassword: line, repeatNewPassword: line },
    answer: async (call) => {
      const { db, body, now, tries } = call
      checkKey(call, body)
      if (!isGoodPassword(body.newPassword)) throw refusal(400, 'error.password.rules.not.met').at('newPassword')
      if (body.newPassword !== body.repeatNewPassword) {
        throw refusal(400, 'core.errors.fieldDoNotMatchError').at('repeatNewPassword')
      }
      if (!tries.begin(`password reset of ${body.userId}`, TRIES, now)) throw refusal(403, 'error.too.many.tries')
      // The new password ends the key, so that a second request with it comes too late.
      const checkStill = () => checkKey(call, body)
      await asSchool(() => setPassword(call, body.userId, body.newPassword, checkStill))
      cutOff(call, body.userId)
      // Else whoever crowds the sign-in with wrong passwords would keep them out with the new one, too.
      asSchool(() => rememberBrowser(call, body.userId))
      // Students sign in elsewhere than teachers.
      return { userType: findUser(db, body.userId)!.type }
    },
  },
})

/** The address of the page on which a user chooses a password. It works once, for an hour. */
export function newResetLink(db: Store, userId: string, now: number, home: string, language?: string): string {
  const key = newSecret()
  db.run(
    'INSERT INTO password_reset (key, account_id, ends_at) VALUES (?, ?, ?)',
    hashSecret(key),
    userId,
    now + KEY_LASTS,
  )
  return `${home}${WEB_ROOT}${language ? `?lang=${language}` : ''}#!/reset-password/${userId}/${key}`
}

function countLinks(db: Store, userId: string, now: number): number {
  const sql = 'SELECT count(*) FROM password_reset WHERE account_id = ? AND ends_at > ?'
  return db.value<number>(sql, userId, now)!
}

function checkKey({ db, now }: Call, { userId, resetKey }: { userId: string; resetKey: string }): void {
  db.run('DELETE FROM password_reset WHERE ends_at <= ?', now)
  const found = db.one('SELECT 1 FROM password_reset WHERE key = ? AND account_id = ?', hashSecret(resetKey), userId)
  if (!found) throw refusal(400, 'security.resetPassword.userInvalidResetParametersError')
}
