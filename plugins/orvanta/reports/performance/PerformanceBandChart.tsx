/*
 * Draws the counted bands twice, as a pie and as a legend beside it. Both take their colours from
 * bandTone and their texts from the same formatters, so a slice and its line in the legend match.
 * The counts and percentages come ready from the caller.
 */
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ReportCharts } from '../charts/ReportCharts.tsx'
import type { CountedBand } from '../model/bands.ts'
import { formatFigure, formatPercent } from '../model/formatFigure.ts'
import { bandTone } from './bandTone.ts'

/** The share of students in each band. The legend has every figure of the pie. */
export function PerformanceBandChart({ bands }: { bands: readonly CountedBand[] }) {
  const { percentages, bandRange, noAverages } = lang.report.performance
  // The singular text is for exactly 1; a count of 0 takes the plural one.
  const countText = (count: number) =>
    stringFormat(count === 1 ? percentages.studentCountSingular : percentages.studentCount, count)
  // Bands without students are left out of the pie but keep their line in the legend. The colour
  // is looked up in the whole set, not in the filtered one: of three bands the tones are green,
  // amber and red, and the last stays red when the middle one is empty. If no band has students, a
  // text takes the pie's place.
  const slices = bands
    .filter(({ count }) => count > 0)
    .map((band) => ({
      label: builtInName(band.label),
      value: band.count,
      color: bandTone(bands, band).fill,
      outline: bandTone(bands, band).text,
      text: formatPercent(band.percentage),
      tooltip: stringFormat(percentages.tooltip, builtInName(band.label), countText(band.count)),
    }))
  return (
    <section className="ov-card ov-report-card ov-band-chart" aria-label={percentages.title}>
      {slices.length > 0 ? <ReportCharts.PieChart slices={slices} /> : <p className="ov-muted">{noAverages}</p>}
      <div>
        <h2>{percentages.title}</h2>
        <ul className="ov-band-chart__legend">
          {bands.map((band) => (
            <li key={band.id}>
              <i style={{ background: bandTone(bands, band).fill, color: bandTone(bands, band).text }} />
              <span className="ov-grow ov-report-lines">
                <span>{builtInName(band.label)}</span>
                <span className="ov-muted ov-small">
                  {stringFormat(bandRange, formatFigure(band.gradeMin), formatFigure(band.gradeMax))}
                </span>
              </span>
              <span className="ov-muted">{countText(band.count)}</span>
              <b className="ov-num">{formatPercent(band.percentage)}</b>
            </li>
          ))}
        </ul>
      </div>
    </section>
  )
}
