/*
 * Reads orders from the product_order table and turns them into the record that clients get. Both
 * lookups add their own condition to the shared SELECT, whose aliases have to match the fields of
 * Order. The rows are written elsewhere: placeOrder inserts them, and settleOrder updates their
 * state.
 */
import { CURRENCY } from '#marketplace/publishing/listingRules.ts'
import type { OrderRecord, PaymentStatus } from '../../../contract/marketplace.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor } from '../drive/core/Entry.ts'

export interface Order {
  id: string
  code: string
  productId: string
  buyerId: string | null
  title: string
  objectType: string
  cents: number
  feeCents: number
  payee: string
  status: PaymentStatus
  checkoutId: string
  transactionId: string | null
  /**
   * Set to 1 just before the capture is asked for, and kept while the payment is pending. Any
   * other saved outcome sets it back to 0.
   */
  isCharging: number
  jobId: string | null
  orderedAt: number
  /** When the payment service took the money, or began to. */
  purchasedAt: number | null
}

export const ORDERS = `SELECT id, code, product_id AS productId, buyer_id AS buyerId, title, object_type AS objectType,
    cents, fee_cents AS feeCents, payee, status, checkout_id AS checkoutId, transaction_id AS transactionId,
    is_charging AS isCharging, job_id AS jobId, ordered_at AS orderedAt, purchased_at AS purchasedAt
  FROM product_order`

/** An order is its buyer's alone. */
export function requireOrder({ db, user }: Pick<Actor, 'db' | 'user'>, id: string): Order {
  // An unknown id and somebody else's order end in the same refusal.
  const order = db.one<Order>(`${ORDERS} WHERE id = ? AND buyer_id = ?`, id, user.id)
  if (!order) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return order
}

/** The order by which somebody has paid for a product, or whose money is or may be on its way. */
export function findPurchase(db: Store, buyerId: string, productId: string): Order | undefined {
  // A paid order has 0 in is_charging, so it sorts before one that is still charging.
  const sql = `${ORDERS} WHERE buyer_id = ? AND product_id = ? AND (status = 'PAID' OR is_charging) ORDER BY is_charging`
  return db.one<Order>(sql, buyerId, productId)
}

export function toOrderRecord(order: Order): OrderRecord {
  // 1250 cents become 12.5. An order has one item, so its price is also the total.
  const price = order.cents / 100
  return {
    orderId: order.id,
    orderCode: order.code,
    senderTransactionId: order.transactionId ?? undefined,
    purchaseDate: order.purchasedAt ?? order.orderedAt,
    items: [{ productId: order.productId, title: order.title, productType: order.objectType, price }],
    totalPrice: price,
    currencyCode: CURRENCY,
    paymentStatus: order.status,
  }
}
