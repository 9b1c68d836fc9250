/*
 * Turns stored products into the objects that lists and product pages receive. Both forms start
 * from the product's frozen entry unless the caller passes another, such as a member of a pack.
 * The list form decides by price type alone what it holds back, whereas the page form leaves the
 * content to showContent and adds what concerns the reader: purchase, review, subscription and own
 * copy. The small converters further down serve both, and the review summary is also used by the
 * sales reports.
 */
import { isOfKind } from '#drive/services/componentTypes.ts'
import { CURRENCY } from '#marketplace/publishing/listingRules.ts'
import type { Store } from '../../store/Store.ts'
import { pagesToWire } from '../conversions/records.ts'
import type { CoverRoom } from '../drive/core/CoverRoom.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { kinds } from '../drive/kinds.ts'
import { findFile } from '../files/records.ts'
import { findPurchase } from './orders.ts'
import { frozenEntryOf, type Product, toStoreType } from './products.ts'
import { findOwnReview } from './reviews.ts'
import { accessTo, isAuthor } from './rights.ts'
import { hasOnlyCover, lookOfActivity, showContent } from './showContent.ts'
import { subscriptionOf } from './subscriptions.ts'

/** A product, or a member of a pack that is one, as lists show it. Those of one answer share their `covers`. */
export function toStoreItem(
  reader: Reader,
  product: Product,
  covers: CoverRoom,
  entry: Entry = frozenEntryOf(reader.db, product),
) {
  const { db } = reader
  // This looks at the price type and not at what the reader has bought. Lists therefore leave out
  // the link of a paid product, and the image itself as its thumbnail, even for someone who owns
  // it.
  const isOpen = product.priceType === 'FREE'
  const activity = entry.objectType === 'LEARNINGACTIVITY' ? lookOfActivity(db, entry) : undefined
  // The summary of the kind comes first so that the fields below win where names coincide. An
  // undefined `url` thus also covers one that the summary might bring.
  return {
    ...kinds()[entry.objectType]?.summarize?.(reader, entry, covers),
    id: entry.objectId,
    productId: product.id,
    objectId: entry.objectId,
    objectType: toStoreType(entry.objectType),
    name: entry.name,
    hasAssessment: entry.hasAssessment,
    price: toPrice(product),
    priceType: product.priceType,
    ...toReviewSummary(product),
    // A picture may be one that keeps a page from answering: lists show a small one, which the school has drawn.
    thumbnailResourceId:
      entry.properties.thumbnailResource ||
      (isOpen && isOfKind(entry.objectType, 'IMAGE') ? entry.objectId : undefined),
    thumbnailPath: pagesToWire(db, entry)?.convertedPages ? 'thumbnail' : undefined,
    learningActivityType: activity?.activityType,
    learningActivityTheme: activity?.theme,
    learningActivityMetadata: activity?.metadata,
    learningActivityBackgroundResourceId: activity?.backgroundResourceId,
    url: isOpen ? entry.properties.url : undefined,
    isCoverOnly: !isOpen && hasOnlyCover(db, entry),
  }
}

/** The same as its own page shows it. */
export function toProductDetails(reader: Reader, product: Product, entry: Entry = frozenEntryOf(reader.db, product)) {
  const { db, user } = reader
  const content = showContent(reader, entry)
  // A reader may be signed out. Purchase, review and own copy are then undefined, and the flags
  // that depend on an account are false.
  const purchase = user ? findPurchase(db, user.id, product.id) : undefined
  // Binds the product first and the user second, so a statement passed here needs its two
  // placeholders in that order.
  const has = (sql: string) => !!user && !!db.one(sql, product.id, user.id)
  const ownCopy = user ? findOwnCopy(db, product.id, user.id) : undefined
  // Entries without a file have no size. The check below is for undefined, not for falsy, so an
  // empty file still shows "0 kB".
  const size = findFile(db, entry.objectId)?.size
  return {
    productId: product.id,
    driveEntry: {
      ...content,
      fileSize: size === undefined ? undefined : formatSize(size),
      isListed: product.status === 'LISTED',
      currentUserIsAuthor: isAuthor(user, product),
      currentUserMayTake: accessTo(reader, product).take,
      currentUserReview: user ? findOwnReview(db, product.id, user.id) : undefined,
    },
    authorProfile: toPublicProfile(db, product.authorId),
    price: toPrice(product),
    priceType: product.priceType,
    publishedOn: product.publishedAt,
    comment: product.comment,
    protectedItem: entry.protected,
    thumbnailResource: content.thumbnailResource,
    viewCount: product.views,
    downloadCount: product.downloads,
    reviewSummary: toReviewSummary(product),
    orderId: purchase?.id,
    purchasedOn: purchase && (purchase.purchasedAt ?? purchase.orderedAt),
    paymentStatus: purchase?.status,
    subscriptionInfo: subscriptionOf(reader, product),
    currentUserFlagged: has('SELECT 1 FROM product_flag WHERE product_id = ? AND account_id = ?'),
    currentUserDownloaded: Boolean(ownCopy),
    ownCopy,
  }
}

/** The newest that a user has put into the drive. */
function findOwnCopy(db: Store, productId: string, userId: string) {
  // Only entries in the user's own drive that aren't deleted count. Once the last copy is deleted,
  // the page no longer says that the user has downloaded the product.
  return db.one<{ categoryObjectId: string; objectId: string; objectType: string }>(
    `SELECT id AS categoryObjectId, object_id AS objectId, object_type AS objectType FROM drive_entry
     WHERE from_product = ? AND deleted = 0 AND root_id = (SELECT root_id FROM drive WHERE account_id = ?)
     ORDER BY created_at DESC LIMIT 1`,
    productId,
    userId,
  )
}

export function toReviewSummary({ average, reviews }: Product) {
  return { totalReviews: reviews, reviewsAverage: average }
}

/** What everybody may know of a person who publishes or reviews. */
export function toPublicProfile(db: Store, id: string | null) {
  // The left join keeps accounts that have no profile, with an empty avatar path. The public and
  // company names are null for anyone who isn't a publisher, even if the details hold them. A null
  // id matches no account.
  return db.one(
    `SELECT id AS globalId, first_name AS firstName, last_name AS lastName, coalesce(avatar, '') AS avatarPath,
       iif(is_publisher, details ->> 'publicName', NULL) AS publicName,
       iif(is_publisher, details ->> 'companyName', NULL) AS companyName
     FROM account LEFT JOIN profile ON account_id = id WHERE id = ?`,
    id,
  )
}

/**
 * Amounts are stored in cents and leave in whole units: 1250 becomes 12.5.
 */
const toPrice = ({ cents }: Product) => ({ amount: cents / 100, currencyCode: CURRENCY, currencySymbol: '$' })

function formatSize(bytes: number): string {
  // Units are decimal. Kilobytes are rounded up, so 1 byte shows as "1 kB" and 1,500 bytes as "2
  // kB"; from a million on there is one decimal, and 2,345,678 bytes show as "2.3 MB".
  return bytes < 1_000_000 ? `${Math.ceil(bytes / 1000)} kB` : `${(bytes / 1_000_000).toFixed(1)} MB`
}
