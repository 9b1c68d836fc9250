import { CURRENCY } from '#marketplace/publishing/listingRules.ts'
import type { PaymentStatus } from '../../../../contract/marketplace.ts'
import type { Call } from '../../../http/resource.ts'
import type { Actor } from '../../drive/core/Entry.ts'
import { findJob } from '../../jobs/jobStatus.ts'
import { takeJob } from '../jobs.ts'
import { findPurchase, type Order, requireOrder } from '../orders.ts'
import { findProduct, isForSale } from '../products.ts'
import { type Checkout, PaymentService } from './PaymentService.ts'

const CAPTURE_STATUS: Record<string, PaymentStatus> = {
  COMPLETED: 'PAID',
  PARTIALLY_REFUNDED: 'PAID',
  PENDING: 'PENDING',
  REFUNDED: 'REFUNDED',
}

/**
 * Brings the caller's order to what the payment service says of it: takes the money of an approved one, and copies the
 * product of a paid one. Asked again, at the same time or after a restart, it does neither twice.
 */
export async function settleOrder(call: Call & Actor, id: string): Promise<Order> {
  const { db, user } = call
  const order = requireOrder(call, id)
  const checkout = order.status === 'PAID' ? undefined : await charge(call, order)
  return db.together(() => {
    if (requireOrder(call, id).status !== 'PAID') saveOutcome(call, order, checkout)
    const settled = requireOrder(call, id)
    const hasCopy = settled.jobId && findJob(db, settled.jobId)?.status !== 'failed'
    if (settled.status !== 'PAID' || hasCopy) return settled
    const jobId = call.jobs.start(takeJob, { ownerId: user.id, input: { productId: order.productId } })
    db.run('UPDATE product_order SET job_id = ? WHERE id = ?', jobId, id)
    return { ...settled, jobId }
  })
}

async function charge({ db, user, settings }: Call & Actor, order: Order): Promise<Checkout | undefined> {
  const service = new PaymentService(settings.payments)
  const checkout = await service.find(order.checkoutId)
  if (!checkout?.isApproved || !isAsOrdered(checkout, order)) return checkout
  // Two tabs can each have approved an order, and a product can go or become free while its buyer approves.
  const rival = findPurchase(db, user.id, order.productId)
  if ((rival && rival.id !== order.id) || !isForSale(findProduct(db, order.productId))) return checkout
  db.run("UPDATE product_order SET is_charging = 1, status = 'PENDING' WHERE id = ? AND status <> 'PAID'", order.id)
  await service.capture(order.checkoutId)
  // The whole order, which also tells when another request has taken the money first.
  return service.find(order.checkoutId)
}

function saveOutcome({ db, now }: Call, order: Order, checkout: Checkout | undefined): void {
  const capture = checkout && isAsOrdered(checkout, order) ? checkout.capture : undefined
  const status = CAPTURE_STATUS[capture?.status ?? ''] ?? 'FAILED'
  db.run(
    `UPDATE product_order SET status = ?, is_charging = ?, transaction_id = ?, fee_cents = ?,
       purchased_at = coalesce(purchased_at, ?)
     WHERE id = ?`,
    ...[status, Number(status === 'PENDING'), capture?.id ?? null, capture?.feeCents ?? 0],
    ...[status === 'FAILED' ? null : now, order.id],
  )
}

function isAsOrdered({ cents, currency, payee }: Checkout, order: Order): boolean {
  return cents === order.cents && currency === CURRENCY && payee?.toLowerCase() === order.payee.toLowerCase()
}
