/*
 * Declares the routes for reading, saving, deleting and listing banks and for searching questions.
 * Each handler passes the call on as the actor: single banks are looked up through `requireBank`
 * or `saveBank`, and lists go through `listOwnBanks` or `findQuestions`. Banks that are read,
 * saved or listed leave through `bankToWire`, so clients get one shape.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { fold } from '#foundation/locale/fold.ts'
import { id, line } from '../../http/fields.ts'
import { type PageQuery, pageQuery, slicePage } from '../../http/paging.ts'
import { resource } from '../../http/resource.ts'
import { requireBank } from '../assessments/rights.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { listInSource } from '../drive/listEntries.ts'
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
  'POST /activityBank/findUserActivityBanks': {
    access,
    body: pageQuery,
    // The empty text is contained in each name, so nothing is filtered out.
    answer: (call) => listOwnBanks(call, call.body, ''),
  },
  'POST /activityBank/searchUserActivityBanks': {
    access,
    body: { ...pageQuery, searchString: line.default('') },
    answer: (call) => listOwnBanks(call, call.body, call.body.searchString),
  },
  'POST /activity/findItemByCriteria': {
    access,
    body: CRITERIA,
    answer: (call) => findQuestions(call, call.body),
  },
})

/**
 * Serves both listing routes. The name and the trimmed text are folded alike, so "TREE" finds
 * "Trees".
 */
function listOwnBanks(actor: Actor, asked: PageQuery, text: string) {
  const banks = listInSource(actor, SOURCE_TYPES.USER_DRIVE, 'ACTIVITYBANK')
  return slicePage(
    banks.filter(({ name }) => fold(name).includes(fold(text.trim()))),
    asked,
    {
      sorts: { name: ({ name }) => name, lastUpdatedOn: ({ updatedAt }) => updatedAt },
      toWire: (entry) => bankToWire(actor, entry),
    },
  )
}
