import type { User } from '../auth/users.ts'
import { fixedId } from '../resources/referenceData/fixedId.ts'

/**
 * The id of the record that a request makes. When its answer was lost it comes again with the same `draftId`, and so
 * finds the record by the same id. No `draftId` leads to what another user has made.
 */
export function recordIdFor(
  { user, newId }: { user: User; newId: () => string },
  draftId: string | undefined,
  ...place: string[]
): string {
  return draftId ? fixedId(user.id, draftId, ...place) : newId()
}
