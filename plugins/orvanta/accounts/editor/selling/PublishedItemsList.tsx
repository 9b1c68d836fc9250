/*
 * Lists a seller's published items in a scrolled list that asks for them page by page. The chosen
 * heading is the only state: the direction follows from it, and both go to the server with each
 * page. Items that were taken down stay in the list, with a notice in place of their figures.
 */
import { type ReactNode, useState } from 'react'
import { EXTERNAL_URLS } from '#foundation/constants/EXTERNAL_URLS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ProfileService } from '#marketplace/publishing/ProfileService.ts'
import { StarRating } from '#marketplace/storefront/StarRating.tsx'
import type { PublishedItem as PublishedRecord } from '#tenant-server/contract/marketplace.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { Money, ProductType, ScrolledList, shortDate } from './parts.tsx'

/** What a user has in the marketplace: the newest first, or by name. */
export function PublishedItemsList() {
  const texts = lang.user.editAccount.publishedItem
  const [sortField, setSortField] = useState('publishedOn')
  // Names run from A to Z, dates from the newest back. A heading can't be reversed, as the
  // direction depends on the field alone.
  const sortDirection = sortField === 'productTitle' ? 'ASC' : 'DESC'
  // `isSortedAscending` tells the direction of the present sort, so both headings carry the same
  // value; `isSelected` tells which of them it belongs to.
  const heading = (field: string, title: string) => ({
    title,
    sortField: field,
    isSelected: field === sortField,
    isSortedAscending: sortDirection === 'ASC',
  })
  // The key makes React mount a new list for another sort field. Without it, pages that were read
  // in the old order could stay above those of the new one.
  return (
    <ScrolledList<PublishedRecord>
      key={sortField}
      listWrapper="published-items-list-wrapper"
      itemClass={PublishedItem}
      empty={
        <EmptyState wrapperCls="p-icon-upload" title={texts.emptyHeaderTxt} description={texts.emptyDescriptionTxt} />
      }
      isSortable
      sortStyle="generic"
      listHeadings={[heading('publishedOn', texts.sortByPublishDate), heading('productTitle', texts.sortByName)]}
      onSortAction={setSortField}
      dataService={(pageNumber, pageSize) =>
        ProfileService.getPublishedItems({ pageNumber, pageSize, sortField, sortDirection })
      }
    />
  )
}

function PublishedItem({ item }: { item: PublishedRecord }) {
  const texts = lang.user.editAccount.publishedItem
  // Read for deleted items too, so each record must have this summary, though only the others show
  // it.
  const { reviewsAverage, totalReviews } = item.reviewAverageSummaryDTO
  return (
    <li className="published-item ov-account-row">
      <div className="ov-grow">
        <b className="resource-info-title">
          {item.productTitle} {item.deleted && texts.unpublishedLabel}
        </b>
        <div className="ov-account-row__meta">
          <ProductType type={item.productType} />
          {item.deleted ? (
            <span className="removed-notice">{texts.removedFromMarketplace}</span>
          ) : (
            <>
              <Detail name={texts.priceLabel}>
                <Money amount={item.price} currency={item.currencyCode} />
              </Detail>
              <Detail name={texts.publishedOn}>{shortDate(item.publishedOn)}</Detail>
              <Detail name={texts.views}>{item.viewCount}</Detail>
              <Detail name={texts.downloads}>{item.downloadCount}</Detail>
              <StarRating rating={reviewsAverage} totalReviews={totalReviews} />
            </>
          )}
        </div>
        {item.deleted && (
          <a className="terms-link ov-small" href={EXTERNAL_URLS.TERMS_OF_SERVICE} target="_blank" rel="noopener">
            {texts.termsAndConditionsLinkText}
          </a>
        )}
      </div>
    </li>
  )
}

function Detail({ name, children }: { name: string; children: ReactNode }) {
  return (
    <span>
      {name} <b className="ov-num">{children}</b>
    </span>
  )
}
