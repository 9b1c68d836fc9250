import type { Store } from '../../store/Store.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { withMembers } from '../drive/core/tree.ts'
import { listHeldActivities } from './heldActivities.ts'

/** What decides whether and how its author may publish an entry. */
export function describePublishing(db: Store, entry: Entry) {
  const all = withMembers(db, entry).flatMap((member) => [member, ...listHeldActivities(db, member)])
  return {
    hasNonPublishableContent: all.some(
      ({ fromProduct, authorId }) => fromProduct !== null || authorId !== entry.authorId,
    ),
    hasAuthenticatedContent: all.some(({ properties }) => properties.hasAuthenticatedContent),
  }
}
