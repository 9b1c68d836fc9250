import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { checkPassword } from '../../auth/passwords.ts'
import { openSession, SESSION_COOKIE } from '../../auth/sessions.ts'
import { setPassword, storedPassword, wasUsedBefore } from '../../auth/setPassword.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { cutOff } from '../users/shutOut.ts'

const TRIES = 10

export const passwordChange = resource({
  /** Signs the user out everywhere but here. */
  'POST /changeprofile/password': {
    access: 'signed-in',
    body: { currentPassword: line, newPassword: line, repeatNewPassword: line },
    answer: async (call) => {
      const { db, bus, user, session, body, now, tries, settings, setCookie } = call
      const { currentPassword, newPassword, repeatNewPassword } = body
      const { passwordCost } = settings
      // Whoever finds an open session must not be able to guess the password with it.
      const guesses = `password change of ${user.id}`
      if (!tries.begin(guesses, TRIES, now)) throw refusal(403, 'error.too.many.tries')
      const stored = storedPassword(db, user.id)
      const wrongPassword = refusal(400, 'error.wrong.password').at('currentPassword')
      if (!(await checkPassword(currentPassword, stored, passwordCost))) throw wrongPassword
      tries.forget(guesses)

      if (!isGoodPassword(newPassword)) throw refusal(400, 'error.password.rules.not.met').at('newPassword')
      if (newPassword !== repeatNewPassword) {
        throw refusal(400, 'core.errors.fieldDoNotMatchError').at('repeatNewPassword')
      }
      if (await wasUsedBefore(db, user.id, newPassword, passwordCost))
        throw refusal(400, 'error.change.password.password.reused').at('newPassword')
      await setPassword(call, user.id, newPassword, () => {
        if (storedPassword(db, user.id) !== stored) throw wrongPassword
      })
      setCookie(SESSION_COOKIE, openSession(db, session, now))
      // Somebody else may be in a student's place in a lesson. The student's own page comes back by itself, to a new one.
      if (user.type === 'STUDENT') cutOff(call, user.id)
      else bus.cut((who) => who.user?.id === user.id && who.sessionId !== session.id)
    },
  },
})
