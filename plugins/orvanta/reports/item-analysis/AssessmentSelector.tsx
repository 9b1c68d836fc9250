/*
 * Renders the assessments as a list of buttons under a heading that folds it. The choice belongs
 * to the caller: a click passes the entry to `onSelect`, and the mark moves once another
 * `assessment` comes in. Only the folding is kept here, and choosing an entry doesn't change it.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { ListedAssessment } from '../services/ItemAnalysisReportService.ts'

interface AssessmentSelectorProps {
  data: readonly ListedAssessment[]
  /**
   * Has to be the very object that is in `data`, because the current entry is marked by identity.
   * An equal copy would leave the list without a mark.
   */
  assessment: ListedAssessment
  onSelect: (assessment: ListedAssessment) => void
}

/** The delivered assessments. Folded away, it names the chosen one. */
export function AssessmentSelector({ data, assessment, onSelect }: AssessmentSelectorProps) {
  // The list starts open, and is open again after a remount.
  const [isCollapsed, setCollapsed] = useState(false)
  const { assessments } = lang.report.itemAnalysis
  return (
    <section className="ov-card ov-assessment-selector" aria-label={assessments}>
      <h2>
        <button
          type="button"
          className="list-item"
          aria-expanded={!isCollapsed}
          onClick={() => setCollapsed(!isCollapsed)}
        >
          <span className={isCollapsed ? 'p-icon-caret-right' : 'p-icon-caret-down'} aria-hidden="true" />
          {isCollapsed ? assessment.assessmentName : assessments}
        </button>
      </h2>
      {!isCollapsed && (
        <ul>
          {data.map((one) => (
            <li key={one.assessmentToken}>
              <button
                type="button"
                className="list-item"
                aria-current={one === assessment || undefined}
                onClick={() => onSelect(one)}
              >
                <span className="object-icon k-assessment p-icon-resource-icon-assessment" aria-hidden="true" />
                <span className="ov-grow ov-report-lines">
                  <span className="ov-cut" title={one.assessmentName}>
                    {one.assessmentName}
                  </span>
                  <span className="ov-muted ov-small ov-num">{`${one.deliveredDateString} ${one.deliveredTimeString}`}</span>
                </span>
              </button>
            </li>
          ))}
        </ul>
      )}
    </section>
  )
}
