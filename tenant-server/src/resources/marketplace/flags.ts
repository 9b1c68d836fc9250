/*
 * Lets staff flag a listed product and lets administrators judge the flags. A flag is a row in
 * product_flag whose outcome is null until it has been judged. Dismissing and revoking both close
 * all open flags of a product through closeFlags, and revoking also withdraws the product. The two
 * lists differ only in whether they ask for rows with or without an outcome.
 */
import { z } from 'zod'
import { type FlaggedProduct, LONGEST_FLAG_REASON, MARKET_KEYS } from '../../../contract/marketplace.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { type PageQuery, pageQuery, selectPage } from '../../http/paging.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor } from '../drive/core/Entry.ts'
import type { Product } from './products.ts'
import { withdrawProduct } from './publishProduct.ts'
import { isAuthor, requireProduct } from './rights.ts'

const JUDGE = 'TENANT_CONFIGURATION_ADMIN'

/** Staff point out products that shouldn't be offered, and an administrator decides. */
export const flags = resource({
  'POST /store/product/:id/flag': {
    access: 'staff',
    body: { reason: z.string().trim().min(1).max(LONGEST_FLAG_REASON) },
    answer: (call) => {
      const product = requireProduct(call, call.params.id)
      // Authors can't flag their own products, and a product that is no longer listed counts as
      // not found. addFlag checks neither, so another caller has to do so itself.
      if (isAuthor(call.user, product)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      if (product.status !== 'LISTED') throw refusal(400, MARKET_KEYS.notFound)
      addFlag(call, product, call.body.reason)
    },
  },
  'GET /store/flagged/pending': {
    access: JUDGE,
    query: pageQuery,
    answer: ({ db, query }) => listFlagged(db, query, 'IS NULL'),
  },
  'GET /store/flagged/reviewed': {
    access: JUDGE,
    query: pageQuery,
    answer: ({ db, query }) => listFlagged(db, query, 'IS NOT NULL'),
  },
  'POST /store/product/:id/dismissFlags': {
    access: JUDGE,
    // Only the flags change here, and the product's own status isn't touched.
    answer: (call) => closeFlags(call, requireProduct(call, call.params.id), 'DISMISSED'),
  },
  'POST /store/product/:id/revoke': {
    access: JUDGE,
    // Works also without open flags: closeFlags then changes no row, and the product is withdrawn
    // all the same.
    answer: (call) =>
      call.db.together(() => {
        const product = requireProduct(call, call.params.id)
        closeFlags(call, product, 'REVOKED')
        withdrawProduct(call, product, 'REVOKED')
      }),
  },
})

/** A user's first flag of a product stands, also after it has been judged. */
export function addFlag({ db, now, user }: Actor, product: Product, reason: string): void {
  // OR IGNORE lets a repeated flag pass without an error and keeps the row with its first reason
  // and time.
  const sql = 'INSERT OR IGNORE INTO product_flag (product_id, account_id, reason, flagged_at) VALUES (?, ?, ?, ?)'
  db.run(sql, product.id, user.id, reason, now)
}

function closeFlags({ db, now, user }: Actor, product: Product, outcome: Required<FlaggedProduct>['outcome']): void {
  // The condition on outcome keeps earlier decisions, with their reviewer and time, as they were.
  // All flags closed here share one reviewed_at, which listFlagged relies on to show them as one
  // decision.
  db.run(
    'UPDATE product_flag SET outcome = ?, reviewer_id = ?, reviewed_at = ? WHERE product_id = ? AND outcome IS NULL',
    ...[outcome, user.id, now, product.id],
  )
}

/**
 * The column becomes part of the SQL text, so it must be a fixed name and never a value from a
 * request. Without a matching account the result is null.
 */
const nameOf = (column: string) => `(SELECT first_name || ' ' || last_name FROM account WHERE account.id = ${column})`

/** A row for each product that waits, or for each decision; the newest first. */
function listFlagged(db: Store, asked: PageQuery, outcome: 'IS NULL' | 'IS NOT NULL') {
  // Open flags have neither outcome nor time of review, and GROUP BY puts nulls together, which
  // gives one row for each product. If three flags are dismissed at once and two later ones in a
  // second decision, the product has two rows, with counts 3 and 2.
  return selectPage<Record<keyof FlaggedProduct, unknown> & { reasons: string }>(db, asked, {
    sql: `SELECT product.id, product.id AS productId, name, object_type AS objectType,
        coalesce(${nameOf('author_id')}, '') AS authorName, json_group_array(reason ORDER BY flagged_at) AS reasons,
        count(*) AS count, max(flagged_at) AS flaggedOn, outcome, ${nameOf('reviewer_id')} AS reviewedBy,
        reviewed_at AS reviewedOn
      FROM product_flag JOIN product ON product.id = product_id WHERE outcome ${outcome}
      GROUP BY product.id, outcome, reviewed_at`,
    sorts: { date: 'coalesce(reviewedOn, flaggedOn)' },
    direction: 'DESC',
    // Null columns are left out, so a pending row has no outcome, reviewer or time of review.
    // SQLite returns the reasons as JSON text, and the parsed list replaces it.
    toWire: (row) => ({
      ...Object.fromEntries(Object.entries(row).filter(([, value]) => value !== null)),
      reasons: JSON.parse(row.reasons),
    }),
  })
}
