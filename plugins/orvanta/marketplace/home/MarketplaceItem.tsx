/*
 * Draws one product of the marketplace as a card: a link around a thumbnail and a block of
 * details. Callers can replace either half with a component of their own, and the defaults stand
 * here too. The thumbnail measures its box and hands the fitted size to the preview that the
 * registry picks for the product, while the details show type, name, price and rating. An empty
 * product still gives a card, since missing data falls back to `{}`.
 */
import '../storefront/product-grid.css'
import clsx from 'clsx'
import { type ComponentType, useRef } from 'react'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMeasuredSize } from '#foundation/components/useMeasuredSize.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { FormatCurrency } from '#foundation/locale/FormatCurrency.tsx'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { getCardDisplaySize } from '#lesson/model/getCardDisplaySize.ts'
import { ListPreviewRegistry } from '../previews/ListPreviewRegistry.ts'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'
import { TypeLabel } from '../storefront/TypeLabel.tsx'
import { HalfStarRating } from './HalfStarRating.tsx'

export interface MarketplaceItemProps {
  wrapperCls?: string
  /**
   * The two replacements get the product under different names: `item` here, `data` for the
   * details.
   */
  ThumbnailElement?: ComponentType<{ item: StoreItem }>
  DetailsElement?: ComponentType<{ data: StoreItem }>
  data?: StoreItem
  /** The route that the card opens. */
  link: string
  /**
   * Runs beside the navigation and gets no event, so it can't hold the link back.
   */
  onClick?: () => unknown
  /** The card's place in its list; from the fourth on it needs a wide window. */
  idx?: number
}

/** A marketplace item as a card in a list. */
export function MarketplaceItem({
  wrapperCls,
  ThumbnailElement = MarketplaceItemThumbnail,
  DetailsElement = MarketplaceItemDetails,
  data = {},
  link,
  onClick,
  idx = -1,
}: MarketplaceItemProps) {
  // `idx` counts from 0, so 3 is the fourth card. Without a place it is -1, and 'all' matches any
  // window. The hook stands before the early return because React needs the same hooks in each
  // drawing.
  const hasRoom = useMediaQuery(idx >= 3 ? MEDIA_QUERIES.LARGE : 'all')
  if (!hasRoom) return null
  return (
    <li className={clsx('marketplace-item', wrapperCls)}>
      <a className="product-grid-item ov-card" href={`#!${link}`} title={data.name} onClick={() => onClick?.()}>
        <ThumbnailElement item={data} />
        <DetailsElement data={data} />
      </a>
    </li>
  )
}

export function MarketplaceItemThumbnail({ wrapperCls, item = {} }: { wrapperCls?: string; item?: StoreItem }) {
  const box = useRef<HTMLDivElement>(null)
  const { width, height } = useMeasuredSize(box, { width: 225, height: 170 }, fitCard)
  // Capitalised because JSX would take a lower-case name for an HTML tag.
  const Preview = ListPreviewRegistry.listPreview(item)
  return (
    <div ref={box} className={clsx('thumb', wrapperCls)}>
      <Preview itemData={item} urlPrefix={AppConfig.getMarketplaceUrl()} width={width} height={height} />
    </div>
  )
}

/**
 * One function for all drawings, so a hook that depends on its identity has no reason to start
 * over.
 */
const fitCard = (room: Size) => getCardDisplaySize(room, '4:3')

export function MarketplaceItemDetails({ data = {} }: { data?: StoreItem }) {
  // A price of `{ amount: 5 }` is shown as 5 in USD; without a price the amount is 0 and the free
  // label appears.
  const { amount = 0, currencyCode = 'USD' } = data.price ?? {}
  return (
    <div className="grid-item-details">
      <div className="details-info">
        <TypeLabel item={data} />
        <h3 className="grid-item-title">{data.name}</h3>
      </div>
      <div className="item-footer">
        <b className="ov-num">
          {amount > 0 ? (
            <FormatCurrency currency={currencyCode}>{amount}</FormatCurrency>
          ) : (
            lang.elementMarketplaceItem.freeLabel.toLocaleUpperCase(formatLocale())
          )}
        </b>
        <HalfStarRating value={data.reviewsAverage} maxValue={5} />
      </div>
    </div>
  )
}
