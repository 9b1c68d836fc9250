import { decodeLang } from '#foundation/locale/decodeLang.ts'
import { lang } from '#foundation/locale/lang.ts'
import { isSessionGone } from '#presenter/session/sessionFailures.ts'

/** Why the school hasn't taken a poll's answer. */
export function describePollRefusal(reason: unknown): string {
  const { stopped, tooLong, invalid } = lang.learner.poll.refusals
  if (isSessionGone(reason)) return stopped
  if (reason === 'error.request.too.large') return tooLong
  return (typeof reason === 'string' && decodeLang(reason, lang)) || invalid
}
