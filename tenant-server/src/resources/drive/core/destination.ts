import { refusal } from '../../../http/refusal.ts'
import type { Store } from '../../../store/Store.ts'
import { type Actor, type Entry, isContainer, isFolder } from './Entry.ts'
import { realEntry } from './findEntry.ts'
import { isMember } from './members.ts'
import { isOpenToColleagues } from './readersOf.ts'
import { requireRight } from './rightsOf.ts'
import { rootOf } from './rootOf.ts'
import { inside, nextPosition, type Whereabouts } from './rows.ts'
import { ancestorsOf, holdsBought, isSharedWithSchool, protectedIn } from './tree.ts'

/** Where a new entry or a copy goes. With nothing said: into the top folder of the user's drive. */
export interface Destination {
  /** A folder, pack, unit or assignment that the user may edit: `driveDirectory` or `parentCategoryObjectId`. */
  folderId?: string | null
  /** Outside every tree, where no list shows it: the user's own, or nobody's, so that only grants open it. */
  outside?: 'own' | 'unowned'
  /** An entry that the server itself has chosen and checked, such as a response's folder. No right is asked. */
  trustedParent?: Entry
  /** What is imported or uploaded brings its name with it: where that is taken, it gets a number. */
  bringsName?: boolean
}

/** The entry that a destination names; none for one outside every tree. */
export function findParent(actor: Actor, { folderId, outside, trustedParent }: Destination): Entry | undefined {
  if (outside) return undefined
  if (trustedParent) return realEntry(actor.db, trustedParent)
  if (!folderId) return rootOf(actor)
  const parent = realEntry(actor.db, requireRight(actor, folderId, 'edit'))
  if (!isContainer(parent)) throw refusal(400, 'error.drive.folder.invalid')
  return parent
}

/** The plain folder that an upload or an import goes into; without an id, the top of the user's drive. */
export function requireFolder(actor: Actor, folderId?: string): Entry {
  const folder = findParent(actor, { folderId })
  if (!folder || !isFolder(folder)) throw refusal(400, 'error.drive.folder.invalid')
  checkFits(actor.db, folder)
  return folder
}

/** The fields by which the entry `id` lies at the end of `parent`, or at the top of a tree of its own. */
export function locate(actor: Actor, id: string, parent: Entry | undefined, outside?: Destination['outside']) {
  const where: Whereabouts = parent
    ? inside(parent)
    : { parentId: null, rootId: id, place: null, ownerId: outside === 'unowned' ? null : actor.user.id }
  return { ...where, sortSeq: parent && !isFolder(parent) ? nextPosition(actor.db, parent) : 0 }
}

/** Protected work comes only into shared folders of its author, unless the whole school has it anyway. */
export function checkProtected(db: Store, parent: Entry | undefined, entry: Entry): void {
  if (parent?.place !== 'shared_category' || parent.rootId === entry.rootId) return
  const isAmongMembers = ({ authorId }: Entry) => !authorId || isMember(db, parent.rootId, authorId)
  const isClosed = (one: Entry) => !isAmongMembers(one) && !isSharedWithSchool(one, ancestorsOf(db, one))
  if (protectedIn(db, entry).some(isClosed)) throw refusal(400, 'error.drive.item.protected.shared')
}

/** The community's folders only list what is shared, and what was bought is for its buyer alone. */
export function checkFits(db: Store, parent: Entry | undefined, entry?: Entry): void {
  if (parent?.place === 'user_community') throw refusal(400, 'error.drive.folder.invalid')
  if (parent && entry && holdsBought(db, entry) && isOpenToColleagues(db, parent)) {
    throw refusal(400, 'error.drive.item.bought.shared')
  }
}
