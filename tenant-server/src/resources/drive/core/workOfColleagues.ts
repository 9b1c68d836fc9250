import type { Store } from '../../../store/Store.ts'
import { type Actor, type Entry, isContainer, isFolder } from './Entry.ts'
import { listChildren } from './listChildren.ts'

/** What other members of its shared folder have made of an entry and all below it. */
export function workOfColleagues({ db, user }: Pick<Actor, 'db' | 'user'>, entry: Entry): Entry[] {
  // A copy that is still growing lies in no folder, and is nobody's work yet.
  const isGrowing = !entry.parentId && entry.id !== entry.rootId
  if (entry.place !== 'shared_category' || isGrowing) return []
  const sql = 'SELECT account_id FROM drive_member WHERE entry_id = ? AND account_id <> ?'
  return worksOf(db, entry, new Set(db.values<string>(sql, entry.rootId, user.id)))
}

/** What these have made, the folders around it aside. What was made in somebody else's pack stands before the pack. */
export function worksOf(db: Store, top: Entry, authorIds: ReadonlySet<string>): Entry[] {
  const visit = (one: Entry, packer?: string | null): Entry[] => {
    if (one.linkTo) return []
    // A unit is a part of its course, whoever has added it.
    const isPart = isFolder(one) || one.objectType === 'UNIT'
    const members = isContainer(one) ? listChildren(db, one) : []
    const inner = members.flatMap((member) => visit(member, isPart ? packer : one.authorId))
    const isTheirs = !isPart && one.authorId !== packer && !!one.authorId && authorIds.has(one.authorId)
    return isTheirs ? [...inner, one] : inner
  }
  return visit(top)
}
