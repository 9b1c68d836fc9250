/*
 * Puts the reason of a failed engine request into words, and names the refusals that callers
 * compare with.
 */
import { lang } from '#foundation/locale/lang.ts'
import { describeSessionFailure } from '#presenter/session/sessionFailures.ts'
import { ENGINE_REFUSALS } from '#tenant-server/contract/assessmentEngine.ts'

export const ERRORS = {
  LOGIN: { NO_NAME_OR_CODE: 1 },
  LEARNER: { TRACKER: { NOT_FOUND: ENGINE_REFUSALS.notFound, PAUSED: ENGINE_REFUSALS.paused } },
} as const

/** Why a request about a delivered assessment has failed, in words. */
export function describeEngineFailure(reason: unknown): string {
  const names = Object.keys(ENGINE_REFUSALS) as (keyof typeof ENGINE_REFUSALS)[]
  // Matched by strict equality; a reason that is none of the refusals gets the session wording.
  const name = names.find((one) => ENGINE_REFUSALS[one] === reason)
  return name ? lang.assessmentPlayer.errors[name] : describeSessionFailure(reason)
}
