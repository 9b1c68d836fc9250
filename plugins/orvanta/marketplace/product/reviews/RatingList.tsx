/*
 * Loads reviews through a function supplied by the caller and shows them page by page. The loading
 * hook supplies the current answer, the failure flag and the page, and the list picks one of four
 * views from them: failure with a retry, nothing yet, empty, or the reviews with page buttons.
 * Each review is drawn by a component of its own that copes with missing names.
 */
import { useLoadedPages } from '#foundation/components/useLoadedPages.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { Pagination } from '#ui-kit/elements/lists/Pagination.tsx'
import { EmptyContainer } from '#ui-kit/elements/states/EmptyContainer.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { UserNameFormatter } from '../../home/UserNameFormatter.ts'
import { StarRating } from '../../storefront/StarRating.tsx'
import type { Review } from '../../storefront/StorefrontService.ts'
import { profileAddress } from '../addresses.ts'

const PAGE_SIZE = 20

interface RatingListProps {
  /**
   * Pages count from zero here, while the page buttons count from one; hence the added 1 below.
   */
  dataService: (page: number, pageSize: number) => Promise<RestEnvelope<Review[]>>
  /**
   * Changes only the heading of an empty list, so that it suits somebody who is just writing a
   * review.
   */
  isEditingRatingText?: boolean
}

/** Reviews, a page at a time. */
export function RatingList({ dataService, isEditingRatingText }: RatingListProps) {
  // While another page loads, the value is still that of the page before, so the list doesn't go
  // blank in between.
  const { value, hasFailed, reload, page, turnTo } = useLoadedPages((page) => dataService(page, PAGE_SIZE))
  const texts = lang.storefront.ratingList
  // Checked before the value, so that a failed first load offers a retry and doesn't stay blank.
  if (hasFailed) return <ListFailure title={texts.loadingError} onRetry={reload} />
  // Until the first answer is there, nothing is shown, as the empty state would claim that there
  // are no reviews.
  if (!value) return null
  // An answer without a page count is taken as a single page and gets no page buttons.
  const { data: reviews = [], totalPages = 1 } = value
  if (reviews.length === 0) {
    const header = isEditingRatingText ? texts.editingHeaderTxt : texts.emptyHeaderTxt
    return (
      <EmptyContainer wrapperCls="empty-state p-icon-comment" header={header} description={texts.emptyDescriptionTxt} />
    )
  }
  return (
    <>
      <ul className="product-rating-list">
        {reviews.map((review) => (
          <ReviewListItem key={review.id} item={review} />
        ))}
      </ul>
      {totalPages > 1 && (
        <Pagination
          wrapperCls="rating-list-pagination"
          totalPages={totalPages}
          currentPage={page + 1}
          onPageClick={turnTo}
        />
      )}
    </>
  )
}

/**
 * The default lets a review without an author's profile still be drawn.
 */
export function ReviewListItem({ item: { authorProfile = {}, rating, review, posted } }: { item: Review }) {
  const { globalId, firstName, lastName } = authorProfile
  const { reviewByLbl, onLbl } = lang.storefront.review
  // If this comes out empty, the link falls back on the first and last name, with a flame for
  // either one missing: "Ada" alone becomes "Ada 🔥". The link thus has something to show and
  // press.
  const name = UserNameFormatter.getAppropriateUserName(UserNameFormatter.locationTypes.PUBLIC, authorProfile)
  return (
    <li className="item">
      <div className="ov-comment-contnr review">
        <InitialsAvatar user={authorProfile} size="large" />
        <div className="ov-rating-contnr mod-readonly">
          <StarRating rating={rating} />
        </div>
        <p className="product-note">
          {reviewByLbl}{' '}
          <a href={profileAddress(globalId)} target="_blank" rel="noreferrer">
            {name || `${firstName || '🔥'} ${lastName || '🔥'}`}
          </a>{' '}
          {onLbl} {DateFormatter.format(posted, 'MONTH_DATE_YEAR')}
        </p>
        <p className="ov-commentbox-contnr" dir="auto">
          {review}
        </p>
      </div>
    </li>
  )
}
