/*
 * Answers the requests that create packs, courses and units and that put members into them, for
 * staff only. Packs and courses are created in a folder of the drive, while whatever joins a
 * container goes through the append step, which checks the right to edit, the container's type and
 * the member's type. Entries are turned into the page's format at the very end.
 */
import { z } from 'zod'
import { PACK_TYPES } from '#assignments/packs/memberTypes.ts'
import { id } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { Refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { requireFolder } from '../drive/core/destination.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { PROPERTY_FIELDS, readProperties } from '../drive/core/properties.ts'
import { toWire } from '../drive/core/toWire.ts'
import { withContents } from '../drive/driveItems.ts'
import { entryName, several } from '../drive/fields.ts'
import { type AttachRequest, append, attach, copyUnit } from './members.ts'

const NEW_CONTAINER = { ...PROPERTY_FIELDS, name: entryName, parentCategoryObjectId: id.optional() }
/**
 * Has no field for a position, since a new member goes to the end.
 */
const ATTACH = { sourceCategoryObjectId: id, destinationCategoryObjectId: id }

/** Content bundles, and courses with their units. The drive reads, changes, orders and removes their members. */
export const packs = resource({
  'POST /learningpack/create': {
    access: 'staff',
    body: NEW_CONTAINER,
    answer: (call) => createInFolder(call, 'LEARNING_PACK', call.body),
  },
  'POST /learningpack/attach/learningobject': {
    access: 'staff',
    body: ATTACH,
    answer: (call) => toWire(call, attach(call, call.body, PACK_TYPES)),
  },
  /** One that is refused doesn't keep out the others. */
  'POST /learningpack/attach/learningobjectlist': {
    access: 'staff',
    body: { items: several(z.object(ATTACH)) },
    // The refusals are caught for each request inside the joint change, so none of them reaches it
    // and ends it for the others.
    answer: (call) => call.db.together(() => call.body.items.map((request) => tryToAttach(call, request))),
  },
  'POST /course/create': {
    access: 'staff',
    body: NEW_CONTAINER,
    answer: (call) => createInFolder(call, 'COURSE', call.body),
  },
  'POST /unit/create': {
    access: 'staff',
    body: { ...NEW_CONTAINER, parentCategoryObjectId: id },
    // The parent is required here, unlike for a course: a unit exists only inside one.
    answer: (call) => {
      const { name, parentCategoryObjectId } = call.body
      const start = { objectType: 'UNIT', name, properties: readProperties(call.body) }
      // The container is checked before the unit is added, so a parent that is itself a unit is
      // refused with nothing created.
      const unit = append(call, parentCategoryObjectId, ['COURSE'], ({ id }) =>
        addEntry(call, { ...start, folderId: id }),
      )
      return toWire(call, unit)
    },
  },
  'POST /unit/attach/learningobject': {
    access: 'staff',
    body: ATTACH,
    answer: (call) => toWire(call, attach(call, call.body, ['UNIT'])),
  },
  'POST /course/shallow/copy/unit': {
    access: 'staff',
    body: ATTACH,
    // Answers with the unit's members too, since the copy brings them along.
    answer: (call) => withContents(call, copyUnit(call, call.body, true)),
  },
  'POST /course/deep/copy/unit': {
    access: 'staff',
    body: ATTACH,
    answer: (call) => withContents(call, copyUnit(call, call.body, false)),
  },
})

/**
 * The folder is settled first, also when no parent was sent, so that nothing is created where the
 * actor may not put it.
 */
function createInFolder(actor: Actor, objectType: string, sent: Read<typeof NEW_CONTAINER>) {
  const folderId = requireFolder(actor, sent.parentCategoryObjectId).id
  return toWire(actor, addEntry(actor, { objectType, name: sent.name, properties: readProperties(sent), folderId }))
}

function tryToAttach(actor: Actor, request: AttachRequest) {
  try {
    const member = toWire(actor, attach(actor, request, PACK_TYPES))
    // The member's fields are given twice, at the top and under their own key.
    return { ...member, driveEntrySlimDetailsDTO: member }
  } catch (error) {
    // Only a refusal becomes an answer for its item. Any other error goes on and fails the whole
    // list.
    if (error instanceof Refusal) return { errorDTO: { errorMsgKeys: error.keys } }
    throw error
  }
}
