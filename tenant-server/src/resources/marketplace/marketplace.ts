/*
 * Answers the marketplace's requests: listing products, showing a product or one item inside it,
 * sharing it by mail and reviewing it. Some routes take a product's id and go straight to
 * requireProduct. The others take the id of an item, and requireItem first finds the entry and
 * then its product. What is found goes through the converters of records.ts, or is cut into pages,
 * before it leaves. Looking is open to the public, while sharing and reviewing ask for staff
 * access.
 */
import { z } from 'zod'
import { cutTowers } from '#foundation/richText/cutTowers.ts'
import { LONGEST_REVIEW } from '../../../contract/marketplace.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { page } from '../../http/envelope.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, selectPage, slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { findQuestion } from '../assessments/questionRecords.ts'
import { CoverRoom } from '../drive/core/CoverRoom.ts'
import { type Entry, isContainer, type Reader } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { listChildren } from '../drive/core/listChildren.ts'
import { mailLink, SHARE_FIELDS } from '../drive/shareByMail.ts'
import { countUse, findProductOf, type Product } from './products.ts'
import { toProductDetails, toPublicProfile, toReviewSummary, toStoreItem } from './records.ts'
import { countRatings, saveReview } from './reviews.ts'
import { isAuthor, requireProduct } from './rights.ts'
import { findObjectTypes, type ProductSearch, searchProducts } from './searchProducts.ts'
import { showContent } from './showContent.ts'

/**
 * A list that is left out stays undefined here, and toSearch makes it an empty one.
 */
const ids = z.array(line).max(1000).optional()
const FILTER = {
  objectTypes: ids,
  featured: z.boolean().optional(),
  subjects: ids,
  gradeLevels: ids,
  languages: ids,
  learningStandardItems: ids,
  authorId: line.optional(),
  marketplacePublishTypes: ids,
  publisherType: line.optional(),
  reviewsAverage: z.number().optional(),
}
/** Who isn't signed in can ask, too. */
const pageSize = pageQuery.pageSize.transform((size) => Math.min(size, 100))
/**
 * These queries call the page number "page", unlike the body of the store list, so listReviews
 * renames it for selectPage.
 */
const REVIEW_PAGE = { page: pageQuery.pageNumber, pageSize }

