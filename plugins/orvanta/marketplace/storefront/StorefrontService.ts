/*
 * Gathers the marketplace's calls to the back-end in one object, together with the order and
 * moderation services. Lists come through `fetchList` and their items are then completed in place:
 * featured ones get decoded covers, searched ones also picture addresses and parsed activity
 * metadata. Single products are turned into `ProductDetails`, and lessons among them have their
 * cards decoded. `initFilters` and the searches share `cachedObjectTypes`, so the filters should
 * be loaded before a search relies on those types.
 */
import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { type RequestOptions, RestClient } from '#foundation/rest/RestClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { refCodeService } from '#foundation/services/RefCodeService.ts'
import { ReferenceDataService } from '#foundation/services/ReferenceDataService.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { decodeCard } from '#lesson/model/decodeCard.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { StudentQuestion } from '#question-types/rules/StudentQuestion.ts'
import { OrderService } from '../orders/OrderService.ts'
import { ModerationService } from '../product/ModerationService.ts'
import { createFilterLists, type FilterLists } from './createFilterLists.ts'
import { fixCardUrls } from './fixCardUrls.ts'
import { type ProductAnswer, type ProductDetails, toProductDetails } from './ProductDetails.ts'
import { thumbnailAddress } from './resourceAddresses.ts'
import { STOREFRONT_CONSTANTS } from './STOREFRONT_CONSTANTS.ts'
import { type ActivityMetadata, type StoreItem, StoreItemSchema } from './StoreItemSchema.ts'
import { type StoreSearch, toSearchBody } from './toSearchBody.ts'

/** How a product is rated; the breakdown counts the reviews by their stars. */
export interface ReviewsSummary {
  totalReviews: number
  reviewsAverage: number
  ratingsBreakdown: Record<'one' | 'two' | 'three' | 'four' | 'five', number>
}

export interface Review {
  id: string
  posted: number
  rating: number | null
  review: string | null
  authorProfile?: ProductAnswer['authorProfile']
}

export type StoreList = RestEnvelope<StoreItem[]>

const { FREE, PAID, SUBSCRIPTION } = STOREFRONT_CONSTANTS.PRICE_TYPES
/** What a presentation can hold. */
const ADD_IN_TYPES = ['LESSON', 'ASSESSMENT', 'LEARNINGACTIVITY']

