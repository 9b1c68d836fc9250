import type { Actor, Entry } from './Entry.ts'
import { isMember } from './members.ts'
import { subtreeOf } from './tree.ts'

/** What other members of its shared folder have made of an entry and all below it. */
export function workOfColleagues({ db, user }: Pick<Actor, 'db' | 'user'>, entry: Entry): Entry[] {
  // A copy that is still growing lies in no folder, and is nobody's work yet.
  const isGrowing = !entry.parentId && entry.id !== entry.rootId
  if (entry.place !== 'shared_category' || isGrowing) return []
  const authors = new Map<string, boolean>([[user.id, false]])
  return subtreeOf(db, entry).filter(({ id, rootId, authorId, linkTo, fromProduct }) => {
    // The author of a product has the original.
    if (!authorId || linkTo || id === rootId || fromProduct !== null) return false
    if (!authors.has(authorId)) authors.set(authorId, isMember(db, rootId, authorId))
    return authors.get(authorId)
  })
}
