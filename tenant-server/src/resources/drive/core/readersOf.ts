import { COLLEAGUES } from '../../../auth/namesakes.ts'
import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'
import { realEntry } from './findEntry.ts'
import { withHolders } from './tree.ts'

/** Who reads an entry beside the one who keeps it. Classes that were given it aren't listed. */
export interface Readers {
  /** By this entry all staff find it: by itself, a folder above it, or a course that it is part of. */
  school?: { id: string; name: string }
  /** All staff who have its address open and change it. */
  isOpenToEdit: boolean
  colleagues: Colleague[]
}

interface Colleague {
  userId: string
  name: string
  /** The entry that was mailed to them. */
  invitedTo: string | null
}

export function readersOf(db: Store, entry: Entry): Readers {
  const holders = withHolders(db, realEntry(db, entry)).flatMap(({ entry, isOpener }) => (isOpener ? entry : []))
  const school = holders.find(({ sharing }) => sharing === 'EVERYONE')
  const teams = holders.filter(({ place }) => place === 'shared_category').map(({ rootId }) => rootId)
  const colleagues = db.all<Colleague>(
    `WITH ${COLLEAGUES}, invited AS (SELECT entry_id, account_id FROM drive_invitation WHERE entry_id IN (SELECT value FROM json_each(?)))
     SELECT id AS userId, coalesce(name, first_name || ' ' || last_name) AS name,
       (SELECT entry_id FROM invited WHERE account_id = id LIMIT 1) AS invitedTo
     FROM account LEFT JOIN colleague USING (id) WHERE id IN (
       SELECT account_id FROM invited
       UNION SELECT account_id FROM drive_member WHERE entry_id IN (SELECT value FROM json_each(?))
       UNION SELECT value FROM json_each(?))
     ORDER BY name_key(last_name), name_key(first_name)`,
    // A mail opens what was sent, not what is linked in it by others.
    JSON.stringify(holders.filter(({ linkTo }) => !linkTo).map(({ id }) => id)),
    JSON.stringify(teams),
    // Whoever has linked it into a course of their own goes on reading it.
    JSON.stringify(holders.flatMap(({ place, ownerId }) => (place === 'user_drive' && ownerId ? ownerId : []))),
  )
  return {
    school: school && { id: school.id, name: school.name },
    isOpenToEdit: entry.openCollaboration,
    colleagues,
  }
}

/** Whether colleagues read all that comes into it, also later. */
export function isOpenToColleagues(db: Store, container: Entry): boolean {
  const isTeams = withHolders(db, container).some(({ entry }) => entry.place === 'shared_category')
  const { school, colleagues } = readersOf(db, container)
  return isTeams || !!school || colleagues.some(({ invitedTo }) => invitedTo)
}
