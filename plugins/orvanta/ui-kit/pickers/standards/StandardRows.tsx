/*
 * Draws the rows a search holds and asks the source for further pages as the end comes near. The
 * owner reads the first page and keeps the ticks; this list only reports a toggle. Being an
 * observer, it draws again when observable state of the source changes, and each draw checks anew
 * whether another page is needed.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useEffect, useId, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { heightBelow, NEAR_END } from '../../elements/lists/nearEnd.ts'
import { EmptyState } from '../../elements/states/EmptyState.tsx'
import { ListFailure } from '../../elements/states/ListStates.tsx'
import { LoadingSpinner } from '../../elements/states/loading.tsx'
import type { ListItem, ListSource } from '../../legacy/lists/ListSource.ts'
import { StandardsListItem, type StandardsListItemProps } from './StandardsListItem.tsx'

interface StandardRowsProps extends Pick<StandardsListItemProps, 'hasCheckbox' | 'onDetailDidClick'> {
  className?: string
  /** The search; its owner reads the first page. */
  source: ListSource
  tickedIds: readonly string[]
  onToggle: (standard: StandardItem) => void
}

/** The standards that a search has found. Scrolling brings further pages. */
export const StandardRows = observer(function StandardRows(props: StandardRowsProps) {
  const { className, source, tickedIds, onToggle, ...rowProps } = props
  const { items, reads, isLoading, hasFailed } = source
  const listId = useId()
  const scroller = useRef<HTMLDivElement>(null)

  // Stops at the last page, during a read and after a failure; without the last check the effect
  // below would repeat a failing request after every draw, so only the retry button goes on. A
  // list without height, such as a hidden one, loads nothing.
  const fill = () => {
    const hasMore = source.page < source.totalPages && !source.isLoading && !source.hasFailed
    if (hasMore && scroller.current?.clientHeight && heightBelow(scroller.current) < NEAR_END) readOn(source)
  }
  // Without dependencies on purpose: it runs after every draw, because rows too few to overflow
  // never cause a scroll event that would bring the next page.
  useEffect(fill)

  const { empty, errors } = lang.standards
  return (
    <div ref={scroller} className={clsx('ov-standards-list', className)} aria-busy={isLoading} onScroll={fill}>
      <ul>
        {items.map(toStandard).map((standard, index) => (
          <StandardsListItem
            {...rowProps}
            key={standard.id}
            id={`${listId}standards-list-item-${index}-id`}
            data={standard}
            checked={tickedIds.includes(standard.id)}
            onChange={() => onToggle(standard)}
          />
        ))}
      </ul>
      {isLoading && <LoadingSpinner />}
      {hasFailed && <ListFailure title={errors.searchFailed} onRetry={() => readOn(source)} />}
      {reads > 0 && !items.length && !isLoading && !hasFailed && (
        <EmptyState title={empty.headerTxt} description={empty.bodyTxt} />
      )}
    </div>
  )
})

/** Reads the page after those that are held. The source itself tells the list of a failure. */
export function readOn(source: ListSource): void {
  // With pages 1 and 2 held this reads page 3; with nothing held, as after a failed first read, it
  // reads page 1.
  source
    .read(source.items.length ? source.page + 1 : 1)
    .catch((error) => ErrorLog.error('StandardRows -> readOn', error))
}

/**
 * Each call makes a new object, so compare standards by id and not by reference.
 */
export function toStandard(row: ListItem): StandardItem {
  return { id: row.id, code: row.get('code'), standardText: row.get('standardText') }
}
