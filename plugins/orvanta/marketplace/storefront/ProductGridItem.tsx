/*
 * Draws products as cards for the storefront's grid, in two layers. LazyProductGridItem always
 * renders its list entry but fills it only when it comes into view or is told not to wait, and
 * translates a store item into the props of a card. ProductGridItem draws that card: a preview
 * sized to its measured room, the type, the linked title, and the rating and price unless hidden.
 * A click goes from the link to the owner's handler, or follows the link if there is none.
 */
import clsx from 'clsx'
import { type ComponentType, type MouseEvent, useEffect, useRef } from 'react'
import { colorOf, iconOf } from '#drive/list/itemLabels.ts'
import { useMeasuredSize } from '#foundation/components/useMeasuredSize.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { getCardDisplaySize } from '#lesson/model/getCardDisplaySize.ts'
import { useInView } from '#ui-kit/elements/states/useInView.ts'
import type { ListPreviewProps } from '../previews/ListPreviewProps.ts'
import { ListPreviewRegistry } from '../previews/ListPreviewRegistry.ts'
import { priceText } from './priceText.ts'
import { StarRating } from './StarRating.tsx'
import type { StoreItem } from './StoreItemSchema.ts'
import { displayKindOf, TypeLabel } from './TypeLabel.tsx'

export interface ProductGridItemProps {
  item: StoreItem
  /**
   * The component that draws the preview, chosen by the caller. It gets the item, the URL prefix
   * and the measured size.
   */
  ThumbClass: ComponentType<ListPreviewProps>
  wrapperCls?: string
  title?: string
  currentPrice?: string
  wasPrice?: string
  rating?: number
  totalReviews?: number
  urlPrefix?: string
  hidePricingAndReviews?: boolean
  /**
   * Without it the title is an ordinary link to the product's page.
   */
  onItemDidClick?: (productId: string) => unknown
}

/**
 * The starting size handed to useMeasuredSize, close to 4:3 as 225 / 170 is about 1.32.
 */
const FIRST_SIZE = { width: 225, height: 170 }
/**
 * Kept outside the component so that the hook gets the same function on each render.
 */
const fitCard = (room: Size) => getCardDisplaySize(room, '4:3')

/** A product as a card. Its title is the link, and covers all of it. */
export function ProductGridItem(props: ProductGridItemProps) {
  const { item, ThumbClass, wrapperCls, title = '', rating, totalReviews, wasPrice, urlPrefix } = props
  // The default price stands in only for undefined; an empty string would be shown as it is.
  const { currentPrice = lang.storefront.productGridItem.defaultPrice, onItemDidClick } = props
  const { productId = '', objectType } = item
  const thumb = useRef<HTMLDivElement>(null)
  const size = useMeasuredSize(thumb, FIRST_SIZE, fitCard)
  const handleClick = (event: MouseEvent) => {
    // With Ctrl, Meta or Shift held, the browser keeps its own handling of links, such as opening
    // a new tab. It also does when nobody listens.
    if (event.ctrlKey || event.metaKey || event.shiftKey || !onItemDidClick) return
    // Without this the link's address would be followed as well as the handler called.
    event.preventDefault()
    onItemDidClick(productId)
  }
  // The preview is inert, so nothing inside it takes clicks or focus and the title's link remains
  // the way in.
  return (
    <div className={clsx('product-grid-item ov-card', wrapperCls)}>
      <div ref={thumb} className={clsx('thumb centered-icon-preview', displayKindOf(item), colorOf(objectType))} inert>
        <span className={iconOf(objectType)} />
        <ThumbClass itemData={item} urlPrefix={urlPrefix} {...size} />
      </div>
      <div className="grid-item-details">
        <div className="details-info">
          <TypeLabel item={item} />
          <a
            className="grid-item-title"
            href={`#!/product/itemId=${productId}`}
            title={title}
            dir="auto"
            data-tt="tooltip"
            data-placement="top"
            onClick={handleClick}
          >
            {title}
          </a>
        </div>
        {!props.hidePricingAndReviews && (
          <div className="item-footer">
            <StarRating rating={rating} totalReviews={totalReviews} />
            <span className="pricing ov-num">
              <b className="current-price">{currentPrice}</b> {wasPrice && <s className="was-price">{wasPrice}</s>}
            </span>
          </div>
        )}
      </div>
    </div>
  )
}

interface LazyProductGridItemProps extends Pick<ProductGridItemProps, 'item' | 'hidePricingAndReviews'> {
  /**
   * Makes the card at once, without waiting for the entry to be seen.
   */
  showWithoutScrolling?: boolean
  isReturnedTo?: boolean
  /**
   * Gets the whole item, whereas the card's handler gets only the id. The card is given a wrapper
   * only if this is set, since a wrapper around nothing would stop the link from working.
   */
  onItemDidClick?: (item: StoreItem) => unknown
}

/** An entry of the grid, which makes its card and asks for its pictures only once it has come into view. */
export function LazyProductGridItem(props: LazyProductGridItemProps) {
  const { item, showWithoutScrolling, isReturnedTo, hidePricingAndReviews, onItemDidClick } = props
  const entry = useRef<HTMLLIElement>(null)
  useEffect(() => {
    // Works before the card exists, because the list entry itself is always rendered. Bringing it
    // to the middle of the view also lets the card be made.
    if (isReturnedTo) entry.current?.scrollIntoView({ block: 'center' })
  }, [isReturnedTo])
  const hasBeenInView = useInView(entry, true)
  return (
    <li ref={entry} className="product-grid-item-ct">
      {(hasBeenInView || showWithoutScrolling) && (
        <ProductGridItem
          wrapperCls={clsx((item.thumbnailResourceUrl || item.thumbnailPath) && 'mod-no-default-thumb')}
          item={item}
          title={item.name}
          currentPrice={priceText(item)}
          ThumbClass={ListPreviewRegistry.listPreview(item)}
          rating={item.reviewsAverage}
          totalReviews={item.totalReviews}
          urlPrefix={AppConfig.getMarketplaceUrl()}
          hidePricingAndReviews={hidePricingAndReviews}
          onItemDidClick={onItemDidClick && (() => onItemDidClick(item))}
        />
      )}
    </li>
  )
}
