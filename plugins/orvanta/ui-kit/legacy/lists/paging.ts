export const PAGING = {
  /** One read of everything, of which a list with a page size shows that many. */
  ALL: 'all',
  /** Further pages as the user scrolls. */
  SCROLL: 'scroll',
} as const

export interface Paging {
  type: (typeof PAGING)[keyof typeof PAGING]
  pageSize?: number
}
