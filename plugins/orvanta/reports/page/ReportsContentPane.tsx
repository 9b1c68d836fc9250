/*
 * Shows the view of the chosen report once its filters can be run, and until then a message asking
 * for them. The views get the filters, the run number and the way to a wider range from the store,
 * and don't need to know the store itself.
 */
import { observer } from 'mobx-react-lite'
import type { ComponentType } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ItemAnalysisSection } from '../item-analysis/ItemAnalysisSection.tsx'
import type { ReportKind } from '../model/REPORT_CONSTANTS.ts'
import type { ReportFilters } from '../model/ReportFilters.ts'
import { PerformanceReport } from '../performance/PerformanceReport.tsx'
import { UsageChartView } from '../usage/UsageChartView.tsx'
import { ReportMessage } from './ReportContentView.tsx'
import type { ReportsStore } from './ReportsStore.ts'

export interface ReportViewProps {
  filters: ReportFilters
  /** Another number asks for new figures. */
  run: number
  /** Shows the last 30 days instead. */
  onWiden: () => void
}

/**
 * The Record type makes a new kind of report fail to compile until it has a view here.
 */
const VIEWS: Record<ReportKind, ComponentType<ReportViewProps>> = {
  performance: PerformanceReport,
  itemAnalysis: ItemAnalysisSection,
  platformUsage: UsageChartView,
}

export const ReportsContentPane = observer(function ReportsContentPane({ store }: { store: ReportsStore }) {
  const { reportType, runnable, run } = store
  const { chooseFiltersHead, chooseFiltersDesc, chooseFilters } = lang.report.messages
  const View = reportType && VIEWS[reportType]
  // Each kind has a component of its own, so changing the kind mounts a new view and drops the
  // state of the old one.
  if (View && runnable) return <View filters={runnable} run={run} onWiden={store.showLast30Days} />
  return (
    <ReportMessage icon="p-icon-filter" title={chooseFiltersHead} text={chooseFiltersDesc}>
      {!store.showsFilters && <Button buttonType={1} text={chooseFilters} action={store.openFilters} />}
    </ReportMessage>
  )
})
