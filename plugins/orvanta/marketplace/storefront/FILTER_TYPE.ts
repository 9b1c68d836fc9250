/** The storefront's filters: they tag options, key the chosen ones and stand in the page's address. */
export const FILTER_TYPE = {
  PRICE: 'priceTypes',
  PUBLISHER: 'publisherTypes',
  LANGUAGE: 'languages',
  GRADE: 'gradeLevels',
  SUBJECT: 'subjects',
  RESOURCE: 'resourceTypes',
  RATING: 'ratings',
  STANDARDS: 'standards',
} as const

export type FilterType = (typeof FILTER_TYPE)[keyof typeof FILTER_TYPE]
