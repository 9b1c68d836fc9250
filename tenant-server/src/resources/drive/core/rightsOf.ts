import { BUILDER_PERMISSIONS } from '#drive/services/builderPermissions.ts'
import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { refusal } from '../../../http/refusal.ts'
import { grants } from '../grants.ts'
import { isInvited } from '../invitations.ts'
import { COMMUNITY_ID, type Entry, type Reader } from './Entry.ts'
import { findEntry, realEntry } from './findEntry.ts'
import { isMember } from './members.ts'
import { NO_RIGHTS, type Right, type Rights } from './Rights.ts'
import { selectEntries } from './rows.ts'
import { idsBelow, withHolders } from './tree.ts'

/**
 * The one rule of who may do what with an entry. Whoever asks about many until one may be read hands over the same `closed`: what
 * holds several of them is then asked about once.
 */
export function rightsOf(reader: Reader, entry: Entry, closed?: Set<string>): Rights {
  if (entry.deleted) return { ...NO_RIGHTS }
  if (entry.linkTo) {
    // Who holds a link may take it out; what it points at is edited by its own rights.
    return { ...rightsOf(reader, realEntry(reader.db, entry)), share: false, move: holds(reader, entry) }
  }
  if (entry.place === 'user_community') return communityFolderRights(reader, entry)
  if (!holds(reader, entry)) return visitorRights(reader, entry, closed)
  return entry.place === 'shared_category' ? memberRights(reader, entry) : ownerRights(reader, entry)
}

/** The entry, named by either id, if the caller has the right. What doesn't exist is refused in the same words. */
export function requireRight(reader: Reader, target: string | Entry, right: Right): Entry {
  const entry = typeof target === 'string' ? findEntry(reader.db, target) : target
  if (!entry || !rightsOf(reader, entry)[right]) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return entry
}

/** Whether it lies in the user's own drive, or in a shared folder that the user is a member of. */
export function holds({ db, user }: Reader, entry: Entry): boolean {
  if (!user) return false
  if (entry.place !== 'shared_category') return entry.ownerId === user.id
  return isMember(db, entry.rootId, user.id)
}

function ownerRights({ user }: Reader, entry: Entry): Rights {
  const isAuthor = entry.authorId === user?.id
  const isWhole = entry.id !== entry.rootId || entry.place === null
  return {
    read: true,
    answers: true,
    edit: !entry.protected || isAuthor,
    copy: isWhole,
    share: user?.type === 'STAFF' && isWhole && isAuthor,
    move: isWhole,
  }
}

/**
 * In a shared folder authors do with their work what they like. The other members change, move and delete it unless it is
 * protected, or of a kind that they don't make themselves. The folder itself is its author's.
 */
function memberRights(reader: Reader, entry: Entry): Rights {
  const { db, user } = reader
  const isAuthor = entry.authorId === user?.id
  const isTop = entry.id === entry.rootId
  // The folder's copy for those whom a colleague has left.
  const isLeft = () => !entry.authorId || !isMember(db, entry.rootId, entry.authorId)
  return {
    read: true,
    answers: true,
    edit: isAuthor || (!entry.protected && makes(user, entry.objectType)),
    copy: true,
    share: isAuthor,
    move: (isAuthor || (!isTop && (!entry.protected || isLeft()))) && !holdsWorkBeyond(reader, entry),
  }
}

/** Whether the user makes and changes things of that kind at all. */
function makes(user: Reader['user'], objectType: string): boolean {
  const permission = BUILDER_PERMISSIONS[objectType]
  return !permission || !!user?.permissions.includes(permission)
}

/** Whether it is or holds colleagues' work of a kind that the user doesn't make. */
function holdsWorkBeyond({ db, user }: Reader, entry: Entry): boolean {
  const kinds = Object.keys(BUILDER_PERMISSIONS).filter((kind) => !makes(user, kind))
  if (kinds.length === 0) return false
  const sql = `SELECT 1 FROM drive_entry WHERE id IN (SELECT value FROM json_each(?)) AND link_to IS NULL
    AND author_id IS NOT ? AND object_type IN (SELECT value FROM json_each(?))`
  return !!db.one(sql, JSON.stringify(idsBelow(db, entry)), user?.id ?? null, JSON.stringify(kinds))
}

function communityFolderRights({ user }: Reader, entry: Entry): Rights {
  if (user?.type !== 'STAFF') return { ...NO_RIGHTS }
  const keeps = user.permissions.includes('COMMUNITY_ADMIN')
  return { ...NO_RIGHTS, read: true, answers: true, edit: keeps, move: keeps && entry.id !== COMMUNITY_ID }
}

function visitorRights(reader: Reader, entry: Entry, closed?: Set<string>): Rights {
  const isStaff = reader.user?.type === 'STAFF'
  const rights = { ...NO_RIGHTS }
  const add = ({ copy = false, answers = false, edit = false }) => {
    rights.read = true
    rights.copy ||= copy
    rights.answers ||= answers
    rights.edit ||= edit && !entry.protected
  }
  if (isStaff && entry.openCollaboration)
    add({ answers: true, copy: !entry.protected, edit: makes(reader.user, entry.objectType) })
  const holders = withHolders(reader.db, entry, closed)
  let mayOpenOthers = false
  for (const { entry: holder, isOpener } of holders) {
    const isTaken = holds(reader, holder) || (isStaff && holder.sharing === 'EVERYONE')
    const isMailed = !holder.linkTo && isInvited(reader, holder)
    mayOpenOthers ||= !isOpener && (isTaken || isMailed)
    if (isOpener && isTaken) add({ copy: true, answers: isStaff })
    if (isOpener && isMailed) add({})
    if (holder.linkTo) continue
    for (const grant of grants()) {
      const given = grant(reader, holder)
      if (given) add(given)
    }
  }
  // What is protected in an open folder is closed, and others on the same way aren't.
  if (!mayOpenOthers) for (const { entry: holder } of holders) closed?.add(holder.id)
  return rights
}

/** The ids of what lies in a container that the reader opens and is closed to them, as a colleague has protected it there. */
export function listClosed(reader: Reader, container: Entry): string[] {
  const real = realEntry(reader.db, container)
  if (holds(reader, real)) return []
  const locked = selectEntries(reader.db, 'entry.parent_id = ? AND entry.deleted = 0 AND real.protected', real.id)
  return locked.filter((member) => !rightsOf(reader, member).read).map(({ id }) => id)
}
