import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { refusal } from '../../../http/refusal.ts'
import { grants } from '../grants.ts'
import { COMMUNITY_ID, type Entry, type Reader } from './Entry.ts'
import { findEntry, realEntry } from './findEntry.ts'
import { isMember } from './members.ts'
import { NO_RIGHTS, type Right, type Rights } from './Rights.ts'
import { withHolders } from './tree.ts'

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
  return holds(reader, entry) ? holderRights(reader, entry) : visitorRights(reader, entry, closed)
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

function holderRights({ db, user }: Reader, entry: Entry): Rights {
  const isAuthor = entry.authorId === user?.id
  const isTop = entry.id === entry.rootId
  const isDriveRoot = isTop && entry.place === 'user_drive'
  // Else no new colleague would get into the folder of one who has left the school.
  const isAbandoned = () =>
    isTop &&
    entry.place === 'shared_category' &&
    !!db.one('SELECT 1 FROM account WHERE id = ? AND NOT is_active', entry.authorId)
  const isKept = () =>
    entry.protected &&
    entry.place === 'shared_category' &&
    !!entry.authorId &&
    isMember(db, entry.rootId, entry.authorId)
  return {
    read: true,
    answers: true,
    edit: !entry.protected || isAuthor,
    copy: !isDriveRoot,
    share: user?.type === 'STAFF' && !isDriveRoot && (isAuthor || isAbandoned()),
    // A shared folder itself is its maker's to delete, and what a member has protected in it that member's.
    move: !isDriveRoot && (isAuthor || ((!isTop || entry.place === null) && !isKept())),
  }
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
  if (isStaff && entry.openCollaboration) add({ answers: true, edit: true })
  for (const holder of withHolders(reader.db, entry, closed)) {
    closed?.add(holder.id)
    if (holds(reader, holder) || (isStaff && holder.sharing === 'EVERYONE')) add({ copy: true, answers: isStaff })
    if (holder.linkTo) continue
    for (const grant of grants()) {
      const given = grant(reader, holder)
      if (given) add(given)
    }
  }
  return rights
}
