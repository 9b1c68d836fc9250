import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'
import { hasError } from '../utils/hasError.ts'

/** The reason that its user is told where something was deleted for good. */
export const GONE = { status: 403, responseJSON: { errorMsgKeys: [SETUP_REFUSALS.gone] } }

interface Lost<Renewed> {
  read: () => Promise<unknown>
  /** Nobody else can delete it for its author. What a colleague has deleted stays so. */
  isOwn?: boolean
  /** The folder or class in which it lay. That may have gone with it. */
  placeId?: string
  create: (placeId?: string) => Promise<Renewed>
}

/**
 * The school has refused a change of something that was open. It says the same of what is forbidden and what is gone:
 * gone is what can't even be read any more. If it was the user's own, another of her windows has deleted it, and what she
 * writes here brings it back. Otherwise this rejects with the reason.
 */
export async function renewDeleted<Renewed>(
  refusal: unknown,
  { read, isOwn, placeId, create }: Lost<Renewed>,
): Promise<Renewed> {
  if (!isDenied(refusal)) throw refusal
  const isThere = await read().then(
    () => true,
    (reason) => !isDenied(reason),
  )
  if (isThere) throw refusal
  if (!isOwn) throw GONE
  return create(placeId).catch((reason) => {
    if (!placeId || !isDenied(reason)) throw reason
    return create()
  })
}

export const isGone = (reason: unknown): boolean => hasError(reason, SETUP_REFUSALS.gone)

const isDenied = (reason: unknown) => hasError(reason, MESSAGE_KEYS.accessDenied)
