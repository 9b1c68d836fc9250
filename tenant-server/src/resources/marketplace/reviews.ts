/*
 * Stores what accounts think of products in product_review, and reads it back as one account's own
 * review or as a count for each number of stars.
 */
import type { Store } from '../../store/Store.ts'

const STARS = ['one', 'two', 'three', 'four', 'five'] as const

/** How many reviewers gave each number of stars. */
export function countRatings(db: Store, productId: string): Record<(typeof STARS)[number], number> {
  const rows = db.all<{ stars: number; count: number }>(
    'SELECT round(rating) AS stars, count(*) AS count FROM product_review WHERE product_id = ? GROUP BY stars',
    productId,
  )
  const counts = new Map(rows.map(({ stars, count }) => [stars, count]))
  // Half stars round up, so 4.5 counts under five. Numbers without a row become 0, and reviews
  // without a rating form a null group that is never looked up.
  const breakdown = STARS.map((name, index) => [name, counts.get(index + 1) ?? 0])
  return Object.fromEntries(breakdown)
}

export interface NewReview {
  productId: string
  accountId: string
  rating: number | null
  review: string | null
  now: number
}

export function saveReview(db: Store, review: NewReview): void {
  // A conflicting row is replaced whole, not merged: a null rating or text overwrites the earlier
  // one.
  db.save(
    `INSERT OR REPLACE INTO product_review (product_id, account_id, rating, review, written_at)
     VALUES (@productId, @accountId, @rating, @review, @now)`,
    review,
  )
}

export function findOwnReview(db: Store, productId: string, accountId: string) {
  const sql = 'SELECT rating, review FROM product_review WHERE product_id = ? AND account_id = ?'
  return db.one<Pick<NewReview, 'rating' | 'review'>>(sql, productId, accountId)
}
