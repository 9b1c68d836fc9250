import type { Size } from '#foundation/utils/geometry.ts'

export const PAGING = {
  /** One read of everything. */
  ALL: 'all',
  /** Further pages as the user scrolls. */
  SCROLL: 'scroll',
  /** Page buttons; each page replaces the one before. */
  NAVIGATION: 'navigation',
  /** A button between the first page and everything. */
  MIN_MAX: 'min-max',
  /** A button that adds the next page. */
  INCREMENT: 'increment',
} as const

export type PagingType = (typeof PAGING)[keyof typeof PAGING]

export interface Paging {
  type: PagingType
  pageSize?: number
  /** How many records an unfolded list shows. */
  max?: number
  /** The page read first. */
  page?: number
}

export const LARGEST_PAGE = 50

export const PAGE_SIZES: Partial<Record<PagingType, number>> = {
  [PAGING.NAVIGATION]: 20,
  [PAGING.MIN_MAX]: 5,
  [PAGING.INCREMENT]: 10,
}

const UNKNOWN_ROW_HEIGHT = 40

/** The paging after a wish; what the wish leaves open stays as it was, and no page is too large. */
export function changePaging(paging: Paging, wish: PagingType | Partial<Paging>): Paging {
  const { type, pageSize = paging.pageSize, max = paging.max } = typeof wish === 'string' ? { type: wish } : wish
  if (!type || !Object.values(PAGING).includes(type)) return paging
  return {
    ...paging,
    type,
    pageSize: pageSize && Math.min(pageSize, PAGE_SIZES[type] ?? LARGEST_PAGE),
    max: max && Math.min(max, LARGEST_PAGE),
  }
}

/** How many columns the screen shows and how many records fill a page of it, with a reserve where pages are added. */
export function measurePage(row: Size, screen: Size, type: PagingType): { columns: number; pageSize: number } {
  const columns = Math.max(1, Math.floor(screen.width / (row.width || screen.width || 1)))
  const rows = Math.floor(screen.height / (row.height || UNKNOWN_ROW_HEIGHT))
  const visible = Math.min(PAGE_SIZES[type] ?? LARGEST_PAGE, Math.max(1, columns * rows))
  return { columns, pageSize: type === PAGING.NAVIGATION ? visible : Math.min(LARGEST_PAGE, visible * 2) }
}
