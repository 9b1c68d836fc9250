/** What the marketplace's pages and the school's server say to each other. Money is in dollars. */

export type PaymentStatus = 'PENDING' | 'PAID' | 'CHAIN_PAID' | 'REFUNDED' | 'FAILED'

export const LONGEST_REVIEW = 1000
export const LONGEST_FLAG_REASON = 500

/**
 * `as const` makes each text its own literal type, so a misspelt key fails when it is compiled.
 * Nothing is frozen at run time.
 */
export const MARKET_KEYS = {
  notFound: 'error.product.not.found',
  revoked: 'error.drive.item.publish.admin.revoked',
  flipchartWithoutPictures: 'error.flipchart.publish.marketplace.no.thumbnails',
  notOwnWork: 'error.product.not.own.work',
  priceType: 'error.product.price.type',
  paymentsOff: 'error.payment.not.set.up',
  paymentUnreachable: 'error.payment.unreachable',
  paymentRefused: 'error.payment.refused',
  alreadyBought: 'error.product.already.bought',
  invalidPayoutAddress: 'error.invalid.vendor.paypal.emailaddress',
  unconfirmedPayoutAddress: 'error.unconfirmed.vendor.paypal.emailaddress',
} as const

export interface OrderRecord {
  orderId: string
  orderCode: string
  senderTransactionId?: string
  purchaseDate: number
  /**
   * `productType` may be missing here, though `Sale` and `PublishedItem` require one.
   */
  items: { productId: string; title: string; productType?: string; price: number }[]
  totalPrice: number
  currencyCode: string
  paymentStatus: PaymentStatus
}

/** How an order stands. A paid one names the job that copies its product. */
export interface OrderOutcome {
  orderId: string
  orderCode: string
  paymentStatus: PaymentStatus
  /**
   * The type doesn't tie it to `paymentStatus`, so test the id itself before following the job.
   */
  jobId?: string
}

export interface Sale {
  orderCode: string
  purchasedOn: number
  productTitle: string
  productType: string
  price: number
  /** All that is deducted, with the `extraFee`. */
  commission: number
  /**
   * Already within `commission`, so don't deduct it again: a price of 10 with a commission of 3, 1
   * of it extra fee, leaves 7, not 6.
   */
  extraFee: number
  earnings: number
  /** None while the payment is pending. */
  transactionId?: string
}

export interface SalesAndEarnings {
  sales: number
  earnings: number
}

export interface PublishedItem {
  id: string
  productId: string
  productTitle: string
  productType: string
  deleted: boolean
  price: number
  currencyCode: string
  publishedOn: number
  viewCount: number
  downloadCount: number
  /**
   * An average must be given even where `totalReviews` is 0; only that count tells whether it
   * means anything.
   */
  reviewAverageSummaryDTO: { reviewsAverage: number; totalReviews: number }
}

export interface FlaggedProduct {
  id: string
  productId: string
  name: string
  objectType: string
  authorName: string
  reasons: string[]
  count: number
  flaggedOn: number
  /**
   * This and the two below are optional independently: an outcome doesn't guarantee a reviewer or
   * a time.
   */
  outcome?: 'DISMISSED' | 'REVOKED'
  reviewedBy?: string
  reviewedOn?: number
}

/**
 * Any of the links may be missing, and `{}` is valid too, so check each before offering it.
 */
export type DownloadLinks = Partial<Record<'win32Url' | 'win64Url' | 'lin32Url' | 'lin64Url' | 'macUrl', string>>
