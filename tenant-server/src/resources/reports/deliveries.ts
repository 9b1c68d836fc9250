import type { QuestionResult } from '../../../contract/assessmentEngine.ts'
import type { Store } from '../../store/Store.ts'
import { inTurn } from '../../work/inTurn.ts'
import {
  type Delivery,
  listStudents,
  type StudentDelivery,
  selectDeliveries,
  WORK_ID,
} from '../assessmentEngine/records.ts'
import { toStudentResult } from '../assessmentEngine/results.ts'
import type { Period } from './period.ts'

export interface Taker {
  student: StudentDelivery
  /** One for every question: the last attempt, if there was any. */
  responses: QuestionResult[]
}

/** The assessments that began in a class, oldest first. */
export function listDeliveries(db: Store, classId: string, { from, until }: Period): Delivery[] {
  const where = "class_id = ? AND kind != 'PREVIEW' AND delivered_at >= ? AND delivered_at < ?"
  return selectDeliveries(db, `${where} ORDER BY delivered_at, rowid`, classId, from, until)
}

/**
 * The papers of a class that don't count, by token. A test that was stopped before its student had finished it doesn't count if
 * they have answered at least twice as many of its questions in another run in class. Who gives other questions under the same
 * name has given another test; but a copy has new ids for the same ones.
 */
export function findOutdone(db: Store, classId: string): Set<string> {
  const sql = `WITH paper AS MATERIALIZED (
      SELECT student_delivery.token, student_delivery.status, delivery_token, assessment_id, ${WORK_ID} AS work_id, student_id,
        (SELECT count(DISTINCT question_id) FROM attempt WHERE student_token = student_delivery.token) AS answered
      FROM delivery JOIN student_delivery ON delivery_token = delivery.token
      WHERE class_id = ? AND kind = 'LIVE' AND settings ->> 'scored'
    )
    SELECT paper.token FROM paper JOIN paper other USING (work_id, student_id)
    WHERE paper.status = 'STARTED' AND other.answered >= max(1, 2 * paper.answered) AND (
      other.assessment_id <> paper.assessment_id OR max(1, 2 * paper.answered) <= (
        SELECT count(DISTINCT question_id) FROM attempt WHERE student_token = other.token
          AND question_id IN (SELECT id FROM delivery_question WHERE delivery_token = paper.delivery_token)))`
  return new Set(db.values<string>(sql, classId))
}

/** A live run in which no answer counts is none: it may have begun by mistake. */
export function wasTaken(db: Store, { token, kind }: Delivery, outdone: ReadonlySet<string>): boolean {
  const hasAnswered = 'EXISTS (SELECT 1 FROM attempt WHERE student_token = token)'
  const sql = `SELECT token FROM student_delivery WHERE delivery_token = ? AND ${hasAnswered}`
  return kind !== 'LIVE' || db.values<string>(sql, token).some((paper) => !outdone.has(paper))
}

/** What is kept of everybody who has begun, by last and first name. A blank paper is one too. */
export async function readTakers<Kept>(db: Store, delivery: Delivery, keep: (taker: Taker) => Kept): Promise<Kept[]> {
  const kept: Kept[] = []
  await inTurn(listStudents(db, delivery.token), (student) => {
    const { hasStarted, responses } = toStudentResult(db, { delivery, student })
    if (hasStarted) kept.push(keep({ student, responses }))
  })
  return kept
}

export function isAnswered({ responseStatus }: QuestionResult): boolean {
  return responseStatus !== 'SKIPPED' && responseStatus !== 'NOT_ATTEMPTED'
}
