/*
 * Loads one page of featured lessons and draws them as a list of cards. Waiting, failure and an
 * empty answer share one text; only waiting adds a class.
 */
import clsx from 'clsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import { MarketplaceItem } from './MarketplaceItem.tsx'

/**
 * What is asked for. `maxItems` trims the answer afterwards, so raising it alone doesn't request
 * more.
 */
const PAGE_SIZE = 4

/** The lessons that the marketplace recommends. */
export function MarketplaceTopPicks({ wrapperCls, maxItems = 4 }: { wrapperCls?: string; maxItems?: number }) {
  const { value, hasFailed } = useLoaded('picks', () => StorefrontService.getFeaturedLessons(0, PAGE_SIZE))
  // Stays empty until an answer comes, so the list below has at least one card.
  const shown = value?.data?.slice(0, maxItems) ?? []
  if (!shown.length) {
    return (
      <div className={clsx('empty-state', !value && !hasFailed && 'mod-waiting')}>
        No Top Picks for Marketplace Available
      </div>
    )
  }
  return (
    <>
      <h2>{lang.elementMarketplaceSpotlight.spotlight_title}</h2>
      <ul className={clsx('marketplace-list', wrapperCls)}>
        {shown.map((item, idx) => (
          <MarketplaceItem key={item.productId} idx={idx} link={`/product/itemId=${item.productId}`} data={item} />
        ))}
      </ul>
    </>
  )
}
