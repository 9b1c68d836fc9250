import { refusal } from '../../../http/refusal.ts'
import type { Store } from '../../../store/Store.ts'
import { type Actor, type Entry, isContainer, isFolder, liesNowhere } from './Entry.ts'
import { realEntry } from './findEntry.ts'
import { isMember } from './members.ts'
import { isOpenToColleagues } from './readersOf.ts'
import { requireRight } from './rightsOf.ts'
import { rootOf } from './rootOf.ts'
import { inside, nextPosition, type Whereabouts } from './rows.ts'
import { ancestorsOf, isSharedWithSchool, protectedIn } from './tree.ts'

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
  checkFits(actor.db, folder, [])
  return folder
}

/** In a response, which its teacher's page shows whole. */
const MOST_OF_STUDENT = 200

/** Of what lies in each other in a student's drive. A list tells the whole way to each of its rows. */
const MOST_LEVELS_OF_STUDENT = 30

/** The fields by which the entry `id` lies at the end of `parent`, or at the top of a tree of its own. */
export function locate(actor: Actor, id: string, parent: Entry | undefined, outside?: Destination['outside']) {
  if (parent && liesNowhere(parent) && actor.user.type === 'STUDENT') {
    const sql = 'SELECT count(*) AS count FROM drive_entry WHERE parent_id = ? AND deleted = 0'
    const { count } = actor.db.one<{ count: number }>(sql, parent.id)!
    if (count >= MOST_OF_STUDENT) throw refusal(409, 'error.drive.full')
  }
  if (parent && actor.user.type === 'STUDENT' && countLevels(actor.db, parent.id, id) > MOST_LEVELS_OF_STUDENT)
    throw refusal(400, 'error.drive.folder.invalid')
  const where: Whereabouts = parent
    ? inside(parent)
    : { parentId: null, rootId: id, place: null, ownerId: outside === 'unowned' ? null : actor.user.id }
  return { ...where, sortSeq: parent && !isFolder(parent) ? nextPosition(actor.db, parent) : 0 }
}

/** From the top of a tree down to the lowest of what `id` would bring into `parentId`. */
function countLevels(db: Store, parentId: string, id: string): number {
  const sql = `WITH RECURSIVE above (id, level) AS (
      SELECT ?, 1 UNION ALL SELECT parent_id, level + 1 FROM above JOIN drive_entry USING (id) WHERE parent_id IS NOT NULL
    ), below (id, level) AS (
      SELECT ?, 1 UNION ALL
      SELECT child.id, level + 1 FROM below JOIN drive_entry child ON child.parent_id = below.id AND child.deleted = 0
    ) SELECT (SELECT max(level) FROM above) + (SELECT max(level) FROM below) AS levels`
  return db.one<{ levels: number }>(sql, parentId, id)!.levels
}

/** Protected work comes only into shared folders of its author, unless the whole school has it anyway. */
export function checkProtected(db: Store, parent: Entry | undefined, entry: Entry): void {
  if (parent?.place !== 'shared_category' || parent.rootId === entry.rootId) return
  const isAmongMembers = ({ authorId }: Entry) => !authorId || isMember(db, parent.rootId, authorId)
  const isClosed = (one: Entry) => !isAmongMembers(one) && !isSharedWithSchool(one, ancestorsOf(db, one))
  if (protectedIn(db, entry).some(isClosed)) throw refusal(400, 'error.drive.item.protected.shared')
}

/** The community's folders only list what is shared, and what was bought is for its buyer alone. */
export function checkFits(db: Store, parent: Entry | undefined, entries: readonly Pick<Entry, 'fromProduct'>[]): void {
  if (parent?.place === 'user_community') throw refusal(400, 'error.drive.folder.invalid')
  if (parent && entries.some(({ fromProduct }) => fromProduct !== null) && isOpenToColleagues(db, parent)) {
    throw refusal(400, 'error.drive.item.bought.shared')
  }
}
