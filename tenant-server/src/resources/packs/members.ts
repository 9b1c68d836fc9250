import { memberTypesOf } from '#assignments/packs/memberTypes.ts'
import { refusal } from '../../http/refusal.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { findEntry, realEntry } from '../drive/core/findEntry.ts'
import type { Kind } from '../drive/core/Kind.ts'
import { linkEntry } from '../drive/core/linkEntry.ts'
import { listChildren } from '../drive/core/listChildren.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { orderEntries } from '../drive/core/updateEntry.ts'

export interface AttachRequest {
  sourceCategoryObjectId: string
  destinationCategoryObjectId: string
}

/** A pack is nothing but its entry and its members, which the drive keeps by itself. So are courses and units. */
export const packKind: Kind = { describe: () => ({}), copy() {}, remove() {}, createEmpty() {} }

/** A pack, unit or course takes only what its builder offers. */
export function checkMemberType(container: Entry, objectType: string): void {
  if (memberTypesOf(container.objectType)?.includes(objectType) === false) {
    throw refusal(400, 'error.drive.item.attach.type')
  }
}

/** Puts a new member at the end of a container of one of the types, whatever position the page has in mind. */
export function append(actor: Actor, containerId: string, types: readonly string[], add: (container: Entry) => Entry) {
  const { db } = actor
  return db.together(() => {
    const container = realEntry(db, requireRight(actor, containerId, 'edit'))
    if (!types.includes(container.objectType)) throw refusal(400, 'error.drive.folder.invalid')
    const member = add(container)
    checkMemberType(container, member.objectType)
    orderEntries(actor, listChildren(db, container))
    return findEntry(db, member.id)!
  })
}

export function attach(actor: Actor, request: AttachRequest, types: readonly string[]): Entry {
  const link = ({ id }: Entry) => linkEntry(actor, request.sourceCategoryObjectId, id)
  return append(actor, request.destinationCategoryObjectId, types, link)
}

/** A shallow copy links the same originals; a deep one has its own. */
export function copyUnit(actor: Actor, request: AttachRequest, shallow: boolean): Entry {
  return append(actor, request.destinationCategoryObjectId, ['COURSE'], (course) => {
    const unit = requireRight(actor, request.sourceCategoryObjectId, 'copy')
    checkMemberType(course, unit.objectType)
    return copyEntry(actor, unit, { folderId: course.id, shallow })
  })
}
