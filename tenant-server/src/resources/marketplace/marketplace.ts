import { z } from 'zod'
import { type PagePlace, page } from '../../http/envelope.ts'
import { line } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { findObjectTypes, findProduct, findProducts, type ProductRow, type ProductSearch } from './products.ts'
import { toProductDetails, toPublicProfile, toReviewSummary, toStoreItem } from './records.ts'
import { countRatings, findReviews, saveReview } from './reviews.ts'

const LARGEST_PAGE = 100

const FILTER = {
  objectTypes: z.array(line).max(1000).optional(),
  featured: z.boolean().optional(),
  subjects: z.array(line).max(1000).optional(),
  gradeLevels: z.array(line).max(1000).optional(),
  languages: z.array(line).max(1000).optional(),
  learningStandardItems: z.array(line).max(1000).optional(),
  authorId: line.optional(),
  marketplacePublishTypes: z.array(line).max(1000).optional(),
  publisherType: line.optional(),
  reviewsAverage: z.number().optional(),
}

/** Teaching resources that teachers and publishers offer to everybody. */
export const marketplace = resource({
  'POST /store/list': {
    access: 'public',
    body: {
      pageNumber: z.number().optional(),
      pageSize: z.number().optional(),
      searchString: z.string().max(20_000).optional(),
      categoryObjectId: line.optional(),
      filter: z.object(FILTER).default({}),
    },
    answer: ({ db, body }) => {
      const place = toPlace(body.pageNumber, body.pageSize ?? 12)
      const { rows, total } = findProducts(db, toSearch(db, body, body.filter), place)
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
    query: { foundationObjectId: line, page: z.number().optional(), pageSize: z.number().optional() },
    answer: ({ db, query }) =>
      listReviews(db, known(findProduct(db, 'object_id', query.foundationObjectId)), query.page, query.pageSize),
  },
  'GET /store/:type/product/reviews/find': {
    access: 'public',
    query: { productId: line, page: z.number().optional(), pageSize: z.number().optional() },
    answer: ({ db, query }) =>
      listReviews(db, known(findProduct(db, 'id', query.productId)), query.page, query.pageSize),
  },
  /** A user has one review of a product, which a later one replaces. */
  'POST /social/:type/product/review': {
    access: 'staff',
    body: {
      foundationObjectId: line,
      review: z.string().max(10_000).optional(),
      rating: z.number().min(1).max(5).optional(),
    },
    answer: ({ db, user, now, body: { foundationObjectId, review = null, rating = null } }) => {
      const product = known(findProduct(db, 'object_id', foundationObjectId))
      saveReview(db, { productId: product.id, accountId: user.id, rating, review, now })
      return { foundationObjectId, rating, review }
    },
  },
})

function toSearch(
  db: Store,
  body: { searchString?: string; categoryObjectId?: string },
  filter: Read<typeof FILTER>,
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
