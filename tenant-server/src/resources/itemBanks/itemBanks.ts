import { id } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { requireBank } from '../assessments/rights.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { CRITERIA, findQuestions } from './findQuestions.ts'
import { bankToWire } from './records.ts'
import { SAVED_BANK, saveBank } from './saveBank.ts'

const access = 'ITEM_BANK_ACCESS'

/** A bank is named by its own id or by its entry's. Its questions and passages have the routes of assessments. */
export const itemBanks = resource({
  'GET /activityBank/:id': {
    access,
    answer: (call) => bankToWire(call, requireBank(call, call.params.id, 'answers').entry),
  },
  'POST /activityBank/': {
    access,
    body: SAVED_BANK,
    answer: (call) => bankToWire(call, saveBank(call, call.body)),
  },
  'POST /activityBank/delete': {
    access,
    body: { id },
    answer: (call) => removeEntry(call, requireBank(call, call.body.id, 'answers').entry),
  },
  'POST /activity/findItemByCriteria': {
    access,
    body: CRITERIA,
    answer: (call) => findQuestions(call, call.body),
  },
})
