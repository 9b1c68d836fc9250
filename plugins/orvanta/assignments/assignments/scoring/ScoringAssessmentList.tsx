/*
 * Lists the assessments begun in one student's response as links to the results viewer, each row
 * with a bar that shows how the answers fell. The outer component loads the list by the response's
 * id and waits for it in Awaited; an empty list gives a note instead of rows. Each row's counts
 * are first brought into the shape that formatResultsBar takes.
 */
import { Awaited } from '#classes/class-page/shell/blocks.tsx'
import { formatResultsBar } from '#classes/class-page/status/formatResultsBar.ts'
import { ResultsBar } from '#classes/class-page/status/ResultsBar.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { sum } from '#foundation/utils/numbers.ts'
import type { AssessmentResult } from '#tenant-server/contract/assignments.ts'
import { AssignmentService } from '../services/AssignmentService.ts'

/** The assessments that a student has begun in an assignment. */
export function ScoringAssessmentList({ studentAssignmentId: id }: { studentAssignmentId: string }) {
  const answer = useLoaded(id, () => AssignmentService.getAssessmentsForScoring(id))
  const empty = <p className="ov-sheet__note">{lang.assignment.scoring.assessmentNotStarted}</p>
  return (
    <Awaited answer={answer}>
      {(items) => (items.length > 0 ? <ClassAssessmentResultsList items={items} /> : empty)}
    </Awaited>
  )
}

/** Delivered assessments, each with the bar of its answers, and leading to its results. */
function ClassAssessmentResultsList({ items }: { items: AssessmentResult[] }) {
  return items.map((item) => {
    const { assessmentToken, assessmentName, isUnderWay, deliveredDate, studentId } = item
    // The name is free text and so the one part that is encoded: a slash in it would otherwise
    // split the route when the parts are joined. "Unit 1/2" becomes "Unit%201%2F2".
    const named = [encodeURIComponent(assessmentName), deliveredDate, 'student', studentId]
    const route = [ROUTES.RESULT_VIEWER, assessmentToken, ...named]
    return (
      <a key={assessmentToken} className="list-item ov-assessment-row" href={`#!/${route.join('/')}`}>
        <span className="ov-sheet__line">
          <bdi className="ov-grow">{assessmentName}</bdi>
          {isUnderWay && <span className="ov-tag info">{lang.assignment.responder.startedAssessmentLabel}</span>}
          <span className="ov-sheet__note">{DateFormatter.format(deliveredDate, 'FROM_NOW')}</span>
        </span>
        <ResultsBar bar={toResultsBar(item)} />
      </a>
    )
  })
}

function toResultsBar(counts: AssessmentResult) {
  const answers = {
    correct: counts.correctResponsesCount,
    partlyCorrect: counts.partlyCorrectResponsesCount,
    toBeManuallyScored: counts.toBeManuallyScored ?? 0,
    incorrect: counts.inCorrectResponsesCount,
    notAnsweredOrUnscorable: counts.skippedResponsesCount,
  }
  // A total of 0 falls back to the sum as a missing one does. With 3 correct, 1 partly correct, 2
  // incorrect and 4 skipped, the total is 10. Retries are added after this, so they don't count
  // twice.
  const total = counts.totalQuestions || sum(Object.values(answers))
  return formatResultsBar({ ...answers, correctWithRetries: counts.correctWithRetries ?? 0, total })
}