/** The marketplace screens' way to the back-end's store. */
export const StorefrontService = {
  ...OrderService,
  ...ModerationService,

  /** The types that the resource filter offers; a search without chosen types covers them all. */
  cachedObjectTypes: [] as readonly string[],

  // Asks for featured lessons directly, without `toSearchBody` or the cached types. Covers are
  // decoded in place, so the list returned is the one that was fetched.
  async getFeaturedLessons(pageNumber = 0, pageSize = 12): Promise<StoreList> {
    const list = await fetchList({ pageNumber, pageSize, filter: { objectTypes: ['LESSON'], featured: true } })
    await Promise.all((list.data ?? []).map(decodeCover))
    return list
  },

  // Takes the criteria by position and hands them on by name, so callers depend on the order of
  // the parameters. An argument left out stays undefined for `toSearchBody` to deal with.
  searchStorefront(
    objectTypes?: StoreSearch['objectTypes'],
    pageNumber?: number,
    pageSize?: number,
    searchString?: string | null,
    gradeLevels?: StoreSearch['gradeLevels'],
    subjects?: StoreSearch['subjects'],
    priceTypes?: StoreSearch['priceTypes'],
    languages?: StoreSearch['languages'],
    publisherTypes?: StoreSearch['publisherTypes'],
    ratings?: StoreSearch['ratings'],
    standards?: StoreSearch['standards'],
    authorId?: string | null,
    categoryObjectId?: string | null,
    isLearningPackSearch?: boolean,
  ): Promise<StoreList> {
    const chosen = { objectTypes, searchString, gradeLevels, subjects, priceTypes, languages, publisherTypes }
    const more = { pageNumber, pageSize, ratings, standards, authorId, categoryObjectId, isLearningPackSearch }
    return search({ ...chosen, ...more })
  },

  searchByAuthor: (authorId: string, pageNumber: number, pageSize: number): Promise<StoreList> =>
    search({ authorId, pageNumber, pageSize }),

  async getItemDetails(productId: string): Promise<ProductDetails> {
    const answer = await RestClient.get<ProductAnswer>({ url: `/store/product/${productId}/details` })
    // `decodeIfLesson` gives a promise for a lesson and a plain value for anything else; the async
    // method evens this out.
    return decodeIfLesson(toProductDetails(answer))
  },

  async getChildItemDetails(itemId: string): Promise<Omit<ProductDetails, 'priceType'>> {
    const answer = await RestClient.get<ProductAnswer>({ url: `/store/item/details/${itemId}` })
    // Taking `priceType` out here keeps the key from the result altogether, rather than leaving it
    // undefined.
    const { priceType: _, ...details } = toProductDetails(answer)
    return decodeIfLesson(details)
  },

  /** One of the questions that a product's preview shows. */
  getActivityDetails: (activityId: string) => RestClient.get<StudentQuestion>({ url: `/store/activity/${activityId}` }),

  // The paging parameters stand before the required `packId`, so a caller that wants their
  // defaults passes undefined for them.
  getChildrenOfBundle: (pageNumber = 0, pageSize = 12, packId: string): Promise<StoreList> =>
    search({ pageNumber, pageSize, categoryObjectId: packId, isLearningPackSearch: true }),

  // Looks reviews up by the object's id, where `findProductReviews` goes by the product's.
  findReviews(objectType: string | undefined, foundationObjectId: string, page = 0, pageSize = 20) {
    const url = `/store/${toReviewType(objectType)}/reviews/find`
    // The final true asks for the whole envelope, with the reviews in `data`; without it, as in
    // `getItemDetails`, the bare answer comes back.
    return RestClient.get<unknown[]>({ url, data: { foundationObjectId, page, pageSize } }, true)
  },

  findProductReviews(objectType: string | undefined, productId: string, page = 0, pageSize = 20) {
    const url = `/store/${toReviewType(objectType)}/product/reviews/find`
    return RestClient.get<Review[]>({ url, data: { productId, page, pageSize } }, true)
  },

  getReviewsSummary: (productId: string) =>
    RestClient.get<ReviewsSummary>({ url: `/store/product/${productId}/reviews/summary` }, true),

  updateAddReview(
    objectType?: string,
    foundationObjectId: string | null = null,
    rating: number | null = null,
    review: string | null = null,
  ): Promise<unknown> {
    // The null defaults matter here: `JSON.stringify` keeps a null field but drops an undefined
    // one, so the body has all three fields even when no rating or text was given.
    const data = JSON.stringify({ foundationObjectId, review, rating })
    return RestClient.handle({ url: `/social/${toReviewType(objectType)}/product/review`, data })
  },

  fixCardUrls,

  /** The options of the storefront's filters. Inside the presentation add-in only what a presentation can hold counts. */
  async initFilters(isKestrionBrowser = false): Promise<FilterLists> {
    // Answers are matched by position, so names and calls must keep the same order. If one call
    // fails the method rejects, and the cached types stay as they were.
    const [gradeLevels, subjects, objectTypes, languages, priceTypes] = await Promise.all([
      StorefrontService.findAllEducationLevels(),
      StorefrontService.findAllSubjects(),
      StorefrontService.getResourceTypes(isKestrionBrowser),
      refCodeService.getLanguages(),
      StorefrontService.getAllPriceTypes(),
    ])
    const lists = createFilterLists({ gradeLevels, subjects, objectTypes, languages, priceTypes })
    // From here on a search without chosen types sends these. After a call with
    // `isKestrionBrowser` that is the shortened list, until the filters are loaded again.
    StorefrontService.cachedObjectTypes = objectTypes
    return lists
  },

  /** A lesson's drive entry with its cards as they are drawn. */
  async decodeLesson<Entry extends { coverCard?: NewCard | null; cards?: NewCard[] }>(entry: Entry): Promise<Entry> {
    const decode = async (card: NewCard) => fixCardUrls(await decodeCard(card))
    // A missing or null cover or card list skips decoding, and the spread below then leaves the
    // entry's own value. The caller gets a shallow copy; the entry keeps its cards.
    const [coverCard, cards] = await Promise.all([
      entry.coverCard && decode(entry.coverCard),
      entry.cards && Promise.all(entry.cards.map(decode)),
    ])
    return { ...entry, ...(coverCard && { coverCard }), ...(cards && { cards }) }
  },

  async findAllEducationLevels() {
    const levels = await ReferenceDataService.reallyGetAllEducationLevels()
    return levels.map((level) => ({ ...level, title: level.name }))
  },

  findAllSubjects: ReferenceDataService.getAllSubjects,

  /** The types that something in the marketplace has. */
  async getResourceTypes(isKestrionBrowser = false): Promise<string[]> {
    const types = await RestClient.get<string[]>({ url: '/store/objectTypes' })
    return isKestrionBrowser ? types.filter((type) => ADD_IN_TYPES.includes(type)) : types
  },

  getAllPriceTypes: async () => [FREE, PAID, SUBSCRIPTION],

  // A subscription has to be paid for whatever its amount says. Otherwise an amount above 0
  // decides, and a missing price is taken as 0.
  isItemPaid: ({ price, priceType }: Pick<StoreItem, 'price' | 'priceType'>) =>
    priceType === SUBSCRIPTION || (price?.amount ?? 0) > 0,

  getProductCdnURL: ({ objectId = '' }: StoreItem) => AppConfig.getProductCdnURL({ objectId }),

  getProductThumbCdnURL: ({ objectId = '', thumbnailPath = '' }: StoreItem) =>
    AppConfig.getProductThumbCdnURL({ objectId, thumbnailPath }),
}

