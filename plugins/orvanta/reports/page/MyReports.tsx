/*
 * Lists the saved reports page by page and lets the user sort, open and delete them. The query in
 * the state describes the page wanted; sorting, paging and deleting all go through one function
 * that changes the query and loads again. Opening a report is left to the parent.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { SavedReport } from '#tenant-server/contract/reports.ts'
import { DataList } from '#ui-kit/elements/lists/DataList.tsx'
import { Pagination } from '#ui-kit/elements/lists/Pagination.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import { ReportFilterService, type SavedReportsQuery } from '../services/ReportFilterService.ts'
import { MyReportsListItem } from './MyReportsListItem.tsx'
import { ReportContentView, ReportMessage } from './ReportContentView.tsx'

const NEWEST_FIRST: SavedReportsQuery = { pageNumber: 0, pageSize: 12, sortField: 'createdOn', sortDirection: 'DESC' }

export function MyReports({ onViewReportDidClick }: { onViewReportDidClick: (report: SavedReport) => void }) {
  const texts = lang.report.myReports
  const [query, setQuery] = useState(NEWEST_FIRST)
  // One key: the rows stay until the next ones have come, and with them the keyboard's place.
  const loaded = useLoaded('saved', () => ReportFilterService.findSavedReports(query))
  // The key of useLoaded doesn't contain the query, so a changed query has to be followed by an
  // explicit reload.
  const change = (changes: Partial<SavedReportsQuery>) => {
    setQuery({ ...query, ...changes })
    loaded.reload()
  }

  const handleSort = (sortField: string) => {
    // A second press on the same column turns the order round. A new column starts upwards for
    // names and downwards for the rest: from dates "DESC", a press on the name gives "ASC", and a
    // press back on the date gives "DESC" again.
    const isUpwards = sortField === query.sortField ? query.sortDirection === 'DESC' : sortField === 'name'
    // The old page number means nothing in another order, so sorting starts again at the first
    // page.
    change({ sortField, sortDirection: isUpwards ? 'ASC' : 'DESC', pageNumber: 0 })
  }
  const handleDelete = async ({ id, name }: SavedReport) => {
    if (!(await confirmRemoval(texts.deleteTitle, stringFormat(texts.deleteQuestion, name)))) return
    try {
      await ReportFilterService.deleteSavedReport(id)
    } catch (error) {
      // After a failure the query stays as it is, so the report remains in the list and can be
      // deleted again.
      ErrorLog.error('MyReports -> delete', error)
      showError(texts.deleteFailed)
      return
    }
    // The loaded list still contains the report just deleted, so a length of 1 means that its page
    // is now empty. On page 2 the query then moves to page 1; on page 0 Math.max keeps it at 0.
    const wasLastOfPage = loaded.value?.data?.length === 1
    change({ pageNumber: Math.max(0, query.pageNumber - Number(wasLastOfPage)) })
  }
  // A heading without a sortField, such as the type, never matches the query and so is never
  // marked as selected.
  const heading = (title: string, sortStyle: string, sortField?: string) => ({
    title,
    sortStyle,
    sortField,
    isSelected: sortField === query.sortField,
    isSortedAscending: query.sortDirection === 'ASC',
  })
  return (
    <ReportContentView loaded={loaded} failureText={texts.loadFailed}>
      {({ data = [], totalPages = 0 }) =>
        data.length === 0 ? (
          <ReportMessage icon="p-icon-bookmark" title={texts.empty.header} text={texts.empty.body} />
        ) : (
          <div className="my-reports ov-card">
            <DataList<SavedReport>
              isSortable
              title={lang.report.header.myReports}
              listClass="my-reports-list"
              data={data}
              itemClass={MyReportsListItem}
              itemProps={{ onView: onViewReportDidClick, onDelete: handleDelete }}
              listHeadings={[
                heading(texts.columns.date, 'report-date', 'createdOn'),
                heading(texts.columns.name, 'report-name', 'name'),
                heading(texts.columns.type, 'report-type'),
              ]}
              onSortAction={handleSort}
            />
            {totalPages > 1 && (
              <Pagination
                totalPages={totalPages}
                currentPage={query.pageNumber + 1}
                onPageClick={(pageNumber) => change({ pageNumber })}
              />
            )}
          </div>
        )
      }
    </ReportContentView>
  )
}
