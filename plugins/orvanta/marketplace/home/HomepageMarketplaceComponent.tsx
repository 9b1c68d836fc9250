import { type PageHistory, withHistory } from '#foundation/routing/withHistory.tsx'
import { encodeSearchText } from '../storefront/filterRecord.ts'
import { MarketplaceSpotlight } from './MarketplaceSpotlight.tsx'

/** The marketplace on the home page, whose search goes on in the storefront. */
export const HomepageMarketplaceComponent = withHistory(function HomepageMarketplaceComponent({
  history,
}: {
  history: PageHistory
}) {
  return <MarketplaceSpotlight promiseSearchDidClick={(search) => history.push(toSearchRoute(search))} />
})

/** The storefront with a search. */
export function toSearchRoute(search?: string | { searchText?: string }): string {
  const text = (typeof search === 'object' ? search.searchText : search) ?? ''
  return `/marketplace/filter=${JSON.stringify({ searchString: encodeSearchText(text) })}`
}
