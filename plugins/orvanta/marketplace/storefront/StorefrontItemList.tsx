import { lang } from '#foundation/locale/lang.ts'
import './product-grid.css'
import { type ReactNode, useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { Pagination } from '#ui-kit/elements/lists/Pagination.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { ProductListEmptyContainer } from '#ui-kit/elements/states/ProductListEmptyContainer.tsx'
import { LazyProductGridItem } from './ProductGridItem.tsx'
import type { StoreList } from './StorefrontService.ts'
import type { StoreItem } from './StoreItemSchema.ts'

const PAGE_SIZE = 12

export interface StorefrontItemListProps {
  dataService: (pageNumber: number, pageSize: number) => Promise<StoreList>
  /** Names what is listed. With another one the list begins again, and late answers for the last are dropped. */
  searchKey?: string
  /** Counted from 0. */
  firstPage?: number
  /** The one that the user comes back from. */
  lastProduct?: string
  /** What stands above a list of so many items. */
  heading?: (total: number) => string
  /** Stands in the place of a list without items. */
  empty?: ReactNode
  showWithoutScrolling?: boolean
  hidePricingAndReviews?: boolean
  /** Without it a card leads to its product. */
  onItemClick?: (productId: string, item: StoreItem) => unknown
  onPaginationDidClick?: (pageNumber: number) => unknown
}

/** Products as cards, a page at a time. */
export function StorefrontItemList(props: StorefrontItemListProps) {
  const { dataService, searchKey = '', firstPage = 0, heading, empty, onItemClick, onPaginationDidClick } = props
  const [place, setPlace] = useState({ searchKey, page: firstPage })
  if (place.searchKey !== searchKey) setPlace({ searchKey, page: 0 })
  const { value, hasFailed, reload } = useLoaded(`${place.page} ${searchKey}`, () => dataService(place.page, PAGE_SIZE))
  // The last page stays while the next is on its way.
  const [shown, setShown] = useState(value)
  if (value && value !== shown) setShown(value)
  if (hasFailed) return <ListFailure title={lang.storefront.productList.loadFailed} onRetry={reload} />

  const { data: items = [], totalElements = items.length, totalPages = 1 } = shown ?? {}
  const handlePageClick = (page: number) => {
    setPlace({ searchKey, page })
    onPaginationDidClick?.(page)
  }
  return (
    <div className="ov-product-list ov-stack" aria-busy={!value}>
      {heading && <h2 aria-live="polite">{value ? heading(totalElements) : '\u00a0'}</h2>}
      {shown && items.length === 0 && (empty ?? <ProductListEmptyContainer wrapperCls="empty-state p-icon-search" />)}
      <ul className="ov-product-list__grid">
        {!shown && [0, 1, 2].map((index) => <li key={index} className="product-grid-item-ct ov-skeleton" />)}
        {items.map((item) => (
          <LazyProductGridItem
            key={item.id}
            item={item}
            isReturnedTo={item.productId === props.lastProduct}
            showWithoutScrolling={props.showWithoutScrolling}
            hidePricingAndReviews={props.hidePricingAndReviews}
            onItemDidClick={onItemClick && (() => onItemClick(item.productId ?? '', item))}
          />
        ))}
      </ul>
      {totalPages > 1 && (
        <Pagination totalPages={totalPages} currentPage={place.page + 1} onPageClick={handlePageClick} />
      )}
    </div>
  )
}
