/*
 * Draws a row of page buttons, with an arrow at either end unless they are hidden, and reports
 * which page was chosen. Two thin wrappers share one renderer and differ in where counting starts:
 * at 1 for lists, at 0 for cards. The renderer holds no state, so a click only calls back, and the
 * row changes once the owner passes a new current page.
 */
import clsx from 'clsx'
import { type MouseEvent, memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { pageWindow } from './pageWindow.ts'

export interface PaginationProps {
  totalPages?: number
  /** The owner moves it: a click alone changes nothing. */
  currentPage?: number
  visibleItems?: number
  hideArrows?: boolean
  baseCls?: string
  wrapperCls?: string
  /** Told of the index of the chosen page, counted from 0. */
  onPageClick?: (index: number) => unknown
}

/** Page buttons under a list. `currentPage` counts from 1. */
export const Pagination = memo(function Pagination({ onPageClick, ...props }: PaginationProps) {
  // Buttons count from 1 but the owner is told an index: a click on page 6 reports 5.
  return <PageButtons {...props} firstPage={1} onPageClick={(page) => onPageClick?.(page - 1)} />
})

/** Page buttons for the cards of a lesson: page 0 is the cover, and `totalPages` the index of the last card. */
export const CardPagination = memo(function CardPagination(props: PaginationProps) {
  // Pages and indexes are the same here, so the click is passed on unchanged. With a total of 10
  // the pages run from 0 to 10, and page 0 is labelled C.
  return <PageButtons {...props} firstPage={0} />
})

function PageButtons({
  firstPage,
  totalPages = 0,
  currentPage = 0,
  visibleItems = 4,
  hideArrows = false,
  baseCls = '',
  wrapperCls = '',
  onPageClick,
}: PaginationProps & { firstPage: 0 | 1 }) {
  const pages = pageWindow({ current: currentPage, first: firstPage, last: totalPages, visible: visibleItems })
  // A total of 0 leaves no page to move to.
  const hasArrows = totalPages > 0 && !hideArrows
  const go = (event: MouseEvent, page: number) => {
    event.preventDefault()
    onPageClick?.(page)
  }
  // The target is clamped by the caller, so at an end it is the end page itself, and the button is
  // disabled there as well.
  const renderArrow = (kind: 'previous' | 'forward', page: number, isEnd: boolean) => (
    <li className={clsx('pagination-page-number', kind, isEnd && 'disabled')}>
      <button
        type="button"
        className={clsx('button', kind, kind === 'previous' ? 'p-icon-caret-left' : 'p-icon-caret-right')}
        aria-label={kind === 'previous' ? lang.core.list.previous : lang.core.list.next}
        disabled={isEnd}
        data-repeats
        onClick={(event) => go(event, page)}
      />
    </li>
  )
  return (
    <div className={clsx(baseCls, wrapperCls)}>
      <ul className="pagination">
        {hasArrows && renderArrow('previous', Math.max(currentPage - 1, firstPage), currentPage <= firstPage)}
        {pages.map((page) => (
          <li key={page} className={clsx(page === currentPage && 'active')}>
            <button
              type="button"
              className="button"
              aria-current={page === currentPage ? 'page' : undefined}
              disabled={page === currentPage}
              onClick={(event) => go(event, page)}
            >
              {page || 'C'}
            </button>
          </li>
        ))}
        {hasArrows && renderArrow('forward', Math.min(currentPage + 1, totalPages), currentPage >= totalPages)}
      </ul>
    </div>
  )
}