async function search(chosen: StoreSearch): Promise<StoreList> {
  // Read at each search, since `initFilters` may replace the list. While it is empty, undefined
  // goes to `toSearchBody` instead, so that it isn't taken for a choice of no types.
  const known = StorefrontService.cachedObjectTypes
  const list = await fetchList(toSearchBody(chosen, known.length ? known : undefined))
  await Promise.all((list.data ?? []).map(completeItem))
  return list
}

function fetchList(body: object): Promise<StoreList> {
  const request: RequestOptions = { url: '/store/list', data: JSON.stringify(body), schema: [StoreItemSchema] }
  return RestClient.handle<StoreItem[]>(request, true)
}

/**
 * Changes the item itself. Items of other types, and lessons without a cover, are left as they
 * are.
 */
async function decodeCover(item: StoreItem): Promise<void> {
  if (item.objectType === 'LESSON' && item.coverCard) item.coverCard = fixCardUrls(await decodeCard(item.coverCard))
}

async function completeItem(item: StoreItem): Promise<void> {
  if (item.thumbnailResourceId) item.thumbnailResourceUrl = thumbnailAddress(item.thumbnailResourceId)
  // Metadata that comes as text is replaced by the parsed object, with the background's resource
  // id turned into an address; an object is left alone. Text that isn't valid JSON makes this
  // reject, and the whole search with it, through `Promise.all`.
  if (typeof item.learningActivityMetadata === 'string') {
    const metadata: ActivityMetadata = JSON.parse(item.learningActivityMetadata)
    if (metadata.customBackground) metadata.customBackground = thumbnailAddress(metadata.customBackground)
    item.learningActivityMetadata = metadata
  }
  await decodeCover(item)
}

function decodeIfLesson<Details extends { objectType?: string; coverCard?: NewCard | null }>(
  details: Details,
): Details | Promise<Details> {
  return details.objectType === 'LESSON' ? StorefrontService.decodeLesson(details) : details
}

/** Only some kinds of item have reviews of their own; the others are plain resources. */
function toReviewType(objectType = ''): string {
  // The comparison is case-sensitive. A type that isn't in the list puts RESOURCE into the
  // request's path.
  return DRIVE_CONSTANTS.SOCIABLE_OBJECT_TYPES.includes(objectType) ? objectType : 'RESOURCE'
}
