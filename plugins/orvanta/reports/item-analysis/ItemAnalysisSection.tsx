/*
 * Loads the assessments of the chosen class and date range and shows either an empty state or the
 * selector beside the analysis of one assessment. The choice is kept as a token, not as an object,
 * so that it can be found again in a freshly loaded list.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { EmptyRange } from '../page/EmptyRange.tsx'
import { ReportContentView } from '../page/ReportContentView.tsx'
import type { ReportViewProps } from '../page/ReportsContentPane.tsx'
import { ItemAnalysisReportService, type ListedAssessment } from '../services/ItemAnalysisReportService.ts'
import { AssessmentSelector } from './AssessmentSelector.tsx'
import { ItemAnalysisView } from './ItemAnalysisView.tsx'
import './item-analysis.css'

/** The assessment that was chosen last, for as long as the application runs. */
let rememberedToken: string | undefined

export function ItemAnalysisSection({ filters, run, onWiden }: ReportViewProps) {
  const { dateRange, section } = filters
  // Keyed by the run, not by the filters. Without a section the loader yields undefined and the
  // service isn't asked.
  const loaded = useLoaded(String(run), () => section && ItemAnalysisReportService.getAssessments(dateRange, section))
  return (
    <ReportContentView loaded={loaded}>
      {(assessments) =>
        assessments.length === 0 ? (
          <EmptyRange
            icon="p-icon-resource-icon-assessment"
            title={lang.report.itemAnalysis.emptyHead}
            filters={filters}
            onWiden={onWiden}
          />
        ) : (
          <Assessments assessments={assessments} />
        )
      }
    </ReportContentView>
  )
}

/**
 * Needs at least one assessment, which the check on the length above ensures. A remembered token
 * that isn't in the list falls back to the first.
 */
function Assessments({ assessments }: { assessments: readonly ListedAssessment[] }) {
  const [token, setToken] = useState(rememberedToken)
  // The newest is what most teachers come for.
  const assessment = assessments.find(({ assessmentToken }) => assessmentToken === token) ?? assessments[0]!
  const handleSelect = ({ assessmentToken }: ListedAssessment) => {
    // The variable outlasts an unmount, and the state brings about the render, so both are set.
    rememberedToken = assessmentToken
    setToken(assessmentToken)
  }
  // The key remounts the view for another assessment, which puts its question back to the first.
  return (
    <div className="ov-report">
      <AssessmentSelector data={assessments} assessment={assessment} onSelect={handleSelect} />
      <ItemAnalysisView key={assessment.assessmentToken} assessment={assessment} />
    </div>
  )
}
