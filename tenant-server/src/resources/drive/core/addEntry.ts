import { refusal } from '../../../http/refusal.ts'
import { checkFits, type Destination, findParent, locate } from './destination.ts'
import type { Actor, Entry } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { freeName } from './freeName.ts'
import type { Properties } from './properties.ts'
import { insertEntry } from './rows.ts'
import { checkRoomForEntry } from './studentRoom.ts'
import { updateEntry } from './updateEntry.ts'

export interface NewEntry extends Destination {
  objectType: string
  /** What has no table of its own, such as a folder or a link, goes by its entry's id. */
  objectId?: string
  name: string
  properties?: Properties
  hasAssessment?: boolean
}

/** Gives a new object its place, with the user as its author. Call it in the transaction that stores the object. */
export function addEntry(actor: Actor, start: NewEntry): Entry {
  const { db, now, user } = actor
  const id = actor.newId()
  const { objectType, objectId = id, name, properties, hasAssessment, bringsName } = start
  return db.together(() => {
    // An id that a page has chosen must not take over somebody else's object.
    if (findEntry(db, objectId, { evenDeleted: true })) throw refusal(409, 'error.drive.item.exists')
    const parent = findParent(actor, start)
    if (parent && user.type === 'STUDENT') checkRoomForEntry(db, parent)
    const isShelf = parent?.place === 'user_community' && objectType === 'CATEGORY'
    if (!isShelf) checkFits(db, parent)
    const entry = insertEntry(db, {
      ...locate(actor, id, parent, start.outside),
      ...(isShelf && { sharing: 'EVERYONE', shelfId: parent.id }),
      id,
      objectType,
      objectId,
      name: bringsName && parent ? freeName(db, parent, name) : name,
      authorId: user.id,
      createdAt: now,
    })
    return updateEntry(actor, entry, { properties, hasAssessment })
  })
}
