/*
 * Holds the state of the usage report and decides which series are drawn, and how. Each choice
 * makes a new wish from the last one and passes it to ask, which waits for header and chart and
 * then calls show, or fallBack on an error. The wish runs ahead of what is shown, so quick choices
 * add up, while the view keeps drawing the last answer. The header promise is kept between
 * choices, and the identity of its answer tells new filters from a mere change of usage type, unit
 * or items.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Unit, UsageHeader, UsageType } from '#tenant-server/contract/reports.ts'
import type { Series } from '../charts/drawings.tsx'
import { REPORT_CONSTANTS } from '../model/REPORT_CONSTANTS.ts'
import { allOption, type Entry, type ReportFilters } from '../model/ReportFilters.ts'
import { toggled } from '../model/toggled.ts'
import {
  type ChartResult,
  type CountedSeries,
  type UsageCriteria,
  UsageReportService,
} from '../services/UsageReportService.ts'

const { FILTER_ALL, AGGREGATE_DATA } = REPORT_CONSTANTS
/**
 * There are 8 colours and 3 dash patterns, and as these lengths share no divisor, 24 places get
 * different pairs: place 0 is solid teal, place 8 teal with dashes 2 4, and place 16 teal with 8
 * 5.
 */
const COLORS = ['teal', 'orange', 'blue', 'pink', 'green', 'amber', 'red', 'grey'].map(
  (tone) => `var(--ov-${tone}-600)`,
)
const DASHES = [undefined, '8 5', '2 4']

/** What a chart is asked for. */
interface Wish {
  criteria: UsageCriteria
  usageType: UsageType
  chartUnit: Unit
  /** Several series are drawn as their sum, until the view's own filter chooses them. */
  prefersSum: boolean
}

/**
 * Keeps the wish together with its answer, so that it can serve as the wish again after a failure.
 */
export interface Shown extends Wish, ChartResult {
  headerData: UsageHeader
}

/** The usage report as it was last answered. After a failure it stays as it was. */
export class UsageStore {
  shown?: Shown = undefined
  /** What the view's own filter holds, also while its answer is on the way. */
  items: readonly Entry[] = []
  /**
   * Ids ticked in the legend. While none of them is in the chart, the sum or all series are drawn.
   */
  compared: ReadonlySet<string> = new Set()
  failure: unknown = undefined
  isBusy = false
  /**
   * The newest wish, answered or not. Nothing is drawn from it, so it is not observed.
   */
  private wish?: Wish = undefined
  /** Only new filters ask for it anew. */
  private header?: Promise<UsageHeader> = undefined
  /** A series keeps the colour of its place here until there are new filters. */
  private colored: string[] = []
  /**
   * Lets an answer through only if no newer read has begun.
   */
  private readonly reads = new NewestRead()

  constructor() {
    const ref = observableRef
    // The values marked ref are replaced whole and stay the plain objects they were. show relies
    // on this when it compares headerData by identity, as a deeply observed copy would never be
    // the same object.
    makeAutoObservable<this, 'wish' | 'header' | 'reads' | 'dress'>(
      this,
      { shown: ref, items: ref, compared: ref, failure: ref, wish: false, header: false, reads: false, dress: false },
      { autoBind: true },
    )
  }

  get chartData(): (Series & CountedSeries)[] {
    return this.shown?.data.map((series) => this.dress(series)) ?? []
  }

  /**
   * Ticked series come first, then the sum, if it is wanted and there is one, and otherwise all
   * series. With three classes and one ticked, that one alone is drawn.
   */
  get activeChartData(): (Series & CountedSeries)[] {
    const { prefersSum, aggregateData } = this.shown ?? {}
    const compared = this.chartData.filter(({ id }) => this.compared.has(id))
    if (compared.length > 0) return compared
    return prefersSum && aggregateData ? [this.dress(aggregateData)] : this.chartData
  }

  /**
   * One series is called by its label, several by number and kind, such as "3 Classes". Before the
   * first answer the text is empty.
   */
  get countLabel(): string {
    const [first, second] = this.chartData
    if (!this.shown || !second) return first?.label ?? ''
    const kind = lang.report.filters.form.compareUsageByOptions[this.shown.criteria.filterType]
    return stringFormat(lang.report.platformUsage.countLabel, this.chartData.length, kind)
  }

