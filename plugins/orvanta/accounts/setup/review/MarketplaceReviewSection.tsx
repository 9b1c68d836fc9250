import { useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ModerationService } from '#marketplace/product/ModerationService.ts'
import { Pagination } from '#ui-kit/elements/lists/Pagination.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { tellIfFailed } from '../notices.ts'
import { ListHead } from '../page/SetupList.tsx'
import { type NodeType, SETUP_CONSTANTS } from '../SETUP_CONSTANTS.ts'
import { FlaggedProductRow, type ListedProduct } from './FlaggedProductRow.tsx'
import { PagedDataList } from './PagedDataList.ts'

/** The flagged products that wait for a review, or those that have had one. */
export function MarketplaceReviewSection({ type }: { type: NodeType }) {
  const { sectionTitles, review } = lang.adminConfig
  const isPending = type === SETUP_CONSTANTS.TREE_ITEMS.MARKETPLACE_PENDING_ITEMS
  const list = useRef<PagedDataList<ListedProduct>>(null)
  const [currentPageNumber, setPageNumber] = useState(0)
  const [{ totalPages, totalElements }, setTotals] = useState({ totalPages: 1, totalElements: 0 })

  const fetchProducts = async (pageNumber: number, pageSize: number) => {
    const { findPendingFlaggedProducts, findReviewedFlaggedProducts } = ModerationService
    const find = isPending ? findPendingFlaggedProducts : findReviewedFlaggedProducts
    const { data = [], totalPages = 0, totalElements = 0 } = await tellIfFailed(find(pageNumber, pageSize))
    setTotals({ totalPages, totalElements })
    if (data.length === 0 && pageNumber > 0) setPageNumber(pageNumber - 1)
    const applySearch = () => list.current?.fetchData()
    return data.map((product, position) => ({ ...product, id: position, applySearch }))
  }
  const title = isPending ? sectionTitles.flaggedProductsLbl : sectionTitles.reviewedProducts
  const nothing = isPending ? review.nothingFlagged : review.nothingReviewed
  return (
    <section className="ov-setup-list">
      <ListHead title={stringFormat(lang.config.list.heading, title, totalElements)} />
      <div className="ov-setup-list__scroller">
        <PagedDataList<ListedProduct>
          ref={list}
          listClass="resources"
          itemClass={FlaggedProductRow}
          pageNumber={currentPageNumber}
          pageSize={10}
          appendData={false}
          pageLoadingIndicator
          empty={<EmptyState wrapperCls="p-icon-flag" title={nothing} description="" />}
          dataService={fetchProducts}
        />
        {totalPages > 1 && (
          <Pagination
            wrapperCls="question-list-pagination"
            totalPages={totalPages}
            currentPage={currentPageNumber + 1}
            onPageClick={setPageNumber}
          />
        )}
      </div>
    </section>
  )
}
