import { plainText } from '#question-types/rules/plainText.ts'
import { csvAnswer } from '../../csv/csvAnswer.ts'
import type { Store } from '../../store/Store.ts'
import { isLate, listScoredResponses, type Tracker } from './records.ts'

const HEAD = ['Student', 'Group', 'Status', 'Turned in', 'Late', 'Score', 'Maximum', 'Feedback']
const STATUS = { CREATED: 'Not started', OPENED: 'In progress', COMPLETED: 'Turned in', REVIEWED: 'Turned in' }

/** A row for each student, in the order of the scoring page. */
export function exportResults(db: Store, tracker: Tracker) {
  const all = listScoredResponses(db, tracker)
  const toRow = (student: (typeof all)[number], group?: (typeof all)[number]) => [
    student.name,
    group?.name,
    STATUS[student.status],
    student.submittedAt === null ? '' : new Date(student.submittedAt).toISOString(),
    isLate(tracker, student) ? 'Yes' : 'No',
    student.score,
    tracker.maxScore,
    plainText((group?.notes ?? '') + student.notes),
  ]
  const rows = all
    .filter(({ groupResponseId }) => !groupResponseId)
    .flatMap((top) =>
      top.studentId ? [toRow(top)] : all.filter((one) => one.groupResponseId === top.id).map((one) => toRow(one, top)),
    )
  return csvAnswer(`${tracker.title}.csv`, [HEAD, ...rows])
}
