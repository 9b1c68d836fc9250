import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import type { SavedReport } from '#tenant-server/contract/reports.ts'
import { changesSubject, FiltersStore } from '../filters/FiltersStore.ts'
import { offeredKinds } from '../model/permissions.ts'
import type { ReportKind } from '../model/REPORT_CONSTANTS.ts'
import type { ReportFilters } from '../model/ReportFilters.ts'
import { readSavedReport, toSavedReport } from '../model/savedReport.ts'
import { ReportFilterService } from '../services/ReportFilterService.ts'

const SAVED = 'saved'

/** What each kind has last shown in this tab, by its user. */
const shownReports = new TabDrafts<{ filters: ReportFilters; reportName?: string }>('report')
const keyOf = (kind: ReportKind) => `${UserStore.personId()}/${kind}`

/** Which report is shown with which filters, and which panes are open. */
export class ReportsStore {
  reportType?: ReportKind = undefined
  filters?: ReportFilters = undefined
  /** Counts how often filters were applied: the same ones again fetch new figures. */
  run = 0
  showMenu = true
  showMyReports = false
  showCollapsible = true
  showSave = false
  reportName?: string = undefined
  readonly form = new FiltersStore()
  /** After a change between scores and usage only the range is left of the filters. */
  private isApplied = false

  constructor() {
    makeAutoObservable(this, { filters: observableRef, form: false }, { autoBind: true })
  }

  get showsContent(): boolean {
    return this.reportType !== undefined && !this.showMenu && !this.showMyReports
  }

  get showsFilters(): boolean {
    return this.showCollapsible && this.showsContent
  }

  /** What is on show, as the page's address names it: a kind of report, the saved ones, or nothing for the menu. */
  get place(): string {
    if (this.showMyReports) return SAVED
    return this.showsContent ? this.reportType! : ''
  }

  /** The filters, if the chosen kind can be run with them. */
  get runnable(): ReportFilters | undefined {
    const { reportType, filters } = this
    const hasSubject =
      reportType === 'platformUsage' || filters?.section || (reportType === 'performance' && filters?.course)
    return this.isApplied && hasSubject ? filters : undefined
  }

  goTo(place: string): void {
    const kind = offeredKinds().find((one) => one === place)
    this.showMyReports = place === SAVED
    this.showMenu = !kind && !this.showMyReports
    if (!kind) return
    if (kind !== this.reportType) this.takeUp(kind)
    this.chooseKind(kind)
  }

  toggleMenu(): void {
    // There may be no report yet to go back to.
    this.showMenu = !this.showMenu || !this.reportType
    this.showMyReports = false
  }

  toggleMyReports(): void {
    this.showMenu = this.showMyReports && !this.reportType
    this.showMyReports = !this.showMyReports
  }

  chooseKind(kind: ReportKind): void {
    if (changesSubject(this.reportType, kind)) {
      this.filters = this.filters && { dateRange: this.filters.dateRange }
      this.isApplied = false
      this.showSave = false
    }
    this.form.followKind(this.reportType, kind)
    this.reportType = kind
    this.showMenu = false
    this.keepShown()
  }

  openFilters(): void {
    this.showCollapsible = true
  }

  closeFilters(): void {
    this.showCollapsible = false
  }

  apply(filters: ReportFilters): void {
    this.show(filters)
    this.showCollapsible = false
    this.showSave = true
  }

  /** What was changed in the form without "Done" stays there. */
  showLast30Days(): void {
    this.form.chooseRange('LAST_30_DAYS')
    this.show({ ...this.filters, dateRange: this.form.dateRange })
  }

  view(saved: SavedReport): void {
    const read = readSavedReport(saved)
    if (!read) return
    this.reportType = read.reportType
    this.reportName = saved.name
    this.show(read.filters)
    this.form.takeOver(read.filters)
    this.showMyReports = false
    this.showCollapsible = true
  }

  /** Tells how it went, and whether it did. */
  async save(name: string): Promise<boolean> {
    const { reportType, filters } = this
    const texts = lang.report.header.saveReportModal
    if (!reportType || !filters) return false
    try {
      await ReportFilterService.saveFilters(toSavedReport(name, reportType, filters))
    } catch (error) {
      ErrorLog.error('ReportsStore -> save', error)
      showError(texts.failureToaster)
      return false
    }
    showNotice({ type: 'success', text: texts.successToaster })
    runInAction(() => {
      this.reportName = name
      this.keepShown()
    })
    return true
  }

  private show(filters: ReportFilters): void {
    this.filters = filters
    this.isApplied = true
    this.run += 1
    this.keepShown()
  }

  private keepShown(): void {
    const { reportType, runnable, reportName } = this
    if (!reportType) return
    if (runnable) shownReports.set(keyOf(reportType), { filters: runnable, reportName })
    else shownReports.delete(keyOf(reportType))
  }

  /** Whoever loads the page again, or comes back to it, finds the report that they have left. */
  private takeUp(kind: ReportKind): void {
    const left = shownReports.get(keyOf(kind))
    if (!left) return
    this.reportType = kind
    this.reportName = left.reportName
    this.form.takeOver(left.filters)
    this.apply(this.form.toFilters())
  }
}
