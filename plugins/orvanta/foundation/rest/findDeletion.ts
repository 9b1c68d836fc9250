import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'
import { hasError } from '../utils/hasError.ts'

/**
 * The school refuses what is forbidden and what is gone in the same words. Gone is what could be opened and can't even be
 * read any more. Gives the reason why a change was refused, which `isGone` then knows.
 */
export async function findDeletion(refusal: unknown, read: () => Promise<unknown>): Promise<unknown> {
  if (!hasError(refusal, MESSAGE_KEYS.accessDenied)) return refusal
  const isThere = await read().then(
    () => true,
    (reason) => !hasError(reason, MESSAGE_KEYS.accessDenied),
  )
  return isThere ? refusal : { status: 403, responseJSON: { errorMsgKeys: [SETUP_REFUSALS.gone] } }
}

export const isGone = (reason: unknown): boolean => hasError(reason, SETUP_REFUSALS.gone)
