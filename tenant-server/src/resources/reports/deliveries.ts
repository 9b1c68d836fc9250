import type { QuestionResult } from '../../../contract/assessmentEngine.ts'
import type { Store } from '../../store/Store.ts'
import { inTurn } from '../../work/inTurn.ts'
import { type Delivery, listStudents, type StudentDelivery, selectDeliveries } from '../assessmentEngine/records.ts'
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

/** A live run in which nobody has answered is none: it may have begun by mistake. */
export function wasTaken(db: Store, { token, kind }: Delivery): boolean {
  const sql = 'SELECT 1 FROM student_delivery JOIN attempt ON student_token = token WHERE delivery_token = ?'
  return kind !== 'LIVE' || db.one(sql, token) !== undefined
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
