/*
 * Shows a product's reviews and, above them, whatever the viewer may do: visitors get a button to
 * sign in, staff who aren't the author get one to write or edit. The editor takes the place of
 * that button while it is open. A save closes the editor, makes the list load anew and passes the
 * review up to the parent, which owns the product's data.
 */
import clsx from 'clsx'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { ProductDetails } from '../../storefront/ProductDetails.ts'
import { StorefrontService } from '../../storefront/StorefrontService.ts'
import { productRoute, signInAndReturn } from '../addresses.ts'
import type { Viewer } from '../offerOf.ts'
import { type OwnReview, ProductReviewEditor } from './ProductReviewEditor.tsx'
import { RatingList } from './RatingList.tsx'

interface ProductReviewsProps {
  data: ProductDetails
  role: Viewer['role']
  /**
   * The parent has to put the review into the data it passes down: the button's wording and the
   * editor's starting values are read from there.
   */
  handleProductReviewDidChange: (review: OwnReview) => unknown
}

/** A product's reviews, below the way to write one's own. */
export function ProductReviews({ data, role, handleProductReviewDidChange }: ProductReviewsProps) {
  const { objectType, productId = '', currentUserReview, currentUserIsAuthor } = data
  const [editMode, setEditMode] = useState(false)
  // Serves as the key of the list. A new number makes React build the list afresh, so it fetches
  // the reviews again with the saved one among them; without it the old page would stay.
  const [saves, setSaves] = useState(0)
  const texts = lang.storefront.review
  const handleSaved = (review: OwnReview) => {
    setEditMode(false)
    setSaves(saves + 1)
    handleProductReviewDidChange(review)
  }
  return (
    <div className="product-reviews">
      <div className={clsx('product-reviewer-contnr', editMode ? 'review-input-visible' : 'review-input-invisible')}>
        {role === 'VISITOR' && <Button text={texts.signIn} action={() => signInAndReturn(productRoute(productId))} />}
        {role === 'STAFF' && !currentUserIsAuthor && !editMode && (
          <Button
            icon="p-icon-pencil"
            text={currentUserReview ? texts.edit : texts.write}
            action={() => setEditMode(true)}
          />
        )}
        {editMode && <ProductReviewEditor itemData={data} onChange={handleSaved} onCancel={() => setEditMode(false)} />}
      </div>
      <RatingList
        key={saves}
        isEditingRatingText={editMode}
        dataService={(page, size) => StorefrontService.findProductReviews(objectType, productId, page, size)}
      />
    </div>
  )
}