  /** A saved comparison of schools has no dimension: it runs for all of them. */
  load({ dateRange, compareUsageBy, idList }: ReportFilters): Promise<void> {
    const filterType = compareUsageBy || 'SCHOOL'
    // Without chosen items the request names the single entry that stands for all.
    const criteria = { filterType, dateRange, idList: idList?.length ? idList : [allOption(filterType)] }
    // New filters keep the chosen usage type, while the unit starts again with the first that the
    // range offers.
    const usageType = this.wish?.usageType ?? 'SESSION'
    // Must be set before ask, which waits for it together with the chart.
    this.header = UsageReportService.getHeaderData(criteria)
    return this.ask({ criteria, usageType, chartUnit: dateRange.units[0] ?? 'DAY', prefersSum: true })
  }

  chooseUsageType(usageType: UsageType): Promise<void> | undefined {
    // Before the first load there is no wish to build on, and nothing is asked. The same holds for
    // the other choices.
    return this.wish && this.ask({ ...this.wish, usageType })
  }

  chooseUnit(chartUnit: Unit): Promise<void> | undefined {
    return this.wish && this.ask({ ...this.wish, chartUnit })
  }

  handleFilterDidChange(idList: Entry[]): Promise<void> | undefined {
    // Set at once, so the filter shows the choice before the answer comes.
    this.items = idList
    return this.wish && this.ask({ ...this.wish, criteria: { ...this.wish.criteria, idList }, prefersSum: false })
  }

  toggleCompared(id: string): void {
    this.compared = toggled(this.compared, id)
  }

  stop(): void {
    this.reads.drop()
  }

  private async ask(wish: Wish): Promise<void> {
    // Set before any waiting, so a choice made meanwhile starts from this wish.
    this.wish = wish
    this.isBusy = true
    this.failure = undefined
    try {
      const chart = UsageReportService.getChartData(wish.criteria, wish.usageType, wish.chartUnit)
      // Header and chart appear together or not at all: if either fails, so does the read.
      const read = await this.reads.run(() => Promise.all([this.header!, chart]))
      // An overtaken read leaves isBusy alone, as the newer one still needs it.
      if (!read) return
      const [headerData, result] = read.answer
      // A chart without series is handled as a failure, and the last good one stays.
      if (result.data.length === 0) throw new Error('The answer holds no series.')
      // After a failure the wish is a former Shown and still carries its old data and sum. The
      // result is spread later and names both members, even when the sum is undefined, so the old
      // ones are replaced.
      runInAction(() => this.show({ ...wish, ...result, headerData }))
    } catch (error) {
      runInAction(() => this.fallBack(error))
    }
  }

  private show(shown: Shown): void {
    // Later choices wait for the same header promise and so receive the same object; only load
    // brings another.
    const hasNewFilters = shown.headerData !== this.shown?.headerData
    if (hasNewFilters) this.compared = new Set()
    // Known ids keep their places and new ones are added behind: 1, 2, 4 followed by an answer
    // with 4, 8 gives 1, 2, 4, 8, so 4 stays at place 2. The Set removes the repeated 4.
    this.colored = [...new Set([...(hasNewFilters ? [] : this.colored), ...shown.data.map(({ id }) => id)])]
    this.items = shown.criteria.idList
    this.shown = shown
    this.isBusy = false
  }

  /** The next choice starts from what is on show. */
  private fallBack(error: unknown): void {
    ErrorLog.error('UsageStore -> ask', error)
    showError(lang.report.messages.reportDataFailed)
    const { shown } = this
    // If nothing was ever shown, this is undefined, and choices do nothing until the next load.
    this.wish = shown
    // Replaces a promise that may have failed and would fail each later choice too. It resolves to
    // the header object on show, so the next answer does not count as new filters and the
    // comparison is kept.
    this.header = shown && Promise.resolve(shown.headerData)
    this.items = shown?.criteria.idList ?? []
    this.failure = error
    this.isBusy = false
  }

  /**
   * Adds label, colour and dashes. It needs shown, which holds in both getters that call it, as
   * they have a series from there.
   */
  private dress(series: CountedSeries): Series & CountedSeries {
    const { filterType, idList } = this.shown!.criteria
    if (series.id === AGGREGATE_DATA)
      return { ...series, label: lang.report.platformUsage.sum, color: 'var(--ov-action)' }
    if (series.id === FILTER_ALL) return { ...series, label: allOption(filterType).label!, color: 'var(--ov-action)' }
    // The entry for all has a fixed colour and must not use up a place. show has already entered
    // the ids on show, so the id is found.
    const place = this.colored.filter((id) => id !== FILTER_ALL).indexOf(series.id)
    const label = idList.find(({ id }) => id === series.id)?.label ?? ''
    return { ...series, label, color: COLORS[place % COLORS.length]!, dashes: DASHES[place % DASHES.length] }
  }
}
