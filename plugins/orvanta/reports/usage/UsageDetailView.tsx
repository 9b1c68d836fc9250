/*
 * Lists the schools, courses, classes and teachers with their usage counts, ten rows at a time.
 * UsageDetailView loads the first page, which fills all lists at once, and loads anew for other
 * criteria or another usage type. Each UsageDetailList then collects its own further pages, but
 * only the list of the compared dimension is given a way to ask for them.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { DetailType, UsageDetails, UsageType } from '#tenant-server/contract/reports.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { courseName } from '../model/courseName.ts'
import { formatFigure } from '../model/formatFigure.ts'
import { ReportContentView } from '../page/ReportContentView.tsx'
import { type UsageCriteria, UsageReportService } from '../services/UsageReportService.ts'

/**
 * Used both to ask for a page and to tell whether more follow, so the two cannot drift apart.
 */
const PAGE_SIZE = 10
/**
 * Pairs the member of UsageDetails with the dimension it lists, which is compared with the
 * criteria's filterType.
 */
const LISTS = [
  ['schools', 'SCHOOL'],
  ['courses', 'COURSE'],
  ['classes', 'CLASS'],
  ['teachers', 'TEACHER'],
] as const

interface UsageDetailViewProps {
  criteria: UsageCriteria
  usageType: UsageType
  isSISEnabled: boolean
}

/** Who used how much. One answer has the first page of every list; only that of the compared kind has more. */
export function UsageDetailView({ criteria, usageType, isSISEnabled }: UsageDetailViewProps) {
  // The same criteria applied again ask for new figures too.
  const [known, setKnown] = useState({ criteria, round: 0 })
  // Compares by identity, so equal criteria in a new object start a new round. Setting state while
  // rendering makes React render again at once, and the condition then no longer holds, which ends
  // the loop.
  if (known.criteria !== criteria) setKnown({ criteria, round: known.round + 1 })
  // Pages are numbered from 0.
  const loadPage = (pageNumber: number) => UsageReportService.getDetailData(criteria, usageType, pageNumber, PAGE_SIZE)
  // The key names the round and the usage type: choosing polls turns "0 SESSION" into "0 POLL",
  // and new criteria turn that into "1 POLL".
  const loaded = useLoaded(`${known.round} ${usageType}`, () => loadPage(0))
  return (
    <ReportContentView loaded={loaded}>
      {(first) => (
        <div className="usage-detail-view">
          {LISTS.filter(([detailType]) => isSISEnabled || detailType !== 'schools').map(([detailType, dimension]) => (
            <UsageDetailList
              key={detailType}
              detailType={detailType}
              first={first}
              loadPage={dimension === criteria.filterType ? loadPage : undefined}
            />
          ))}
        </div>
      )}
    </ReportContentView>
  )
}

interface UsageDetailListProps {
  detailType: DetailType
  first: UsageDetails
  loadPage?: (pageNumber: number) => Promise<UsageDetails>
}

function UsageDetailList({ detailType, first, loadPage }: UsageDetailListProps) {
  const texts = lang.report.platformUsage.detailView
  const title = lang.report.filters.form[`${detailType}Lbl`]
  const [pages, setPages] = useState([first])
  const [isBusy, setBusy] = useState(false)
  // Pages may overlap if the figures change between two requests. A row met again keeps its first
  // position but takes the newer name and count, and React keys stay unique.
  const rows = [...new Map(pages.flatMap((page) => page[detailType]).map((row) => [row.id, row])).values()]
  // Counts pages instead of rows, as merged duplicates would make the rows too few. With a total
  // of 25, one page (10) and two pages (20) leave more to load, three (30) do not. The newest
  // page's total decides.
  const hasMore = pages.length * PAGE_SIZE < pages.at(-1)!.totals[detailType]
  const handleMore = async () => {
    // A second click while a page is on the way would ask for the same page again.
    if (isBusy || !loadPage) return
    setBusy(true)
    try {
      // With pages 0 and 1 loaded, the length 2 is the number of the next one. The list grows only
      // after the answer, so after a failure the next click asks for the same page.
      setPages([...pages, await loadPage(pages.length)])
    } catch (error) {
      // The error ends here: the rows loaded so far stay, and the user is told.
      ErrorLog.error('UsageDetailList -> more', error)
      showError(lang.report.messages.reportDataFailed)
    }
    // Reached after success and failure alike, since the catch does not throw again.
    setBusy(false)
  }
  return (
    <div className="ov-card ov-usage-detail">
      <table aria-label={title}>
        <thead>
          <tr>
            <th scope="col">{title}</th>
            <th scope="col">{texts.count}</th>
          </tr>
        </thead>
        <tbody>
          {rows.map(({ id, name, count }) => (
            <tr key={id}>
              <th scope="row">{detailType === 'courses' ? courseName(name) : name}</th>
              <td className="ov-num">{formatFigure(count)}</td>
            </tr>
          ))}
        </tbody>
      </table>
      {rows.length === 0 && (
        <div className="empty-state small">
          <h3>{texts.emptyHead}</h3>
          <p>{texts[`${detailType}EmptyDesc`]}</p>
        </div>
      )}
      {loadPage && hasMore && (
        <Button buttonType={3} mod="full" text={lang.core.list.more} isLoading={isBusy} action={handleMore} />
      )}
    </div>
  )
}
