import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'
import { hasError } from '../utils/hasError.ts'

interface Lost<Renewed> {
  read: () => Promise<unknown>
  /** Nobody else can delete it for its author. What a colleague has deleted stays so. */
  isOwn?: boolean
  folderId?: string
  create: (folderId?: string) => Promise<Renewed>
}

/**
 * The school has refused a change of something that was open. It says the same of what is forbidden and what is gone:
 * gone is what can't even be read any more. If it was the user's own, another of her windows has deleted it, and what she
 * writes here brings it back. Otherwise this rejects with the reason.
 */
export async function renewDeleted<Renewed>(
  refusal: unknown,
  { read, isOwn, folderId, create }: Lost<Renewed>,
): Promise<Renewed> {
  if (!isDenied(refusal)) throw refusal
  const isThere = await read().then(
    () => true,
    (reason) => !isDenied(reason),
  )
  if (isThere) throw refusal
  if (!isOwn) throw { status: 403, responseJSON: { errorMsgKeys: [SETUP_REFUSALS.gone] } }
  return create(folderId).catch((reason) => {
    // Its folder may have gone with it.
    if (!folderId || !isDenied(reason)) throw reason
    return create()
  })
}

export const isGone = (reason: unknown): boolean => hasError(reason, SETUP_REFUSALS.gone)

const isDenied = (reason: unknown) => hasError(reason, MESSAGE_KEYS.accessDenied)
