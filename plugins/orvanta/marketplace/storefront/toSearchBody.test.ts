/*
 * Checks how `toSearchBody` turns a visitor's choices into a request: which filters are left out,
 * when a choice counts as all, and which fields stand beside the filter.
 */
import { expect, test } from 'vitest'
import { type StoreSearch, toSearchBody } from './toSearchBody.ts'

const known = ['LESSON', 'PDF']
/**
 * The defaults expected in each request of the table.
 */
const bare = { pageNumber: 0, pageSize: 12, isLearningPackSearch: false, categoryObjectId: null }
const none = { subjects: [], gradeLevels: [], languages: [], ratings: [], standards: [], objectTypes: [] }

// The columns are a name, the search, the expected filter and, where needed, the fields that
// differ from `bare`. Choosing all three prices gives the same "ALL" as choosing none.
test.each<[string, StoreSearch, object, object?]>([
  ['nothing chosen', {}, { objectTypes: known }],
  [
    'every filter offered, none used',
    { ...none, priceTypes: [], publisherTypes: [], searchString: '' },
    { objectTypes: known, marketplacePublishTypes: ['ALL'], publisherType: 'ALL' },
  ],
  [
    'some prices, one kind of publisher',
    { priceTypes: ['FREE', 'PAID'], publisherTypes: ['PUBLISHERS'], objectTypes: ['PDF'] },
    { objectTypes: ['PDF'], marketplacePublishTypes: ['FREE', 'PAID'], publisherType: 'PUBLISHERS' },
  ],
  [
    'all prices, both kinds of publisher',
    { priceTypes: ['FREE', 'PAID', 'SUBSCRIPTION'], publisherTypes: ['TEACHERS', 'PUBLISHERS'] },
    { objectTypes: known, marketplacePublishTypes: ['ALL'], publisherType: 'ALL' },
  ],
  ['a rating', { ratings: [1] }, { objectTypes: known, includeReview: true, reviewsAverage: 0.5 }],
  [
    'the content of a learning pack, by words',
    { categoryObjectId: 'pack', isLearningPackSearch: true, searchString: 'tide', standards: ['s1'] },
    { objectTypes: known, learningStandardItems: ['s1'] },
    { categoryObjectId: 'pack', isLearningPackSearch: true, searchString: 'tide' },
  ],
])('%s', (_, search, filter, beside = {}) => {
  // The strict comparison also fails on keys that hold undefined, so unused filters must be
  // absent.
  expect(toSearchBody(search, known)).toStrictEqual({ ...bare, ...beside, filter })
})

test('before the filters are known, a search names no types', () => {
  expect(toSearchBody({}).filter).toStrictEqual({})
})
