/*
 * Answers public requests for learning standards, from coarse to fine: sets, the subsets of a set,
 * items found by words and filters, and one item in detail. The first two lists are paged by
 * selectPage from SQL that keeps to selected subsets, while the search collects its matches first
 * and has slicePage cut the page from them.
 */
import { z } from 'zod'
import { id, line } from '../../http/fields.ts'
import { pageQuery, selectPage, slicePage } from '../../http/paging.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { describeStandardItem } from './describeStandardItem.ts'
import { searchStandards } from './searchStandards.ts'

const filter = z.object({
  subjectId: line.optional(),
  learningStandardId: line.optional(),
  jurisdictionId: line.optional(),
  educationLevelIds: z.array(line).max(100).optional(),
})

/** The learning standards that lessons and questions can name. The open marketplace filters by them too. */
export const standards = resource({
  'POST /tenantstandard/jurisdiction/findAll': {
    access: 'public',
    body: pageQuery,
    // A set is listed as long as at least one of its subsets is selected. The keys of sorts are
    // names for the caller's sortField, the values are the SQL they stand for.
    answer: ({ db, body }) =>
      selectPage(db, body, {
        sql: 'SELECT id, name FROM standard_set WHERE id IN (SELECT set_id FROM standard_subset WHERE selected)',
        sorts: { name: 'name_key(name)' },
      }),
  },
  'POST /tenantstandard/jurisdiction/standard/findAll': {
    access: 'public',
    body: { jurisdictionId: line, ...pageQuery },
    // Both sort names give the same order, so a caller can keep the sortField that it used for the
    // sets.
    answer: ({ db, body }) =>
      selectPage(db, body, {
        sql: 'SELECT id, title FROM standard_subset WHERE set_id = ? AND selected',
        values: [body.jurisdictionId],
        sorts: { name: 'name_key(title)', title: 'name_key(title)' },
      }),
  },
  'POST /tenantstandard/jurisdiction/standard/item/search': {
    access: 'public',
    body: { searchString: line.default(''), filter: filter.default({}), ...pageQuery },
    answer: ({ db, body }) =>
      slicePage(searchStandards(db, body.searchString, body.filter), body, { sorts: { code: ({ code }) => code } }),
  },
  'POST /standards/jurisdiction/standard/item/findById': {
    access: 'public',
    body: { id },
    // An unknown id is refused with 400 at the id field, so a caller doesn't have to handle an
    // empty answer.
    answer: ({ db, body }) => {
      const item = describeStandardItem(db, body.id)
      if (!item) throw refusal(400, 'standards.errors.unknown').at('id')
      return item
    },
  },
})
