/*
 * Lists the school's own places for the trees: everyone gets the root of her own drive, and staff
 * also get the community and the root of what is shared.
 */
import { SHARED_ROOT_ID, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { type Actor, COMMUNITY_ID, type Entry } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { rightsOf } from './core/rightsOf.ts'
import { rootOf } from './core/rootOf.ts'

/** The places of this school that a user's resources come from. The own drive is the first. */
export function schoolProviders(actor: Actor) {
  const top = (entry: Entry) => {
    const { id, name, place } = entry
    return { id, name, sourceType: place, hasChildren: true, rights: rightsOf(actor, entry) }
  }
  const isStaff = actor.user.type === 'STAFF'
  // Has no rights of its own, since it isn't read from an entry as the other places are.
  const sharedRoot = {
    id: SHARED_ROOT_ID,
    name: 'drive.search.microCommunityLbl',
    sourceType: SOURCE_TYPES.MICRO_COMMUNITY,
    hasChildren: true,
  }
  return {
    orvantaDrives: [top(rootOf(actor)), ...(isStaff ? [top(findEntry(actor.db, COMMUNITY_ID)!)] : [])],
    teacherSpaces: isStaff ? [sharedRoot] : undefined,
  }
}
