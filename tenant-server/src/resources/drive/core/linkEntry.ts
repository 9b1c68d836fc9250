import { refusal } from '../../../http/refusal.ts'
import { checkFits, checkProtected, findParent, locate } from './destination.ts'
import { type Actor, type Entry, isFolder } from './Entry.ts'
import { findEntry, realEntry } from './findEntry.ts'
import { listChildren } from './listChildren.ts'
import { requireRight } from './rightsOf.ts'
import { insertEntry } from './rows.ts'
import { checkOutside } from './tree.ts'

/** Appends an item to a pack, unit or assignment, where it stays the same item. It needs the right to copy it. */
export function linkEntry(actor: Actor, source: string | Entry, containerId: string): Entry {
  const { db } = actor
  const target = realEntry(db, requireRight(actor, source, 'copy'))
  const container = findParent(actor, { folderId: containerId })
  if (!container || isFolder(container)) throw refusal(400, 'error.drive.folder.invalid')
  if (listChildren(db, container).some(({ id, linkTo }) => (linkTo ?? id) === target.id)) {
    throw refusal(400, 'error.drive.item.attach.item.exist')
  }
  checkOutside(db, container, target)
  checkFits(db, container, target)
  checkProtected(db, container, target)
  return insertLink(actor, target, container)
}

/** The link alone, for callers that have checked it. */
export function insertLink(actor: Actor, target: Entry, container: Entry, id = actor.newId()): Entry {
  const { objectType, objectId } = target
  insertEntry(actor.db, {
    ...locate(actor, id, container),
    id,
    objectType,
    objectId,
    name: '',
    authorId: actor.user.id,
    createdAt: actor.now,
    linkTo: target.id,
  })
  return findEntry(actor.db, id)!
}
