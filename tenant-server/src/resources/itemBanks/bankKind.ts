/*
 * Tells the drive how to count, copy, list, remove and create what stands behind a bank's entry,
 * with the entry's `objectId` as the bank's id throughout.
 */
import type { Entry, Reader } from '../drive/core/Entry.ts'
import type { Kind } from '../drive/core/Kind.ts'
import { copyBank } from './copyBank.ts'
import { countBankQuestions, deleteBank, insertBank } from './records.ts'

const count = ({ db }: Reader, { objectId }: Entry) => ({ activityCount: countBankQuestions(db, objectId) })

export const bankKind: Kind = {
  describe: count,
  summarize: count,
  copy(actor, original, copy, { answers }) {
    // There is no question without its answer.
    if (answers) copyBank(actor, original, copy)
    else insertBank(actor.db, copy.objectId)
  },
  // Passages of an assessment and questions of a section are left out, even where they carry this
  // bank's id.
  rows: ({ objectId }) => [
    ['activity_bank', 'id = ?', objectId],
    ['passage', 'assessment_id IS NULL AND bank_id = ?', objectId],
    ['question', 'section_id IS NULL AND bank_id = ? ORDER BY rowid', objectId],
  ],
  remove: ({ db }, { objectId }) => deleteBank(db, objectId),
  createEmpty: ({ db }, { objectId }) => insertBank(db, objectId),
}
