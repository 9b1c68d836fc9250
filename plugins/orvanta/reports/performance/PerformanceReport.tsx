/*
 * Loads the scores of a class or a course and shows them as a pie of bands above a grid. The type
 * of work is part of what is asked from the server, so another type loads anew, while another band
 * set only colours and counts the loaded scores differently. Hiding a column also works on the
 * loaded report, without a request.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { BandSet, PerformanceBand } from '#tenant-server/contract/setup.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { PerformanceBandDropdown, useBandSets } from '../filters/PerformanceBandDropdown.tsx'
import { addCountsToPerformanceBands, preferredBandSet } from '../model/bands.ts'
import { type PerformanceType, REPORT_CONSTANTS } from '../model/REPORT_CONSTANTS.ts'
import { type PerformanceReport as Report, studentsOf, toScoreRows } from '../model/scoreRows.ts'
import { toggled } from '../model/toggled.ts'
import { EmptyRange } from '../page/EmptyRange.tsx'
import { ReportContentView } from '../page/ReportContentView.tsx'
import type { ReportViewProps } from '../page/ReportsContentPane.tsx'
import { PerformanceReportService } from '../services/PerformanceReportService.ts'
import { PerformanceBandChart } from './PerformanceBandChart.tsx'
import { PerformanceScoresGrid } from './PerformanceScoresGrid.tsx'
import './performance.css'

/**
 * The order in which the types are offered.
 */
const TYPES = ['ALL', 'ASSESSMENT', 'ASSIGNMENT'] as const

export function PerformanceReport({ filters, run, onWiden }: ReportViewProps) {
  const { dateRange, section, course } = filters
  const texts = lang.report.performance
  // This has to cover each type that can be chosen or remembered, since the heading above the
  // grid's columns is looked up here by id with no fallback.
  const types = TYPES.map((key) => ({ id: REPORT_CONSTANTS.PERFORMANCE_TYPES[key], text: texts.types[key] }))
  // Read once when the report is mounted, so the type that was last asked for is still chosen
  // after the report was left.
  const [type, setType] = useState(PerformanceReportService.lastType)
  const [chosenSet, setChosenSet] = useState<BandSet>()
  const sets = useBandSets()
  // The key names neither range, section nor course. They are covered by run, which ReportsStore
  // raises whenever filters are applied, even the same ones. If both a section and a course are
  // given, the section wins.
  const loaded = useLoaded<Report>(`${run} ${type}`, () =>
    section
      ? PerformanceReportService.getReportData(dateRange, section, { type })
      : course && PerformanceReportService.getReportDataByCourse(dateRange, course, { type }),
  )
  // The user's own choice goes first, and stays when other figures are loaded. Until there is one,
  // the set is picked by the grade level of the loaded report. With no set at all the bands are
  // empty: the pie is left out and the grid still shows its scores.
  const bandSet = chosenSet ?? preferredBandSet(sets.value ?? [], loaded.value?.gradeLevelId)
  return (
    <div className="ov-report">
      <div className="ov-performance-choices">
        <Field label={texts.typeLbl}>
          {(named) => (
            <DropdownList
              {...named}
              data={types}
              valueField="id"
              textField="text"
              value={type}
              onSelect={(item) => setType((item as { id: PerformanceType }).id)}
            />
          )}
        </Field>
        <PerformanceBandDropdown sets={sets} value={bandSet} onSelect={setChosenSet} />
      </div>
      <ReportContentView loaded={loaded}>
        {(report) =>
          report.metadata.length === 0 ? (
            <EmptyRange icon="p-icon-list-ol" title={texts.emptyHead} filters={filters} onWiden={onWiden} />
          ) : (
            <Scores
              report={report}
              bands={bandSet?.performanceBands ?? []}
              typeText={types.find(({ id }) => id === type)!.text}
            />
          )
        }
      </ReportContentView>
    </div>
  )
}

/** Pie and grid are drawn from the same rows, so the pie follows the columns that are shown. */
function Scores({ report, bands, typeText }: { report: Report; bands: PerformanceBand[]; typeText: string }) {
  // Kept above pie and grid because both depend on it. The grid still gets the whole metadata, as
  // its menu must also list the hidden columns to bring them back.
  const [hidden, setHidden] = useState<ReadonlySet<string>>(new Set())
  const rows = toScoreRows(report, hidden)
  return (
    <>
      {bands.length > 0 && <PerformanceBandChart bands={addCountsToPerformanceBands(studentsOf(rows), bands)} />}
      <PerformanceScoresGrid
        items={report.metadata}
        itemsTitle={typeText}
        rows={rows}
        bands={bands}
        hidden={hidden}
        onColumnToggle={(id) => setHidden(toggled(hidden, id))}
      />
    </>
  )
}
