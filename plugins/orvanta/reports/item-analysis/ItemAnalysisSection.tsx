import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ReportContentView, ReportMessage } from '../page/ReportContentView.tsx'
import type { ReportViewProps } from '../page/ReportsContentPane.tsx'
import { ItemAnalysisReportService, type ListedAssessment } from '../services/ItemAnalysisReportService.ts'
import { AssessmentSelector } from './AssessmentSelector.tsx'
import { ItemAnalysisView } from './ItemAnalysisView.tsx'
import './item-analysis.css'

/** The assessment that was chosen last, for as long as the application runs. */
let rememberedToken: string | undefined

export function ItemAnalysisSection({ filters: { dateRange, section }, run }: ReportViewProps) {
  const { itemAnalysis, messages } = lang.report
  const loaded = useLoaded(String(run), () => section && ItemAnalysisReportService.getAssessments(dateRange, section))
  return (
    <ReportContentView loaded={loaded}>
      {(assessments) =>
        assessments.length === 0 ? (
          <ReportMessage
            icon="p-icon-resource-icon-assessment"
            title={itemAnalysis.emptyHead}
            text={messages.widenRange}
          />
        ) : (
          <Assessments assessments={assessments} />
        )
      }
    </ReportContentView>
  )
}

function Assessments({ assessments }: { assessments: readonly ListedAssessment[] }) {
  const [token, setToken] = useState(rememberedToken)
  // The newest is what most teachers come for.
  const assessment = assessments.find(({ assessmentToken }) => assessmentToken === token) ?? assessments[0]!
  const handleSelect = ({ assessmentToken }: ListedAssessment) => {
    rememberedToken = assessmentToken
    setToken(assessmentToken)
  }
  return (
    <div className="ov-report">
      <AssessmentSelector data={assessments} assessment={assessment} onSelect={handleSelect} />
      <ItemAnalysisView key={assessment.assessmentToken} assessment={assessment} />
    </div>
  )
}
