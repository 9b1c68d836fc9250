import { isOfKind } from '#drive/services/componentTypes.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor, Entry, Reader } from '../drive/core/Entry.ts'
import { findProduct, type Product } from './products.ts'

/** How the caller's subscription to a product stands; nothing for a product that isn't subscribed to. */
export function subscriptionOf({ db, now, user }: Reader, product: Product) {
  if (product.priceType !== 'SUBSCRIPTION') return undefined
  const sql = 'SELECT expires_at FROM product_subscription WHERE product_id = ? AND account_id = ?'
  const expirationDate = db.value<number>(sql, product.id, user?.id ?? null)
  return { productId: product.id, expirationDate, status: statusOf(product, expirationDate, now) }
}

function statusOf(product: Product, expiry: number | undefined, now: number) {
  if (product.status !== 'LISTED') return 'DELETED'
  if (expiry === undefined) return 'NOT_SUBSCRIBED'
  return expiry > now ? 'ACTIVE' : 'EXPIRED'
}

/** What an entry that came by a subscription tells of it. */
export function subscriptionToWire(reader: Reader, { fromProduct, objectType, properties }: Entry) {
  const product = fromProduct ? findProduct(reader.db, fromProduct) : undefined
  const subscription = product && subscriptionOf(reader, product)
  const requiresAuthentication = !!properties.hasAuthenticatedContent
  // A pack has no page to open: its subscribers read what the publisher has written about it.
  const instructions = isOfKind(objectType, 'LEARNINGPACK', 'LEARNING_PACK') ? properties.description : undefined
  return (
    subscription && {
      hasSubscriptionContent: true,
      subscriptionInfo: { ...subscription, requiresAuthentication, instructions },
    }
  )
}

/** For a year from now. One that still runs stays as it is. */
export function subscribe({ db, now, user }: Actor, product: Product): void {
  const end = new Date(now)
  end.setUTCFullYear(end.getUTCFullYear() + 1)
  db.run(
    `INSERT INTO product_subscription (product_id, account_id, expires_at) VALUES (?, ?, ?)
     ON CONFLICT DO UPDATE SET expires_at = excluded.expires_at WHERE expires_at <= ?`,
    ...[product.id, user.id, end.getTime(), now],
  )
}

export function countSubscribers(db: Store, product: Product, now: number): number {
  const sql = 'SELECT count(*) FROM product_subscription WHERE product_id = ? AND expires_at > ?'
  return db.value<number>(sql, product.id, now)!
}
