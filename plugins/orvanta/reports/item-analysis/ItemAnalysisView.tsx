/*
 * Loads the questions of one assessment, lists them as numbered buttons and shows the analysis of
 * the chosen one beside them. The choice is a place in the loaded list, and `QuestionAnalysis`
 * gets the item found there.
 */
import { useState } from 'react'
import { ACTIVITY_TYPE } from '#assessment/model/QUESTION_ACTIVITY_TYPES.ts'
import { findQuestionMeta } from '#assessment/model/QuestionTypes.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ReportContentView } from '../page/ReportContentView.tsx'
import { ItemAnalysisReportService, type ListedAssessment } from '../services/ItemAnalysisReportService.ts'
import { QuestionAnalysis } from './QuestionAnalysis.tsx'

/** The questions of one delivered assessment, and how the chosen one was answered. */
export function ItemAnalysisView({ assessment }: { assessment: ListedAssessment }) {
  const { assessmentToken } = assessment
  // Counts from 0, while the reader sees `place + 1`. It isn't reset here when the assessment
  // changes: the parent's key does that by remounting.
  const [place, setPlace] = useState(0)
  const loaded = useLoaded(assessmentToken, () => ItemAnalysisReportService.getAssessmentQuestions(assessment))
  // A question without text goes by the name of its type. With an empty list there is no item at
  // place 0, and the analysis is left out. Choosing another question keeps `QuestionAnalysis`
  // mounted and changes its props.
  return (
    <ReportContentView loaded={loaded}>
      {({ items }) => (
        <div className="ov-item-analysis">
          <ol className="ov-card ov-item-analysis__questions" aria-label={lang.report.itemAnalysis.questions}>
            {items.map(({ id, typeLabel, text }, index) => (
              <li key={id}>
                <button
                  type="button"
                  className="list-item mod-slim"
                  aria-current={index === place || undefined}
                  onClick={() => setPlace(index)}
                >
                  <b className="ov-num">{index + 1}</b>{' '}
                  <bdi className="ov-cut mod-lines">{text || findQuestionMeta(ACTIVITY_TYPE[typeLabel])?.name}</bdi>
                </button>
              </li>
            ))}
          </ol>
          {items[place] && (
            <QuestionAnalysis assessmentToken={assessmentToken} item={items[place]} number={place + 1} />
          )}
        </div>
      )}
    </ReportContentView>
  )
}
