import clsx from 'clsx'
import { useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'
import { MarketplaceItem } from './MarketplaceItem.tsx'

const PAGE_SIZE = 4

/** The lessons that the marketplace recommends. */
export function MarketplaceTopPicks({ wrapperCls, maxItems = 4 }: { wrapperCls?: string; maxItems?: number }) {
  const [data, setData] = useState<StoreItem[]>()
  useEffect(() => {
    let isMounted = true
    StorefrontService.getFeaturedLessons(0, PAGE_SIZE).then(
      (answer) => isMounted && setData(answer.data ?? []),
      (error: unknown) => {
        ErrorLog.error('MarketplaceTopPicks -> getFeaturedLessons', error)
        if (isMounted) setData([])
      },
    )
    return () => {
      isMounted = false
    }
  }, [])

  const shown = data?.slice(0, maxItems) ?? []
  if (!shown.length) {
    return <div className={clsx('empty-state', !data && 'mod-waiting')}>No Top Picks for Marketplace Available</div>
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
