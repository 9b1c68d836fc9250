/*
 * Shows a page of storefront results and remembers the place in them across visits. The filters in
 * force, written as JSON, are the key of a search; the module-wide `lastSearch` keeps that key
 * with the page and the product clicked last. Mounted again under the same key, the list starts on
 * that page and marks that product; under another key it starts on page 0 with no mark.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { productRoute } from '../product/addresses.ts'
import { FilterTagsList } from './FilterTagsList.tsx'
import { lastSearch } from './lastSearch.ts'
import { StorefrontItemList } from './StorefrontItemList.tsx'
import type { StorefrontStore } from './StorefrontStore.ts'

interface ProductListProps {
  store: StorefrontStore
  onPaginationDidClick: () => unknown
  /** Read by the layout around it. */
  layoutRole?: string
}

/** What the storefront has found, below the filters that it was found by. */
export const ProductList = observer(function ProductList({ store, onPaginationDidClick }: ProductListProps) {
  const { featured, oneResult, results } = lang.storefront.productList
  const { emptyHeaderTxt, emptyDescriptionTxt } = lang.user.editAccount.publishedItem
  const searchKey = JSON.stringify(store.filterRecord)
  // `lastSearch` is read for this at mount only, so a later click doesn't move the mark while the
  // list is on screen.
  const [lastProduct, setLastProduct] = useState(lastSearch.searchKey === searchKey ? lastSearch.productId : '')
  const nothingPublished = (
    <EmptyState
      wrapperCls="p-icon-shopping-cart"
      title={emptyHeaderTxt}
      description={UserStore.isStaff() ? emptyDescriptionTxt : ''}
    />
  )
  const countOf = (total: number) => (total === 1 ? oneResult : stringFormat(results, total))
  const fetchPage = (page: number, pageSize: number) => {
    // The key is stored together with the page, since a page number means something only for the
    // search it was counted in.
    Object.assign(lastSearch, { searchKey, page })
    return store.fetchStoreData(page, pageSize)
  }
  return (
    <div className="ov-storefront-results">
      {store.filterRecord && (
        <FilterTagsList
          tagsToShow={store.criteria.choices}
          allPossibleTags={store.allFilterNames ?? {}}
          onTagDidClick={store.handleFilterDidClick}
          onFilterReset={store.handleFilterReset}
        />
      )}
      <StorefrontItemList
        dataService={fetchPage}
        searchKey={searchKey}
        firstPage={lastSearch.searchKey === searchKey ? lastSearch.page : 0}
        heading={store.hasSearchCriteria ? countOf : () => featured}
        empty={store.hasSearchCriteria ? undefined : nothingPublished}
        lastProduct={lastProduct}
        onItemClick={(productId) => {
          lastSearch.productId = productId
          AppRouter.navigate(productRoute(productId))
        }}
        onPaginationDidClick={() => {
          // The mark belongs to the return visit, so turning a page ends it.
          setLastProduct('')
          onPaginationDidClick()
        }}
      />
    </div>
  )
})
