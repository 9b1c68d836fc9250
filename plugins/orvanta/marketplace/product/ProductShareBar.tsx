/*
 * Draws the share buttons and, beside them, writes the page's metadata from the same product. The
 * buttons open nothing themselves: each reports an action to the owner's callback, which does the
 * sharing. shareTextOf is the common source of wording, used here for the descriptions and by the
 * store for the messages it sends out.
 */
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type MetaTag, PageMetadata } from '#foundation/routing/PageMetadata.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import { PRODUCT_ACTIONS, type ProductAction } from './PRODUCT_PAGE_CONSTANTS.ts'
import { SocialShare } from './SocialShare.ts'

const PICTURE = 'images/marketplace/mktplc-default-image-assessment.jpg'

interface ProductShareBarProps {
  itemData: ProductDetails
  hidden?: boolean
  fbAppID?: string
  isKestrionBrowser?: boolean
  onItemActionDidClick: (action: ProductAction) => unknown
}

/** The buttons that share a product, and what the page tells search engines and social networks of it. */
export function ProductShareBar(props: ProductShareBarProps) {
  // A missing fbAppID leaves out the Facebook button, and isKestrionBrowser leaves out the one for
  // email.
  const { itemData, hidden, fbAppID, isKestrionBrowser, onItemActionDidClick } = props
  // Hiding is done by a class alone, so PageMetadata stays mounted and the tags are still set for
  // a hidden bar.
  return (
    <div className={clsx('product-share-bar', hidden && 'mod-hidden')}>
      <PageMetadata tags={metaTagsOf(itemData)} />
      {!isKestrionBrowser && (
        <ShareButton
          icon="p-icon-envelope"
          label={lang.storefront.social.email}
          {...trackingOf('product-item-share', itemData)}
          onClick={() => onItemActionDidClick(PRODUCT_ACTIONS.SHARE_VIA_EMAIL)}
        />
      )}
      <TwitterShareButton onTwitterDidClick={() => onItemActionDidClick(PRODUCT_ACTIONS.SHARE_VIA_TWITTER)} />
      {fbAppID && (
        <FacebookShareButton onFacebookDidClick={() => onItemActionDidClick(PRODUCT_ACTIONS.SHARE_VIA_FACEBOOK)} />
      )}
    </div>
  )
}

export function TwitterShareButton({ onTwitterDidClick }: { onTwitterDidClick: () => unknown }) {
  return <ShareButton icon="p-icon-twitter-square" label={lang.storefront.social.twitter} onClick={onTwitterDidClick} />
}

export function FacebookShareButton({ onFacebookDidClick }: { onFacebookDidClick: () => unknown }) {
  return <ShareButton icon="p-icon-facebook" label={lang.storefront.social.facebook} onClick={onFacebookDidClick} />
}

/**
 * Whatever remains after icon and label goes onto the button element, which is how the data
 * attributes from trackingOf reach the page.
 */
function ShareButton({ icon, label, ...button }: { icon: string; label: string; onClick: () => unknown }) {
  const className = clsx('button button-secondary round mod-round mod-icon', icon)
  return <button type="button" className={className} aria-label={label} title={label} {...button} />
}

/** The attributes by which a click is counted. */
function trackingOf(eventId: string, { objectId, name, title, objectType }: ProductDetails) {
  return {
    'data-click-event-id': eventId,
    'data-product-id': objectId,
    'data-product-name': name || title,
    'data-product-type': objectType,
  }
}

/**
 * Prefers the title to the name, while trackingOf prefers the name. An empty result of formatting
 * falls back to the general description of product pages.
 */
export function shareTextOf({ title, name }: ProductDetails): string {
  const text = stringFormat(lang.storefront.social.twitterShareTxt, title || name)
  return text || lang.core.pageMetadata.storefront.productDetails.description
}

function metaTagsOf(product: ProductDetails): MetaTag[] {
  const title = product.title || product.name || ''
  // The address is taken unencoded here, since it goes into tag contents and is parsed as a URL on
  // the next line.
  const [text, page] = [shareTextOf(product), SocialShare.getPageUrl()]
  // The relative path is resolved against the page's address, which drops the query and hash: from
  // a page at /app/#!/product the image becomes /app/images/marketplace/ and so on. Social
  // networks need this absolute form.
  const { href: image, origin } = new URL(PICTURE, page)
  const properties = {
    'og:url': page,
    'og:type': 'article',
    'og:title': title,
    'og:description': text,
    'og:image': image,
    'twitter:card': 'summary_large_image',
    'twitter:site': page,
    'twitter:title': title,
    'twitter:description': text,
    'twitter:image': image,
    'twitter:url': origin,
  }
  // The first two tags are keyed by name, the rest by property, as each entry of the object above
  // becomes one tag.
  return [
    { name: 'title', content: `${lang.core.pageMetadata.storefront.storefrontHome.title} - ${title}` },
    { name: 'description', content: text },
    ...Object.entries(properties).map(([property, content]) => ({ property, content })),
  ]
}
