/*
 * Renders a single button or nothing, decided from the view's pagination settings and its source's
 * page counts. A click goes through the view's `readPage`, and being an observer, the button
 * redraws when the counts or `isUnfolded` change.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../../elements/buttons/Button.tsx'
import type { PagedListView } from './PagedListView.tsx'
import { PAGE_SIZES, PAGING } from './paging.ts'

/** Adds the next page, or changes between the first page and everything; there only when there is more. */
export const PagingButton = observer(function PagingButton({ view }: { view: PagedListView }) {
  const { type, pageSize = PAGE_SIZES[type] ?? 1, max } = view.pagination
  const { page, totalPages, totalElements } = view.source
  const addsPage = type === PAGING.INCREMENT && page < totalPages
  // Min-max skips the page check, so the button stays to fold the list again: with page size 10,
  // 25 elements keep it, 10 do not.
  if ((type !== PAGING.MIN_MAX && !addsPage) || totalElements <= pageSize) return null
  const { more, less } = lang.core.list
  const handleClick = () => {
    if (addsPage) return view.readPage(page + 1)
    view.isUnfolded = !view.isUnfolded
    return view.readPage(1, view.isUnfolded ? { pageSize: max ?? totalElements } : {})
  }
  return (
    <Button
      buttonType={3}
      wrapperCls="button js-pagination min-max-pagination"
      text={view.isUnfolded ? less : more}
      action={handleClick}
    />
  )
})
