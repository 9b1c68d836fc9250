/*
 * Puts the reports page together: header, menu, saved reports and content in the main column, the
 * filter form in the collapsible one. All of them work on a single store made here, which carries
 * a choice in one part over to the others. Someone who may run no report sees only a message.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { useAddressed } from '#foundation/routing/useAddressed.ts'
import { DivContainer } from '#ui-kit/layout/DivContainer.tsx'
import { ModuleContainer } from '#ui-kit/layout/ModuleContainer.tsx'
import { ReportFiltersForm } from '../filters/ReportFiltersForm.tsx'
import { offeredKinds } from '../model/permissions.ts'
import { MyReports } from './MyReports.tsx'
import { ReportMessage } from './ReportContentView.tsx'
import { ReportsContentPane } from './ReportsContentPane.tsx'
import { ReportsHeader } from './ReportsHeader.tsx'
import { ReportsLayout } from './ReportsLayout.tsx'
import { ReportsStore } from './ReportsStore.ts'
import { ReportTypesList } from './ReportTypesList.tsx'
import './reports.css'

const ReportsPage = observer(function ReportsPage() {
  // The function makes the store once for each mounted page. Calling new ReportsStore() directly
  // would build and discard one on every render.
  const [store] = useState(() => new ReportsStore())
  const { reportType } = store
  // Ties the store's place to the address under "report". As a hook it must run before the early
  // return below, so that the order of hooks is the same in every render.
  useAddressed('report', store.place, store.goTo)
  const { HEADER, MENU, MY_REPORTS, CONTENT } = ReportsLayout.LAYOUT
  if (offeredKinds().length === 0) return <ReportMessage icon="p-icon-lock" title={lang.report.menu.noneOffered} />
  // The layouts place their children by layoutRole, not by their order here. The form needs a kind
  // of report, so its column stays empty until one is chosen.
  return (
    <ModuleContainer
      wrapperCls="ov-reports"
      showCollapsible={store.showsFilters}
      handlePrimaryColOverlayDidClick={store.closeFilters}
    >
      <ReportsLayout
        layoutRole={ModuleContainer.LAYOUT.PRIMARY}
        showMenu={store.showMenu}
        showMyReports={store.showMyReports}
        reportType={reportType}
      >
        <DivContainer layoutRole={HEADER}>
          <ReportsHeader store={store} />
        </DivContainer>
        <DivContainer layoutRole={MENU}>
          <ReportTypesList onReportTypeDidClick={store.chooseKind} />
        </DivContainer>
        <DivContainer layoutRole={MY_REPORTS}>
          <MyReports onViewReportDidClick={store.view} />
        </DivContainer>
        <DivContainer layoutRole={CONTENT}>
          <ReportsContentPane store={store} />
        </DivContainer>
      </ReportsLayout>
      <DivContainer layoutRole={ModuleContainer.LAYOUT.SECONDARY} className="report-filters">
        {reportType && (
          <ReportFiltersForm
            form={store.form}
            reportType={reportType}
            onApply={store.apply}
            onCancel={store.closeFilters}
          />
        )}
      </DivContainer>
    </ModuleContainer>
  )
})

export default ReportsPage
