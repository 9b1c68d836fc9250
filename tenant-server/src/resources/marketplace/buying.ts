/*
 * Answers the requests by which a user gets a product out of the marketplace: taking it, ordering
 * and paying for it, or subscribing to it. Every route that copies a product ends in startTaking,
 * which only starts takeJob and answers its job id. The copy itself is made by the job, which
 * checks the right to take once more. An order is first placed and later settled through
 * updateStatus. Subscribers can then also ask for a token, and the public key is open to
 * everybody.
 */
import { z } from 'zod'
import { MARKET_KEYS } from '../../../contract/marketplace.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { id } from '../../http/fields.ts'
import { pageQuery, selectPage } from '../../http/paging.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { takeJob } from './jobs.ts'
import { findPurchase, ORDERS, requireOrder, toOrderRecord } from './orders.ts'
import { placeOrder } from './payment/placeOrder.ts'
import { settleOrder } from './payment/settleOrder.ts'
import { countUse, findProduct, type Product } from './products.ts'
import { accessTo, isAuthor, requireProduct } from './rights.ts'
import { subscribe, subscriptionOf } from './subscriptions.ts'
import { issueToken, publicKey } from './subscriptionTokens.ts'

const address = z.string().max(2000)

/** The ways into a teacher's drive: for nothing, for money, and by subscription. */
export const buying = resource({
  'POST /store/product/:id/add': {
    access: 'staff',
    answer: (call) => startTaking(call, requireTakeable(call, call.params.id)),
  },
  /** The file itself comes from where the drive's files and exports do. */
  'POST /store/product/:id/downloaded': {
    access: 'staff',
    // This only raises the counter, yet asks for the same right as taking. Copies made by takeJob
    // are counted by the job itself.
    answer: (call) => countUse(call.db, requireTakeable(call, call.params.id), 'downloads'),
  },
  /** Answers the address of the payment service's page. */
  'POST /storeservice/order/create': {
    access: 'staff',
    body: { productIds: z.tuple([id]), successUrl: address, cancelUrl: address },
    answer: (call) => placeOrder(call, call.body.productIds[0], call.body),
  },
  /** Pages also tell who they are and how the checkout went. Only the sign-in and the payment service count. */
  'POST /storeservice/order/updateStatus': {
    access: 'staff',
    body: { orderId: id },
    // The body carries nothing but the order id. The status in the answer is whatever settleOrder
    // returns.
    answer: async (call) => {
      const { id: orderId, code, status, jobId, productId } = await settleOrder(call, call.body.orderId)
      // PENDING is answered like PAID and is no error. Any other status ends in 409, and the
      // message depends on whether this buyer already has a PAID purchase of the same product, for
      // instance from a second checkout.
      if (status !== 'PAID' && status !== 'PENDING') {
        const isBought = findPurchase(call.db, call.user.id, productId)?.status === 'PAID'
        throw refusal(409, isBought ? MARKET_KEYS.alreadyBought : MARKET_KEYS.paymentRefused)
      }
      return [{ orderId, orderCode: code, paymentStatus: status, jobId: jobId ?? undefined }]
    },
  },
  'POST /storeservice/order/:id/download': {
    access: 'staff',
    // The order only leads to its product. Whether the product may be taken is decided by accessTo
    // at this moment. The job id comes in an array here, while the add route answers the bare
    // object.
    answer: (call) => [startTaking(call, requireTakeable(call, requireOrder(call, call.params.id).productId))],
  },
  'GET /storeservice/order/:id/receipt': {
    access: 'staff',
    answer: (call) => toOrderRecord(requireOrder(call, call.params.id)),
  },
  /** A checkout that was given up is no purchase. */
  'POST /storeservice/order/purchases': {
    access: 'staff',
    body: pageQuery,
    answer: ({ db, user, body }) =>
      selectPage(db, body, {
        sql: `${ORDERS} WHERE buyer_id = ? AND purchased_at IS NOT NULL`,
        values: [user.id],
        sorts: { purchaseDate: 'purchased_at', title: 'name_key(title)' },
        direction: 'DESC',
        toWire: toOrderRecord,
      }),
  },
  'POST /storeservice/subscription/subscribe': {
    access: 'staff',
    body: { productId: id },
    // The checks, the subscription and the start of the job run in one together call, with no
    // await between them.
    answer: (call) =>
      call.db.together(() => {
        const product = requireProduct(call, call.body.productId)
        const isOffered = product.priceType === 'SUBSCRIPTION' && product.status === 'LISTED'
        if (!isOffered || isAuthor(call.user, product)) throw refusal(403, MESSAGE_KEYS.accessDenied)
        subscribe(call, product)
        // subscriptionOf comes after subscribe, so that the answer tells of the subscription just
        // made.
        return { ...startTaking(call, product), subscriptionInfo: subscriptionOf(call, product) }
      }),
  },
  'GET /storeservice/subscription/token/:productId': {
    access: 'signed-in',
    answer: (call) => {
      const product = findProduct(call.db, call.params.productId)
      // An unknown product gets the same 403 as a missing or inactive subscription, so the answer
      // doesn't tell which it was.
      if (!product || subscriptionOf(call, product)?.status !== 'ACTIVE') throw refusal(403, MESSAGE_KEYS.accessDenied)
      return issueToken(call, product.id)
    },
  },
  'GET /storeservice/subscription/publicKey': { access: 'public', anyOrigin: true, answer: (call) => publicKey(call) },
})

/**
 * Returns the product, so that a route can check the right and pass the product on in one
 * expression.
 */
function requireTakeable(actor: Actor, id: string): Product {
  const product = requireProduct(actor, id)
  if (!accessTo(actor, product).take) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return product
}

/**
 * The job gets only the product's id and looks the product up itself, so it works with the state
 * at the time it runs.
 */
function startTaking({ jobs, user }: Call & Actor, product: Product) {
  return { jobId: jobs.start(takeJob, { ownerId: user.id, input: { productId: product.id } }) }
}
