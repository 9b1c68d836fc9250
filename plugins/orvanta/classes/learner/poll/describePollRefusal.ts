import { decodeLang } from '#foundation/locale/decodeLang.ts'
import { lang } from '#foundation/locale/lang.ts'
import { isSessionGone } from '#presenter/session/sessionFailures.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'

/** Why the school hasn't taken a poll's answer. */
export function describePollRefusal(reason: unknown): string {
  const { stopped, tooLong, invalid } = lang.learner.poll.refusals
  if (isSessionGone(reason)) return stopped
  if (reason === 'error.request.too.large') return tooLong
  if (reason === MESSAGE_KEYS.noRoom) return lang.security.errorCodes[MESSAGE_KEYS.noRoom]
  return (typeof reason === 'string' && decodeLang(reason, lang)) || invalid
}
