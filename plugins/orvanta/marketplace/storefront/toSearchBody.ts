import { STOREFRONT_CONSTANTS } from './STOREFRONT_CONSTANTS.ts'

type Ids = readonly string[] | null

/** What a visitor has chosen; lists hold option ids, and a filter that isn't offered has none. */
export interface StoreSearch {
  objectTypes?: Ids
  pageNumber?: number
  pageSize?: number
  searchString?: string | null
  gradeLevels?: Ids
  subjects?: Ids
  priceTypes?: Ids
  languages?: Ids
  publisherTypes?: Ids
  ratings?: readonly number[] | null
  standards?: Ids
  authorId?: string | null
  categoryObjectId?: string | null
  isLearningPackSearch?: boolean
}

const ALL = 'ALL'
const PRICE_TYPE_COUNT = Object.keys(STOREFRONT_CONSTANTS.PRICE_TYPES).length

/** A search as the store understands it. Without chosen types it covers the given ones. */
export function toSearchBody(search: StoreSearch, allObjectTypes?: readonly string[]) {
  const { pageNumber = 0, pageSize = 12, categoryObjectId = null, isLearningPackSearch = false } = search
  const { priceTypes, publisherTypes, ratings, authorId } = search
  const filter = {
    objectTypes: filled(search.objectTypes) ?? allObjectTypes,
    subjects: filled(search.subjects),
    gradeLevels: filled(search.gradeLevels),
    languages: filled(search.languages),
    authorId: authorId || undefined,
    marketplacePublishTypes: priceTypes && (isSome(priceTypes, PRICE_TYPE_COUNT) ? priceTypes : [ALL]),
    publisherType: publisherTypes && (publisherTypes.length === 1 ? publisherTypes[0] : ALL),
    // Half a star less, as averages are shown rounded.
    ...(ratings?.length ? { includeReview: true, reviewsAverage: Math.max(...ratings) - 0.5 } : {}),
    learningStandardItems: filled(search.standards),
  }
  return {
    pageNumber,
    pageSize,
    isLearningPackSearch,
    categoryObjectId,
    filter: Object.fromEntries(Object.entries(filter).filter(([, value]) => value !== undefined && value !== null)),
    ...(search.searchString ? { searchString: search.searchString } : {}),
  }
}

const filled = (ids?: Ids) => (ids?.length ? ids : undefined)
const isSome = (ids: readonly string[], all: number) => ids.length > 0 && ids.length < all
