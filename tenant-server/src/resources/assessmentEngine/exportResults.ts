import { csvAnswer } from '../../csv/csvAnswer.ts'
import type { Store } from '../../store/Store.ts'
import type { Delivery } from './records.ts'
import { listResultQuestions, listStudentResults } from './results.ts'

/** A row for each student, with the points of every question and the total. */
export function exportResults(db: Store, delivery: Delivery) {
  const questions = listResultQuestions(db, delivery)
  const head = questions.map(({ maxScore }, index) => `Question ${index + 1}${maxScore ? ` (of ${maxScore})` : ''}`)
  const rows = listStudentResults(db, delivery).map(({ lastName, firstName, responses, totalScore }) => [
    lastName,
    firstName,
    ...responses.map(({ score }) => score),
    totalScore,
  ])
  return csvAnswer(`${delivery.title || 'Results'}.csv`, [['Last name', 'First name', ...head, 'Total'], ...rows])
}
