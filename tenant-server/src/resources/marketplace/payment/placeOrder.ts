/*
 * Starts a purchase. An earlier order for the same product is settled first, then the product, its
 * seller and the return addresses are checked, and only then is an order made at the payment
 * service. The row in product_order starts as PENDING and no money has moved yet; settleOrder
 * takes it after the buyer has approved.
 */
import { randomInt } from 'node:crypto'
import { MARKET_KEYS } from '../../../../contract/marketplace.ts'
import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { refusal } from '../../../http/refusal.ts'
import type { Call } from '../../../http/resource.ts'
import type { Actor } from '../../drive/core/Entry.ts'
import { findPurchase } from '../orders.ts'
import { isForSale } from '../products.ts'
import { isAuthor, requireProduct } from '../rights.ts'
import { findPayoutAddress } from '../vendors.ts'
import { PaymentService } from './PaymentService.ts'
import { settleOrder } from './settleOrder.ts'

type Returns = Record<'successUrl' | 'cancelUrl', string>

/** Orders a product at its price, and answers where the buyer approves the payment. */
export async function placeOrder(call: Call & Actor, productId: string, returns: Returns): Promise<string> {
  const { db, user, now } = call
  const service = new PaymentService(call.settings.payments)
  const product = requireProduct(call, productId)
  const earlier = findPurchase(db, user.id, product.id)
  // Its money may have been taken just before a restart.
  if (earlier && ['PAID', 'PENDING'].includes((await settleOrder(call, earlier.id)).status)) {
    throw refusal(409, MARKET_KEYS.alreadyBought)
  }
  const payee = findPayoutAddress(db, product.authorId)
  // A seller without a payout address is refused like a product that isn't for sale, since the
  // payment would have no payee.
  if (!isForSale(product) || isAuthor(user, product) || !payee) throw refusal(403, MESSAGE_KEYS.accessDenied)

  // Drawn before the checkout exists, because the return addresses have to carry both.
  const [id, code] = [call.newId(), drawCode()]
  const withOrder = (field: keyof Returns) => {
    // Only the part after the # grows: #/store becomes #/store/orderId=.../orderCode=.../.
    const url = requireOwnAddress(call, returns, field)
    // The last slash keeps apart whatever the service appends.
    url.hash += `/orderId=${id}/orderCode=${code}/`
    return url.href
  }
  const { name: title, cents, objectType } = product
  const [successUrl, cancelUrl] = [withOrder('successUrl'), withOrder('cancelUrl')]
  const checkout = await service.create({ id, code, title, cents, payee, successUrl, cancelUrl })
  if (!checkout?.approveUrl) throw refusal(409, MARKET_KEYS.paymentRefused)
  // The row needs the id of the checkout, so it comes after create. A payment that the service
  // refuses leaves no row.
  db.run(
    `INSERT INTO product_order (id, code, product_id, buyer_id, vendor_id, title, object_type, cents, payee, status,
       checkout_id, ordered_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, 'PENDING', ?, ?)`,
    ...[id, code, product.id, user.id, product.authorId, title, objectType, cents, payee, checkout.id, now],
  )
  return checkout.approveUrl
}

/** The gateway has let the page's own origin in already. */
function requireOwnAddress({ origin, headers, settings }: Call, returns: Returns, field: keyof Returns): URL {
  // A missing or unreadable address becomes undefined, which equals no origin.
  const own = [origin, headers.origin, settings.publicUrl].map((address) => URL.parse(address ?? '')?.origin)
  const url = URL.parse(returns[field])
  if (!url || !/^https?:$/.test(url.protocol) || !own.includes(url.origin)) {
    throw refusal(400, 'error.address.not.allowed').at(field)
  }
  return url
}

/** To be read aloud: no signs that look alike. */
function drawCode(): string {
  const signs = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'
  // The upper bound of randomInt is exclusive, so each index fits. I, L, O, 0 and 1 are left out.
  const group = () => Array.from({ length: 5 }, () => signs[randomInt(signs.length)]).join('')
  return `OV-${group()}-${group()}`
}
