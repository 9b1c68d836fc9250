/*
 * Shows an author's avatar and name as a link that opens their profile in a new tab.
 */
import { lang } from '#foundation/locale/lang.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import { profileAddress } from './addresses.ts'

/** Who has made a product, with the way to their public page. */
export function ProductAuthorBlock({ itemData }: { itemData: ProductDetails }) {
  const { authorId, authorName, firstName, lastName, avatarPath } = itemData
  // Both the link and the avatar are built from the id, so without it nothing is shown, even when
  // a name is known.
  if (!authorId) return null
  return (
    <a className="product-author" href={profileAddress(authorId)} target="_blank" rel="noreferrer">
      <InitialsAvatar user={{ globalId: authorId, firstName, lastName, avatarPath }} />
      <span>
        <b>{lang.productPage.createdByLabel}</b> {authorName}
      </span>
    </a>
  )
}