/** Teaching resources that teachers and publishers offer to everybody: finding them, looking into them, judging them. */
export const marketplace = resource({
  'POST /store/list': {
    access: 'public',
    body: {
      pageNumber: pageQuery.pageNumber,
      pageSize,
      searchString: z.string().max(20_000).default(''),
      /** Lists what this pack holds, in the place of the whole marketplace. */
      categoryObjectId: line.optional(),
      filter: z.object(FILTER).default({}),
    },
    // Has two sources: the members of one pack, which are collected in memory and then cut into a
    // page, or a search that gets the page's place and returns its rows with the total.
    answer: (call) => {
      const { searchString, categoryObjectId, filter, ...place } = call.body
      const covers = new CoverRoom()
      if (categoryObjectId) {
        // The pack's product goes to toStoreItem with each member, as the members are offered
        // through that product.
        const { product, entry } = requireItem(call, categoryObjectId)
        // Several units may use one lesson.
        const members = new Map(membersOf(call.db, entry).map((member) => [member.objectId, member]))
        // Duplicates have to go before the page is cut, or one lesson could turn up on two pages.
        // The map keeps the place where an id first came up: lessons A, B, A are listed as A, B.
        return slicePage([...members.values()], place, {
          toWire: (member) => toStoreItem(call, product, covers, member),
        })
      }
      // What is left of the body after the named fields is the place, that is pageNumber and
      // pageSize.
      const { rows, total } = searchProducts(call.db, toSearch(searchString, filter), place)
      const items = rows.map((product) => toStoreItem(call, product, covers))
      return page(items, place, total)
    },
  },
  /** Filters offer only types that something has. */
  'GET /store/objectTypes': { access: 'public', answer: ({ db }) => findObjectTypes(db) },
  'GET /store/product/:id/details': {
    access: 'public',
    answer: (call) => {
      const product = requireProduct(call, call.params.id)
      // Authors who look at their own product don't raise its views.
      if (isAuthor(call.user, product)) return toProductDetails(call, product)
      countUse(call.db, product, 'views')
      // The product was read before the view was counted, so the answer adds this view itself:
      // with 7 read, the visitor sees 8.
      return toProductDetails(call, { ...product, views: product.views + 1 })
    },
  },
  'GET /store/item/details/:id': {
    access: 'public',
    answer: (call) => {
      // The id may be that of a member, whose own entry is then shown with the product it belongs
      // to. No view is counted here, unlike in the route for a whole product.
      const { product, entry } = requireItem(call, call.params.id)
      return toProductDetails(call, product, entry)
    },
  },
  /** One of the questions that a product's preview shows. */
  'GET /store/activity/:id': {
    access: 'public',
    answer: (call) => {
      const { entry } = requireItem(call, findQuestion(call.db, call.params.id)?.assessmentId ?? '')
      const content = showContent(call, entry)
      const sections = ('assessmentSections' in content && content.assessmentSections) || []
      // The question is taken from what showContent gives this caller, not from the record that
      // findQuestion has found. So a question that isn't in the shown content is refused, even
      // though it exists.
      const question = sections.flatMap(({ activities }) => activities).find(({ id }) => id === call.params.id)
      // Content without assessment sections ends here as well, as its list of activities is empty.
      if (!question) throw refusal(403, MESSAGE_KEYS.accessDenied)
      return question
    },
  },
  'POST /store/product/share/email': {
    access: 'staff',
    body: { productId: id, ...SHARE_FIELDS },
    answer: (call) => {
      const product = requireProduct(call, call.body.productId)
      return mailLink(call, { name: product.name, route: `product/itemId=${product.id}` }, call.body)
    },
  },
  'GET /store/product/:id/reviews/summary': {
    access: 'public',
    answer: (call) => {
      const product = requireProduct(call, call.params.id)
      // The breakdown is counted from the product's reviews at each request, and is added to the
      // summary made from the product's record.
      return { ...toReviewSummary(product), ratingsBreakdown: countRatings(call.db, product.id) }
    },
  },
  'GET /store/:type/reviews/find': {
    access: 'public',
    query: { foundationObjectId: line, ...REVIEW_PAGE },
    // Reviews belong to the product, so the id of a lesson in a pack lists the reviews of the
    // whole pack.
    answer: (call) => listReviews(call.db, requireItem(call, call.query.foundationObjectId).product, call.query),
  },
  'GET /store/:type/product/reviews/find': {
    access: 'public',
    query: { productId: line, ...REVIEW_PAGE },
    answer: (call) => listReviews(call.db, requireProduct(call, call.query.productId), call.query),
  },
  /** A user has one review of a product, which a later one replaces. */
  'POST /social/:type/product/review': {
    access: 'staff',
    body: {
      foundationObjectId: line,
      review: z.string().overwrite(cutTowers).max(LONGEST_REVIEW).optional(),
      rating: z.number().int().min(1).max(5),
    },
    answer: (call) => {
      // A rating may come without words. The review is then null, both for saveReview and in the
      // answer.
      const { foundationObjectId, review = null, rating } = call.body
      const { product } = requireItem(call, foundationObjectId)
      // Nobody can rate a product of their own. This has to come before saveReview.
      if (isAuthor(call.user, product)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      saveReview(call.db, { productId: product.id, accountId: call.user.id, rating, review, now: call.now })
      return { foundationObjectId, rating, review }
    },
  },
  'GET /properties/download/url/desktop': {
    access: 'public',
    // Without a configured link the answer is an empty object, not an error.
    answer: ({ settings }) => settings.downloadLinks?.desktop ?? {},
  },
  'GET /properties/download/url/powerpoint': {
    access: 'public',
    answer: ({ settings }) => settings.downloadLinks?.powerpoint ?? {},
  },
})

/** A frozen entry or one of its members, by either of its ids, with its product. */
function requireItem(reader: Reader, id: string): { product: Product; entry: Entry } {
  const entry = findEntry(reader.db, id)
  // The entry may be undefined until requireProduct has accepted its product. The assertion on the
  // entry relies on requireProduct throwing when there is none, so the product has to be asked for
  // first.
  return { product: requireProduct(reader, findProductOf(reader.db, entry)), entry: entry! }
}

/** Those of a course are the members of its units. */
function membersOf(db: Store, container: Entry): Entry[] {
  // Containers are replaced by what they hold, at any depth, but an assignment stays whole. A
  // course with a unit of lesson L and assignment A gives L and A, without the unit. An empty unit
  // adds nothing.
  return listChildren(db, container).flatMap((member) =>
    isContainer(member) && member.objectType !== 'ASSIGNMENT' ? membersOf(db, member) : member,
  )
}

/**
 * Turns the filter of the request into the terms of searchProducts, where an empty list or
 * undefined stands for a filter that wasn't set.
 */
function toSearch(words: string, filter: Read<typeof FILTER>): ProductSearch {
  const { subjects = [], gradeLevels = [], languages = [], learningStandardItems = [] } = filter
  const { objectTypes = [], marketplacePublishTypes: priceTypes = [], publisherType } = filter
  // "ALL" lifts a restriction, even beside other values: the publish types "ALL" and "X" become an
  // empty list. The four kinds of tags stay separate lists, so that the search can tell them
  // apart.
  return {
    words,
    objectTypes,
    priceTypes: priceTypes.includes('ALL') ? [] : priceTypes,
    publisherType: publisherType === 'ALL' ? undefined : publisherType,
    authorId: filter.authorId,
    tags: [learningStandardItems, subjects, gradeLevels, languages],
    lowestRating: filter.reviewsAverage,
    featured: filter.featured ?? false,
  }
}

/** The newest first. */
function listReviews(db: Store, { id }: Product, { page: pageNumber, pageSize }: Read<typeof REVIEW_PAGE>) {
  // The id of a row is the account of the reviewer, not a number of the review. That is why it can
  // go to toPublicProfile below. It is still unique in the list, as an account has one review of a
  // product.
  return selectPage<{ id: string }>(
    db,
    { pageNumber, pageSize },
    {
      sql: 'SELECT account_id AS id, rating, review, written_at AS posted FROM product_review WHERE product_id = ?',
      values: [id],
      sorts: { posted: 'written_at' },
      direction: 'DESC',
      toWire: (review) => ({ ...review, authorProfile: toPublicProfile(db, review.id) }),
    },
  )
}
