/*
 * Checks and saves what a client sends for a bank. One function both changes and creates: an id,
 * or a draft that was saved before, leads to an update, and otherwise a new bank and its entry are
 * made.
 */
import { z } from 'zod'
import { BANK_LIMITS } from '../../../contract/itemBanks.ts'
import { name } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { requireBank } from '../assessments/rights.ts'
import { optionalId } from '../assessments/shapes.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { PROPERTY_FIELDS, readProperties } from '../drive/core/properties.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { findDraftBank, insertBank } from './records.ts'

export const SAVED_BANK = {
  ...PROPERTY_FIELDS,
  id: optionalId,
  objectId: optionalId,
  draftId: optionalId,
  parentCategoryObjectId: optionalId,
  name: name(BANK_LIMITS.name).optional(),
  description: z.string().max(BANK_LIMITS.description).optional(),
}

/** Changes the fields that were sent. Without an id it makes the bank, and its entry in the drive. */
export function saveBank(actor: Actor, sent: Read<typeof SAVED_BANK>): Entry {
  const { db, user } = actor
  const described = { name: sent.name, properties: readProperties(sent) }
  // The user's id goes in front, so that the same draft id from two users means two banks.
  const draftId = sent.draftId ? `${user.id} ${sent.draftId}` : undefined
  return db.together(() => {
    // An id that was sent goes before the draft. Looking up and inserting happen inside one
    // `together`, as the draft decides between them.
    const id = sent.id || sent.objectId || (draftId && findDraftBank(db, draftId))
    if (id) return updateEntry(actor, requireBank(actor, id, 'edit').entry, described)
    const objectId = actor.newId()
    // A name is required just for a new bank; an update may leave it out.
    if (!sent.name) throw refusal(400, 'error.invalid.request').at('name')
    insertBank(db, objectId, draftId)
    return addEntry(actor, {
      ...described,
      name: sent.name,
      objectType: 'ACTIVITYBANK',
      objectId,
      folderId: sent.parentCategoryObjectId,
    })
  })
}
