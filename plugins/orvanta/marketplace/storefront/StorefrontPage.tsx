/*
 * Lays out the storefront and connects its parts to one `StorefrontStore`, which holds the state.
 * Searches and filter clicks go to the store's handlers, and the page, as a MobX observer, renders
 * again when a value it has read changes. Filters and results wait until the store has
 * `allFilterNames`; a failure shows a retry that runs `initFilters`. The store's methods are
 * passed on as bare functions, so they must work without being called on the store.
 */
import './storefront.css'
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { PageMetadata } from '#foundation/routing/PageMetadata.tsx'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { ThreeColumnLayout } from '#ui-kit/layout/ThreeColumnLayout.tsx'
import { ProductList } from './ProductList.tsx'
import { SearchFilters } from './SearchFilters.tsx'
import { StorefrontSearchBox } from './StorefrontSearchBox.tsx'
import type { StorefrontStandardsSearchProps } from './StorefrontStandardsSearch.tsx'
import type { StorefrontStore } from './StorefrontStore.ts'

/**
 * Given as `layoutRole` to the layout's children, which declare the prop but don't use it
 * themselves.
 */
const { SECONDARY, TERTIARY } = ThreeColumnLayout.LAYOUT
/**
 * Loaded on demand. The other import from that module is a type only, which doesn't pull its code
 * into this one.
 */
const loadStandardsSearch = () => import('./StorefrontStandardsSearch.tsx')
/**
 * Serves both the filter column's toggle and page turns, so a new page of results is seen from its
 * top.
 */
const handleFilterDidClose = () => window.scrollTo(0, 0)

/** The search, the filters and what they find; or in their place the search of standards. */
export const StorefrontPage = observer(function StorefrontPage({ store }: { store: StorefrontStore }) {
  const texts = lang.storefront
  const { title, description } = lang.core.pageMetadata.storefront.storefrontHome
  // Replaces the whole page, so the product list unmounts meanwhile, and `lastSearch` lets it find
  // its page again. Any hook added to this component has to stand above this return.
  if (store.standardsSearchIsVisible) {
    const props: StorefrontStandardsSearchProps = {
      standards: store.chosenStandards,
      onStandardsSearchSubmit: store.handleStandardsSearchDidSubmit,
      onStandardsSearchCancel: store.toggleStandardsSearch,
    }
    return <Bundle load={loadStandardsSearch} props={props} />
  }
  const tags = [
    { name: 'title', content: title },
    { name: 'description', content: description },
  ]
  return (
    <div id="marketplace-component" className="marketplace internal">
      <PageMetadata tags={tags} />
      <header className="ov-market-header">
        <h1>{texts.title}</h1>
        <StorefrontSearchBox
          searchString={store.searchString}
          onSearchDidChange={store.handleSearchDidChange}
          onSearchButtonDidClick={store.handleSearchButtonClicked}
          onStandardsSearchButtonDidClick={AppConfig.hasStandards() ? store.toggleStandardsSearch : undefined}
        />
      </header>
      {store.hasFailed && <ListFailure title={lang.storefront.productList.loadFailed} onRetry={store.initFilters} />}
      {store.allFilterNames && (
        <ThreeColumnLayout
          wrapperCls="storefront-component"
          leftColTriggerIcon="p-icon-chevron-left"
          leftColTriggerText={texts.layout.showFilters}
          leftColTriggerTextAlt={texts.layout.hideFilters}
          promiseTertiaryDidToggle={handleFilterDidClose}
        >
          <SearchFilters
            layoutRole={TERTIARY}
            title={texts.searchFilters.refineByHeader}
            filterData={store.filterData}
            onFilterDidClick={store.handleFilterDidClick}
          />
          <ProductList layoutRole={SECONDARY} store={store} onPaginationDidClick={handleFilterDidClose} />
        </ThreeColumnLayout>
      )}
    </div>
  )
})
