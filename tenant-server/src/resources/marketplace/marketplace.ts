import { type PagePlace, page } from '../../http/envelope.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { readShape, type Shaped } from '../../http/shape.ts'
import type { Store } from '../../store/Store.ts'
import { findObjectTypes, findProduct, findProducts, type ProductRow, type ProductSearch } from './products.ts'
import { toProductDetails, toPublicProfile, toReviewSummary, toStoreItem } from './records.ts'
import { countRatings, findReviews, saveReview } from './reviews.ts'

const LARGEST_PAGE = 100

const FILTER = {
  objectTypes: 'texts?',
  featured: 'flag?',
  subjects: 'texts?',
  gradeLevels: 'texts?',
  languages: 'texts?',
  learningStandardItems: 'texts?',
  authorId: 'text?',
  marketplacePublishTypes: 'texts?',
  publisherType: 'text?',
  reviewsAverage: 'number?',
} as const

/** Teaching resources that teachers and publishers offer to everybody. */
export const marketplace = resource({
  'POST /store/list': {
    access: 'public',
    body: {
      pageNumber: 'number?',
      pageSize: 'number?',
      searchString: 'text?',
      categoryObjectId: 'text?',
      filter: 'record?',
    },
    answer: ({ db, body }) => {
      const place = toPlace(body.pageNumber, body.pageSize ?? 12)
      const filter = readShape(FILTER, body.filter) as Shaped<typeof FILTER>
      const { rows, total } = findProducts(db, toSearch(db, body, filter), place)
      return page(rows.map(toStoreItem), place, total)
    },
  },
  /** Filters offer only types that something has. */
  'GET /store/objectTypes': { access: 'public', answer: ({ db }) => findObjectTypes(db) },
  'GET /store/product/:id/details': {
    access: 'public',
    answer: ({ db, params }) => toProductDetails(db, known(findProduct(db, 'id', params.id))),
  },
  'GET /store/product/:id/reviews/summary': {
    access: 'public',
    answer: ({ db, params }) => {
      const product = known(findProduct(db, 'id', params.id))
      return { ...toReviewSummary(product), ratingsBreakdown: countRatings(db, product.id) }
    },
  },
  'GET /store/item/details/:id': {
    access: 'public',
    answer: ({ db, params }) => toProductDetails(db, known(findProduct(db, 'object_id', params.id))),
  },
  'GET /store/:type/reviews/find': {
    access: 'public',
    query: { foundationObjectId: 'text', page: 'number?', pageSize: 'number?' },
    answer: ({ db, query }) =>
      listReviews(db, known(findProduct(db, 'object_id', query.foundationObjectId)), query.page, query.pageSize),
  },
  'GET /store/:type/product/reviews/find': {
    access: 'public',
    query: { productId: 'text', page: 'number?', pageSize: 'number?' },
    answer: ({ db, query }) =>
      listReviews(db, known(findProduct(db, 'id', query.productId)), query.page, query.pageSize),
  },
  /** A user has one review of a product, which a later one replaces. */
  'POST /social/:type/product/review': {
    access: 'staff',
    body: { foundationObjectId: 'text', review: 'text?', rating: 'number?' },
    answer: ({ db, user, now, body: { foundationObjectId, review = null, rating = null } }) => {
      const product = known(findProduct(db, 'object_id', foundationObjectId))
      if (rating !== null && !(rating >= 1 && rating <= 5)) throw refusal(400, 'error.invalid.request').at('rating')
      saveReview(db, { productId: product.id, accountId: user.id, rating, review, now })
      return { foundationObjectId, rating, review }
    },
  },
})

function toSearch(
  db: Store,
  body: { searchString?: string; categoryObjectId?: string },
  filter: Shaped<typeof FILTER>,
): ProductSearch {
  const { subjects = [], gradeLevels = [], languages = [], learningStandardItems = [] } = filter
  const { objectTypes = [], marketplacePublishTypes: priceTypes = [], publisherType } = filter
  return {
    words: body.searchString ?? '',
    objectTypes,
    priceTypes: priceTypes.includes('ALL') ? [] : priceTypes,
    publisherType: publisherType === 'ALL' ? undefined : publisherType,
    authorId: filter.authorId,
    tags: [subjects, gradeLevels, languages, learningStandardItems],
    lowestRating: filter.reviewsAverage,
    featured: filter.featured ?? false,
    packId: body.categoryObjectId ? known(findProduct(db, 'object_id', body.categoryObjectId)).id : null,
  }
}

function listReviews(db: Store, { id, reviews: total }: ProductRow, pageNumber?: number, pageSize = 20) {
  const place = toPlace(pageNumber, pageSize)
  const reviews = findReviews(db, id, place).map(({ account_id, ...review }) => ({
    id: account_id,
    ...review,
    authorProfile: toPublicProfile(db, account_id),
  }))
  return page(reviews, place, total)
}

function toPlace(pageNumber = 0, pageSize: number): PagePlace {
  const whole = (value: number, least: number, most: number) => Math.min(most, Math.max(least, Math.floor(value)))
  return { pageNumber: whole(pageNumber, 0, 1e6), pageSize: whole(pageSize, 1, LARGEST_PAGE) }
}

function known(product: ProductRow | undefined): ProductRow {
  if (!product) throw refusal(400, 'error.product.not.found')
  return product
}
