/*
 * Shows the usage report: comparison figures on top, a chart with its legend and filter, and lists
 * of details below. A UsageStore made here loads the data from the page's filters, and clicks on a
 * figure, a unit, a legend tick or the filter go back to that store. What is drawn comes from the
 * last answered request in the store, so figures, chart and lists agree on criteria and usage type
 * while a newer answer is on the way.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import type { Series } from '../charts/drawings.tsx'
import { ReportCharts } from '../charts/ReportCharts.tsx'
import { ReportMultiselect } from '../filters/ReportMultiselect.tsx'
import { formatSpan } from '../model/dateRanges.ts'
import { offeredDimensions } from '../model/permissions.ts'
import { HelpMark } from '../page/HelpMark.tsx'
import { ReportContentView } from '../page/ReportContentView.tsx'
import type { ReportViewProps } from '../page/ReportsContentPane.tsx'
import type { CountedSeries } from '../services/UsageReportService.ts'
import { tickFormat, tooltipDate } from './intervalTexts.ts'
import { Segmented } from './Segmented.tsx'
import { UsageComparisonSummary } from './UsageComparisonSummary.tsx'
import { UsageDetailView } from './UsageDetailView.tsx'
import { type Shown, UsageStore } from './UsageStore.ts'
import './usage.css'

/**
 * The store's methods are handed over bare, as in onItemDidClick and onChange, which works because
 * the store binds them to itself.
 */
export const UsageChartView = observer(function UsageChartView({ filters }: ReportViewProps) {
  // The initializer runs once per mount, so the store with its choices and colours outlives new
  // filters.
  const [store] = useState(() => new UsageStore())
  // Loads on mount and again whenever the filters are another object. The cleanup drops the read
  // in progress before the next load starts or the view goes away.
  useEffect(() => {
    void store.load(filters)
    return store.stop
  }, [store, filters])
  // After a failure both may be set: shown keeps the last good answer beside the error.
  const { shown: value, failure, isBusy } = store
  const { percentChange, comparedWithTooltip } = lang.report.header
  return (
    <ReportContentView loaded={{ value, failure, hasFailed: failure !== undefined, reload: () => store.load(filters) }}>
      {(shown) => (
        <div className="ov-report ov-usage" aria-busy={isBusy}>
          <div className="ov-usage__summary">
            <UsageComparisonSummary
              data={shown.headerData}
              usageType={shown.usageType}
              onItemDidClick={store.chooseUsageType}
            />
            <HelpMark title={percentChange}>
              {comparedWithTooltip}{' '}
              <b>{formatSpan(shown.criteria.dateRange.compareStart, shown.criteria.dateRange.compareEnd)}</b>
            </HelpMark>
          </div>
          <UsageChart store={store} shown={shown} />
          <UsageDetailView
            criteria={shown.criteria}
            usageType={shown.usageType}
            isSISEnabled={AppConfig.isSISEnabled()}
          />
        </div>
      )}
    </ReportContentView>
  )
})

/**
 * Draws the active series and repeats them as a table, in a container with the hidden-label class,
 * for those who cannot read the drawing. The table takes its rows from the first series and looks
 * up the others by place, so a missing point leaves an empty cell. The filter below is keyed by
 * dimension, so another dimension mounts a new one instead of reusing its state.
 */
const UsageChart = observer(function UsageChart({ store, shown }: { store: UsageStore; shown: Shown }) {
  const texts = lang.report.platformUsage
  // The unit comes from the answered request, as the x values have to be formatted in the unit
  // they were grouped by.
  const { chartUnit, usageType, criteria } = shown
  const { filterType, dateRange } = criteria
  // Either the compared series, their sum, or all of them; the store decides.
  const series = store.activeChartData
  // Lines can be told apart when they overlap, so they serve several series; one series, also the
  // sum, is drawn as bars.
  const Chart = series.length > 1 ? ReportCharts.ResponsiveLineChart : ReportCharts.ResponsiveBarChart
  // The sum is not a member of chartData, so a first series with an unknown id must be the sum.
  // With nothing drawn this is true as well, which is why the legend also checks series[0]. The
  // sum then gets an entry of its own above the ticks; a single series gets one without any tick.
  const isSum = !store.chartData.some(({ id }) => id === series[0]?.id)
  return (
    <section className="ov-card ov-report-card">
      <div className="ov-usage__head">
        <div className="ov-grow">
          <h2>{texts.headers[usageType]}</h2>
          <p className="ov-muted">{store.countLabel}</p>
        </div>
        {dateRange.units.length > 1 && (
          <Segmented
            label={texts.unitLbl}
            values={dateRange.units}
            value={chartUnit}
            textOf={(unit) => texts.units[unit]}
            onChange={store.chooseUnit}
          />
        )}
      </div>
      <Chart
        series={series}
        tickFormat={(x) => tickFormat(x, chartUnit)}
        tooltipDate={(x) => tooltipDate(x, chartUnit)}
      />
      <div className="ov-hidden-label">
        <table aria-label={texts.headers[usageType]}>
          <thead>
            <tr>
              <th scope="col">{texts.units[chartUnit]}</th>
              {series.map(({ id, label }) => (
                <th key={id} scope="col">
                  {label}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {series[0]?.values.map(({ x }, place) => (
              <tr key={x}>
                <th scope="row">{tooltipDate(x, chartUnit)}</th>
                {series.map(({ id, values }) => (
                  <td key={id}>{values[place]?.y}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
      <div className="ov-usage__legend">
        {(isSum || store.chartData.length === 1) && series[0] && <LegendEntry {...series[0]} />}
        {store.chartData.length > 1 && (
          <fieldset aria-label={texts.compareSeries}>
            <span className="ov-muted ov-small">{texts.compareSeries}</span>
            {store.chartData.map((one) => (
              <Tick key={one.id} checked={store.compared.has(one.id)} onChange={() => store.toggleCompared(one.id)}>
                <LegendEntry {...one} />
              </Tick>
            ))}
          </fieldset>
        )}
      </div>
      {offeredDimensions().includes(filterType) && (
        <ReportMultiselect
          key={filterType}
          dimension={filterType}
          value={store.items}
          onSelectionDidChange={store.handleFilterDidChange}
        />
      )}
    </section>
  )
})

/**
 * The short line repeats the colour and dashes of the drawn series, so the legend can be matched
 * with the chart even where two series share a colour.
 */
function LegendEntry({ label, color, dashes, count }: Series & CountedSeries) {
  return (
    <span className="ov-usage__series">
      <svg width="28" height="4" aria-hidden="true">
        <path d="M0 2h28" stroke={color} strokeWidth="4" strokeDasharray={dashes} />
      </svg>
      {label} <b className="ov-num">{count}</b>
    </span>
  )
}
