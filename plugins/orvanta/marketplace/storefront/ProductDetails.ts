/*
 * Flattens the back-end's answer about a product into the single object that its page reads. The
 * drive entry is the base; author, price, order and review data are laid over it, with defaults
 * for counts and names that are missing. Ids of files become addresses through fileAddress, and
 * the metadata text is parsed by readMetadata. The input is not changed.
 */
import type { Coded, ItemProperties, SubscriptionInfo } from '#drive/services/DriveResource.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { type Profile, UserNameFormatter } from '../home/UserNameFormatter.ts'
import type { ProductCopy } from '../orders/OrderService.ts'
import { fileAddress } from './resourceAddresses.ts'
import type { ActivityMetadata } from './StoreItemSchema.ts'

/**
 * The three omitted fields come here as coded records, so their inherited types are taken out
 * before they are declared anew.
 */
interface DriveEntry extends Omit<ItemProperties, 'subject' | 'language' | 'gradeLevels'> {
  id?: string
  objectId?: string
  objectType?: string
  subject?: Coded | null
  language?: Coded | null
  gradeLevels?: Coded[]
  fileSize?: string
  lastModifiedOn?: number
  lastUpdatedOn?: number
  styles?: { cardAspectRatio?: string }
  /** Only a lesson that carries one. */
  assessment?: object
  /** Only the first of its `fullLength` cards, questions or pages have come, or only its cover. */
  isPreviewCut?: boolean
  /**
   * The full count behind a cut preview, so the number of cards that have come must not be taken
   * for the length.
   */
  fullLength?: number
  isCoverOnly?: boolean
  isListed?: boolean
  currentUserIsAuthor?: boolean
  /** It is free, paid for or subscribed to, and the user is staff. */
  currentUserMayTake?: boolean
  currentUserReview?: { rating: number | null; review: string | null }
  /** JSON text. */
  metadata?: string
  coverCard?: NewCard | null
}

/** What the back-end tells of one product. */
export interface ProductAnswer {
  /**
   * The one part that must be there. The rest is optional, and toProductDetails copes with its
   * absence.
   */
  driveEntry: DriveEntry
  authorProfile?: Profile & { globalId?: string; avatarPath?: string }
  price?: { amount: number; currencyCode: string; currencySymbol: string }
  priceType?: string
  currentUserFlagged?: boolean
  currentUserDownloaded?: boolean
  /** The newest in the user's drive. */
  ownCopy?: ProductCopy
  currentUserDeliveredProduct?: boolean
  productId?: string
  orderId?: string
  purchasedOn?: number
  paymentStatus?: string
  sourceSystem?: string
  comment?: string
  cdnPublished?: boolean
  subscriptionInfo?: SubscriptionInfo
  viewCount?: number
  downloadCount?: number
  reviewSummary?: { totalReviews?: number; reviewsAverage?: number } | null
  protectedItem?: boolean
  thumbnailResource?: { id?: string } | null
}

/**
 * Derived from the function's result, so a field added there is part of the type without a second
 * declaration.
 */
export type ProductDetails = ReturnType<typeof toProductDetails>

/** One product with all that its page shows: its drive entry, completed. */
export function toProductDetails({ driveEntry, authorProfile, ...answer }: ProductAnswer) {
  // Both may be null as well as missing, hence the optional chaining here and below. Without a
  // summary, the review count and the average are 0.
  const { reviewSummary, thumbnailResource } = answer
  const thumbnail = thumbnailResource?.id
  // Order matters, as later keys win over those of the drive entry. Fields copied by name do so
  // even when undefined: a price in the entry doesn't survive an answer without one. The
  // conditional spreads differ: without an author profile, a thumbnail id or metadata they add no
  // key, and what the entry holds stays.
  return {
    ...driveEntry,
    ...(authorProfile && { authorId: authorProfile.globalId }),
    authorName: UserNameFormatter.getAppropriateUserName(UserNameFormatter.locationTypes.PUBLIC, authorProfile),
    avatarPath: authorProfile?.avatarPath ?? '',
    firstName: authorProfile?.firstName ?? '',
    lastName: authorProfile?.lastName ?? '',
    price: answer.price,
    priceType: answer.priceType,
    currentUserFlagged: answer.currentUserFlagged,
    currentUserDownloaded: answer.currentUserDownloaded,
    ownCopy: answer.ownCopy,
    currentUserDeliveredProduct: answer.currentUserDeliveredProduct,
    productId: answer.productId,
    orderId: answer.orderId,
    purchasedOn: answer.purchasedOn,
    paymentStatus: answer.paymentStatus,
    sourceSystem: answer.sourceSystem,
    comment: answer.comment,
    cdnPublished: answer.cdnPublished,
    subscriptionInfo: answer.subscriptionInfo,
    // Whoever looks at the page has seen it.
    viewCount: answer.viewCount || 1,
    downloadCount: answer.downloadCount ?? 0,
    totalReviews: reviewSummary?.totalReviews ?? 0,
    reviewsAverage: reviewSummary?.reviewsAverage ?? 0,
    isProtected: answer.protectedItem,
    ...(thumbnail && { thumbnailResourceUrl: fileAddress(thumbnail) }),
    ...(driveEntry.metadata && { learningActivityMetadata: readMetadata(driveEntry.metadata) }),
  }
}

/**
 * Text that isn't valid JSON throws, and with it the whole of toProductDetails fails. Missing or
 * empty metadata never gets here, since the caller checks first.
 */
function readMetadata(text: string): ActivityMetadata {
  const metadata: ActivityMetadata = JSON.parse(text)
  if (!metadata.customBackground) return metadata
  // The stored background is a file's id, and the page needs its address. The copy differs from
  // the parsed metadata in this field alone.
  return { ...metadata, customBackground: fileAddress(metadata.customBackground) }
}
