/*
 * Issues picture captchas and checks what is typed, and can put a reCAPTCHA token to its service
 * instead. The browser holds a random token in a cookie; the captcha table holds that token's hash
 * with the answer and an end time. newCaptcha writes the row, solvesCaptcha reads it, and
 * spendCaptcha deletes it.
 */
import { randomInt } from 'node:crypto'
import { REGISTRATION_REFUSALS } from '../../../contract/registration.ts'
import { hashSecret, newSecret } from '../../auth/secrets.ts'
import { readCookies } from '../../http/cookies.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { RecaptchaSettings } from './RegistrationSettings.ts'

const COOKIE = 'orvanta-captcha'
const LASTS = 10 * 60_000
/** None looks like another, however it is tilted. */
const SIGNS = 'ACDEFHKMNPRTWXY34679'
const VERIFY_URL = 'https://www.google.com/recaptcha/api/siteverify'

/** Draws what this browser's next picture shows, in the place of its last. */
export function newCaptcha(call: Call): string {
  const { db, now, setCookie } = call
  const answer = Array.from({ length: 5 }, () => SIGNS[randomInt(SIGNS.length)]).join('')
  const token = newSecret()
  // The old row, and all that have run out, go together with the insert, so a browser's previous
  // picture stops counting as the new one starts.
  db.together(() => {
    db.run('DELETE FROM captcha WHERE token = ? OR ends_at <= ?', tokenOf(call), now)
    db.run('INSERT INTO captcha (token, answer, ends_at) VALUES (?, ?, ?)', hashSecret(token), answer, now + LASTS)
  })
  setCookie(COOKIE, token, { maxAge: LASTS / 1000 })
  return answer
}

/** A wrong try uses the picture up. */
export function solvesCaptcha(call: Call, typed: string): boolean {
  // A right answer leaves the row in place, so the same picture can be checked first and submitted
  // later. Whoever accepts it for good must call spendCaptcha.
  const sql = 'SELECT 1 FROM captcha WHERE token = ? AND answer = ? AND ends_at > ?'
  const isRight = Boolean(call.db.one(sql, tokenOf(call), typed.replace(/\s/g, '').toUpperCase(), call.now))
  if (!isRight) spendCaptcha(call)
  return isRight
}

export function spendCaptcha(call: Call): void {
  call.db.run('DELETE FROM captcha WHERE token = ?', tokenOf(call))
}

/** Asks the service whether it has given this token to somebody who solved its puzzle. */
export async function checkRecaptcha(settings: RecaptchaSettings, token: string, address: string): Promise<void> {
  const verdict = await fetch(settings.verifyUrl ?? VERIFY_URL, {
    method: 'POST',
    body: new URLSearchParams({ secret: settings.secretKey, response: token, remoteip: address }),
    signal: AbortSignal.timeout(10_000),
  })
    .then((answer) => answer.json() as Promise<{ success?: unknown } | null>)
    .catch(() => {
      // A network failure, a timeout and a body that is not JSON all end here.
      throw refusal(409, 'service.not.found')
    })
  if (verdict?.success !== true) throw refusal(400, REGISTRATION_REFUSALS.recaptcha)
}

const tokenOf = ({ headers }: Call) => hashSecret(readCookies(headers.cookie).get(COOKIE) ?? '')
