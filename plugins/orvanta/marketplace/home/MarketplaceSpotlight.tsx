/*
 * Sets a search field above the marketplace's top picks. It keeps no search text itself: typing
 * and submitting go straight to the two callbacks, and the caller decides where a search leads.
 * The picks load on their own and don't react to the search.
 */
import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Form } from '#ui-kit/elements/form/Form.tsx'
import { SearchInput } from '#ui-kit/elements/SearchInput.tsx'
import { MarketplaceTopPicks } from './MarketplaceTopPicks.tsx'

export interface MarketplaceSpotlightProps {
  /**
   * Both callbacks may be left out.
   */
  promiseSearchfieldDidChange?: (text: string) => unknown
  promiseSearchDidClick?: (text: string) => unknown
}

/** A search of the marketplace above what it recommends. */
export function MarketplaceSpotlight({
  promiseSearchfieldDidChange,
  promiseSearchDidClick,
}: MarketplaceSpotlightProps) {
  // Ties the section to its heading for screen readers, with an id that no other instance shares.
  const titleId = useId()
  const texts = lang.elementMarketplaceSpotlight.search
  return (
    <section className="ov-marketplace-spotlight" aria-labelledby={titleId}>
      <div className="ov-marketplace-spotlight__search">
        <h2 id={titleId}>{texts.title}</h2>
        <Form>
          <SearchInput
            id="marketplace-spotlight-search-id"
            placeholder={texts.placeholder}
            hideLabel
            onChange={promiseSearchfieldDidChange}
            onSubmit={promiseSearchDidClick}
          />
        </Form>
      </div>
      <div className="ov-marketplace-spotlight__picks">
        <MarketplaceTopPicks />
      </div>
    </section>
  )
}
