import type { QuestionResult } from '../../../contract/assessmentEngine.ts'
import type { Store } from '../../store/Store.ts'
import { inTurn } from '../../work/inTurn.ts'
import { MINUTE } from '../assessmentEngine/clock.ts'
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

/** A scored delivery, and the students who have answered in it. */
interface Run extends Delivery {
  answeredBy: ReadonlySet<string>
}

/** What a class sees as one test. */
export interface Test {
  workId: string
  /** Those that belong together, oldest first. */
  runs: [Run, ...Run[]]
}

/** Whoever starts a test anew does it by then. */
const STARTED_ANEW = 10 * MINUTE

/**
 * The scored tests of a class that were taken in the period, each with all its runs. A live run in which nobody has answered is
 * none: it may have begun by mistake.
 */
export function listTests(db: Store, classId: string, { from, until }: Period, now: number): Test[] {
  const tests: Test[] = []
  for (const delivery of listDeliveries(db, classId, { from: 0, until: now + 1 })) {
    const run = { ...delivery, answeredBy: findAnswering(db, delivery.token) }
    if (!run.settings.scored || (run.kind === 'LIVE' && run.answeredBy.size === 0)) continue
    const { workId } = run
    const before = tests.findLast((test) => test.workId === workId)
    if (before && continues(run, before)) before.runs.push(run)
    else tests.push({ workId, runs: [run] })
  }
  return tests.filter(({ runs }) => runs.some(({ deliveredAt }) => deliveredAt >= from && deliveredAt < until))
}

/** The test was started anew, or only others have answered, as when somebody was ill. */
function continues({ deliveredAt, answeredBy }: Run, { runs }: Test): boolean {
  const { endedAt } = runs.at(-1)!
  const isAnew = endedAt !== null && Math.abs(deliveredAt - endedAt) <= STARTED_ANEW
  return isAnew || (answeredBy.size > 0 && ![...answeredBy].some((studentId) => findLastAnswered(runs, studentId)))
}

export function findLastAnswered(runs: readonly Run[], studentId: string): Run | undefined {
  return runs.findLast(({ answeredBy }) => answeredBy.has(studentId))
}

function findAnswering(db: Store, token: string): Set<string> {
  const hasAnswered = 'EXISTS (SELECT 1 FROM attempt WHERE student_token = token)'
  const sql = `SELECT student_id FROM student_delivery WHERE delivery_token = ? AND ${hasAnswered}`
  return new Set(db.values<string>(sql, token))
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
