/*
 * Words a poll answer's failure for the learner: a lost session counts as a stopped poll, and
 * `explain` words the rest.
 */
import { lang } from '#foundation/locale/lang.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { isSessionGone } from '#presenter/session/sessionFailures.ts'

/** Why the school hasn't taken a poll's answer. */
export function describePollRefusal(reason: unknown): string {
  const { stopped, tooLong, invalid } = lang.learner.poll.refusals
  return isSessionGone(reason) ? stopped : explain(reason, invalid, { 'error.request.too.large': tooLong })
}
