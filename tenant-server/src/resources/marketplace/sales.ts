/*
 * Reports to vendors what they have sold, earned and published. Each request binds the caller's
 * own id into its query, so no id is accepted from outside. Lists go through selectPage and a
 * converter for each row, while the totals come from sumSales, which the payout figures share.
 */
import { z } from 'zod'
import { CURRENCY } from '#marketplace/publishing/listingRules.ts'
import type { PublishedItem, Sale, SalesAndEarnings } from '../../../contract/marketplace.ts'
import { answer } from '../../http/envelope.ts'
import { pageQuery, selectPage } from '../../http/paging.ts'
import { resource } from '../../http/resource.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { ORDERS, type Order } from './orders.ts'
import { PRODUCTS, type Product } from './products.ts'
import { toReviewSummary } from './records.ts'

/**
 * Turns the text into milliseconds and honours its offset: midnight at +02:00 is 22:00 UTC of the
 * day before.
 */
const time = z.iso.datetime({ offset: true }).transform((text) => Date.parse(text))
/**
 * Takes vendor, start and end, in this order. Both ends are included, and an order without a
 * purchase time falls into no range.
 */
const SOLD = 'vendor_id = ? AND purchased_at BETWEEN ? AND ?'

/** What a vendor has published, sold and earned. Each reads only their own. */
export const sales = resource({
  'POST /storeservice/reporting/vendor/salesAndEarnings': {
    access: 'staff',
    body: { ...pageQuery, dateRange: z.object({ startDate: time, endDate: time }) },
    answer: (call) => {
      const { startDate, endDate } = call.body.dateRange
      // The list includes pending orders, but the totals below count paid ones over the whole
      // range, not just this page. The listed prices needn't add up to them.
      const { data: items, ...paging } = selectPage(call.db, call.body, {
        sql: `${ORDERS} WHERE ${SOLD} AND status IN ('PAID', 'PENDING')`,
        values: [call.user.id, startDate, endDate],
        sorts: { purchasedOn: 'purchased_at' },
        direction: 'DESC',
        toWire: toSale,
      }).envelope
      const { sales, earnings } = sumSales(call, startDate, endDate)
      return answer({ items, totalSales: sales, totalEarnings: earnings }, paging)
    },
  },
  'GET /storeservice/reporting/vendor/payoutInformation': {
    access: 'staff',
    answer: (call) => {
      const today = new Date(call.now)
      // Counts from the first of the month, at midnight in the server's time zone. Months start at
      // 0, so since(0) begins in January.
      const since = (month: number) => sumSales(call, new Date(today.getFullYear(), month).getTime(), call.now)
      return { mtdSalesEarnings: since(today.getMonth()), ytdSalesEarnings: since(0) }
    },
  },
  'POST /storeservice/reporting/vendor/publishedItems': {
    access: 'staff',
    body: pageQuery,
    answer: ({ db, user, body }) =>
      selectPage(db, body, {
        sql: `${PRODUCTS} WHERE author_id = ?`,
        values: [user.id],
        sorts: { publishedOn: 'published_at', productTitle: 'name_key(name)' },
        direction: 'DESC',
        toWire: toPublishedItem,
      }),
  },
})

/** Only money that has arrived. */
function sumSales({ db, user }: Actor, from: number, to: number): SalesAndEarnings {
  // SQLite's total() yields 0.0 when there are no orders, where sum() would yield null. It is also
  // a float, so 1250 cents become 12.5 instead of being cut to 12.
  return db.one<SalesAndEarnings>(
    `SELECT total(cents) / 100 AS sales, total(cents - fee_cents) / 100 AS earnings FROM product_order
     WHERE ${SOLD} AND status = 'PAID'`,
    ...[user.id, from, to],
  )!
}

/** The school takes no commission, so the payment service's fee is all that is deducted. */
function toSale(order: Order): Sale {
  // With 2000 cents and a fee of 88, the price is 20 and the earnings are 19.12. The transaction
  // id is given only once the order is paid.
  return {
    orderCode: order.code,
    purchasedOn: order.purchasedAt ?? order.orderedAt,
    productTitle: order.title,
    productType: order.objectType,
    price: order.cents / 100,
    commission: order.feeCents / 100,
    extraFee: order.feeCents / 100,
    earnings: (order.cents - order.feeCents) / 100,
    transactionId: order.status === 'PAID' ? (order.transactionId ?? undefined) : undefined,
  }
}

function toPublishedItem(product: Product): PublishedItem {
  // Withdrawn and revoked products stay in the list, marked as deleted, because any status but
  // LISTED counts as such.
  return {
    id: product.id,
    productId: product.id,
    productTitle: product.name,
    productType: product.objectType,
    deleted: product.status !== 'LISTED',
    price: product.cents / 100,
    currencyCode: CURRENCY,
    publishedOn: product.publishedAt,
    viewCount: product.views,
    downloadCount: product.downloads,
    reviewAverageSummaryDTO: toReviewSummary(product),
  }
}
