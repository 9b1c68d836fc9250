/*
 * Lets a standards admin see the sets with their counts, list the subsets of one set, and store
 * which of them are selected. Saving reads the stored choice, joins it with what was loaded and
 * sent, writes the flags, and answers with fresh counts from the same query that feeds the list.
 */
import { z } from 'zod'
import type { AdminJurisdiction, AdminStandard } from '../../../contract/setup.ts'
import { id } from '../../http/fields.ts'
import { pageQuery, selectPage } from '../../http/paging.ts'
import { resource } from '../../http/resource.ts'
import { joinChoices } from '../saves/joinChanges.ts'
import { found } from '../users/entityLists.ts'

const standardIds = z.array(id).max(10_000)

/**
 * Ends without a WHERE so that it serves both the paged list and, with a condition added, a single
 * set.
 */
const SETS = `
  SELECT id, name, (SELECT count(*) FROM standard_subset WHERE set_id = standard_set.id) AS totalStandards,
    (SELECT count(*) FROM standard_subset WHERE set_id = standard_set.id AND selected) AS selectedStandards
  FROM standard_set`

/** Which standards the school offers to its teachers. */
export const standardsAdmin = resource({
  'POST /tenantstandard/admin/jurisdiction/findAll': {
    access: 'STANDARDS_ADMIN',
    body: pageQuery,
    answer: ({ db, body }) => selectPage(db, body, { sql: SETS, sorts: { name: 'name_key(name)' } }),
  },
  'GET /tenantstandard/admin/jurisdiction/standard/findAll/:id': {
    access: 'STANDARDS_ADMIN',
    // The database holds the flag as a number, so it is compared with 1 to give the boolean that
    // the contract promises.
    answer: ({ db, params }): AdminStandard[] =>
      db
        .all<Omit<AdminStandard, 'selected'> & { selected: number }>(
          'SELECT id, title, description, selected FROM standard_subset WHERE set_id = ? ORDER BY name_key(title)',
          params.id,
        )
        .map((standard) => ({ ...standard, selected: standard.selected === 1 })),
  },
  'POST /tenantstandard/admin/selected': {
    access: 'STANDARDS_ADMIN',
    body: { jurisdictionId: id, standardIds, loaded: standardIds.optional() },
    answer: ({ db, body }) => {
      const sql = 'SELECT id FROM standard_subset WHERE set_id = ? AND selected'
      // Must be read before the UPDATE overwrites the flags, because joinChoices needs the choice
      // as it stood.
      const stored = db.values<string>(sql, body.jurisdictionId)
      // Sets the flag of each subset in the set, on or off, in one statement. With subsets A, B
      // and C and a joined choice of B, A and C become 0 and B becomes 1. An id from another set
      // changes nothing, as the WHERE keeps to this one.
      db.run(
        'UPDATE standard_subset SET selected = id IN (SELECT value FROM json_each(?)) WHERE set_id = ?',
        JSON.stringify(joinChoices({ loaded: body.loaded, sent: body.standardIds, stored })),
        body.jurisdictionId,
      )
      return found(db.one<AdminJurisdiction>(`${SETS} WHERE id = ?`, body.jurisdictionId))
    },
  },
})
