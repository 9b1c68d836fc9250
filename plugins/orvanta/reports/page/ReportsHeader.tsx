/*
 * Renders the title of the page, the facts about the current report and the buttons for menu,
 * saved reports, filters and saving. Nearly everything is read from the store, whose changes
 * render it again through observer. Only whether the save dialog is open is kept here.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { ReportsStore } from './ReportsStore.ts'
import { SaveReportModal } from './SaveReportModal.tsx'

export const ReportsHeader = observer(function ReportsHeader({ store }: { store: ReportsStore }) {
  const [isSaving, setSaving] = useState(false)
  const texts = lang.report.header
  const { reportType, filters, runnable, reportName, showsContent, showMenu, showMyReports } = store
  // The name of the report shows only along with its content; over the menu the general title
  // returns. My Reports has a title of its own, which comes before both.
  const title = showsContent && reportType ? lang.report.reportTypes[reportType] : lang.core.userDropdown.reports
  // Taken from the filters that can be run, so a class or course still being picked in the form
  // doesn't show. A class comes before a course.
  const subject = runnable?.section?.title ?? runnable?.course?.name
  // Parts that are missing are filtered out below, so a report that wasn't saved has no third
  // fact.
  const facts = [subject, filters?.dateRange.label, reportName && stringFormat(texts.savedAs, reportName)]
  // Saving needs a report that can be run as well as the store's consent. The dialog is mounted
  // only while it is open, so each opening starts with fresh state.
  return (
    <header className="ov-reports-header">
      <div className="ov-reports-header__title">
        <h1>{showMyReports ? texts.myReports : title}</h1>
        {showsContent && (
          <ul className="ov-reports-header__facts">
            {facts.filter(Boolean).map((fact) => (
              <li key={fact} data-print-name>
                {fact}
              </li>
            ))}
          </ul>
        )}
      </div>
      <div className="ov-reports-header__actions ov-buttons">
        <button
          type="button"
          className="button button-tertiary p-icon-th-large"
          aria-pressed={showMenu}
          onClick={store.toggleMenu}
        >
          {texts.menu}
        </button>
        <button
          type="button"
          className="button button-tertiary p-icon-bookmark"
          aria-pressed={showMyReports}
          onClick={store.toggleMyReports}
        >
          {texts.myReports}
        </button>
        {showsContent && (
          <button
            type="button"
            className="button button-secondary p-icon-filter"
            aria-expanded={store.showsFilters}
            onClick={store.showsFilters ? store.closeFilters : store.openFilters}
          >
            {texts.filters}
          </button>
        )}
        {showsContent && store.showSave && runnable && (
          <button type="button" className="button button-secondary p-icon-save" onClick={() => setSaving(true)}>
            {texts.save}
          </button>
        )}
      </div>
      {isSaving && <SaveReportModal onSave={store.save} onClose={() => setSaving(false)} />}
    </header>
  )
})
