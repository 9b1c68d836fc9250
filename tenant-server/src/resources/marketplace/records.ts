import { findUser } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'
import type { ProductRow } from './products.ts'

/** A product as lists show it. */
export function toStoreItem(row: ProductRow) {
  return {
    id: row.object_id,
    productId: row.id,
    objectId: row.object_id,
    objectType: row.object_type,
    name: row.name,
    price: toPrice(row),
    priceType: row.price_type,
    ...toReviewSummary(row),
    thumbnailResourceId: row.thumbnail_id,
    coverCard: row.cover_card && JSON.parse(row.cover_card),
  }
}

/** A product as its own page shows it. */
export function toProductDetails(db: Store, row: ProductRow) {
  return {
    productId: row.id,
    driveEntry: {
      id: row.object_id,
      objectId: row.object_id,
      objectType: row.object_type,
      name: row.name,
      description: row.description,
      coverCard: row.cover_card && JSON.parse(row.cover_card),
    },
    authorProfile: toPublicProfile(db, row.author_id),
    price: toPrice(row),
    priceType: row.price_type,
    publishedOn: row.published_at,
    reviewSummary: toReviewSummary(row),
    thumbnailResource: row.thumbnail_id ? { id: row.thumbnail_id } : null,
  }
}

export function toReviewSummary({ average, reviews }: ProductRow) {
  return { totalReviews: reviews, reviewsAverage: average ?? 0 }
}

/** What everybody may know of a person who publishes or reviews. */
export function toPublicProfile(db: Store, id: string) {
  const user = findUser(db, id)
  return user && { globalId: id, firstName: user.firstName, lastName: user.lastName }
}

function toPrice({ amount, currency }: ProductRow) {
  const parts = new Intl.NumberFormat('en', { style: 'currency', currency }).formatToParts(amount)
  const currencySymbol = parts.find(({ type }) => type === 'currency')?.value ?? currency
  return { amount, currencyCode: currency, currencySymbol }
}
