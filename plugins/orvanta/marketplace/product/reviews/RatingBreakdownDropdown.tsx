/*
 * Shows a product's average as a button that opens a small panel with the count for each number of
 * stars. Focus, blur, a click and the Escape key all steer one open flag, which also sets the
 * attributes for screen readers.
 */
import { useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { STARS, StarRating } from '../../storefront/StarRating.tsx'
import type { ReviewsSummary } from '../../storefront/StorefrontService.ts'

interface RatingBreakdownDropdownProps {
  rating?: number
  ratingsBreakdown?: Partial<ReviewsSummary['ratingsBreakdown']>
}

/** A product's stars, and below them on request how many reviewers gave how many. */
export function RatingBreakdownDropdown({ rating = 0, ratingsBreakdown = {} }: RatingBreakdownDropdownProps) {
  // Where a press gives focus, the focus event opens the panel before the click arrives. A plain
  // toggle would close it at once, so a click on the focused button leaves it open.
  const [isOpen, setOpen] = useState(false)
  const id = useId()
  // Relies on STARS running from one star upwards: index 4 becomes 5 stars and, after the
  // reversal, the first row. A count that is missing shows as 0.
  const rows = STARS.map((name, index) => ({ stars: index + 1, count: ratingsBreakdown[name] ?? 0 })).reverse()
  return (
    <div className="product-rating">
      <button
        type="button"
        className="product-rating-w-dropdown button button-tertiary"
        aria-expanded={isOpen}
        aria-controls={id}
        // Safari gives a pressed button no focus, which it could lose: there the next press closes.
        onClick={({ currentTarget }) => setOpen(!isOpen || currentTarget === document.activeElement)}
        onFocus={() => setOpen(true)}
        onBlur={() => setOpen(false)}
        onKeyDown={({ key }) => key === 'Escape' && setOpen(false)}
      >
        <StarRating rating={rating} />
        <span className="p-icon-caret-down" aria-hidden />
      </button>
      <div id={id} className="product-rating__popover ov-card" hidden={!isOpen}>
        <b>{lang.productPage.ratingBreakdownTitle}</b>
        {rows.map(({ stars, count }) => (
          <div key={stars}>
            <StarRating rating={stars} ratingLbl={`(${count}) `} />
          </div>
        ))}
      </div>
    </div>
  )
}
