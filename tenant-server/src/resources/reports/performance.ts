import { maxPoints } from '#question-types/rules/maxPoints.ts'
import { meanScore } from '#reports/model/meanScore.ts'
import type {
  ClassPerformance,
  CoursePerformance,
  Graded,
  GradedItem,
  StudentReport,
} from '../../../contract/reports.ts'
import { NAMESAKE_LOGIN } from '../../auth/namesakes.ts'
import type { Store } from '../../store/Store.ts'
import { inTurn } from '../../work/inTurn.ts'
import { readClock } from '../assessmentEngine/clock.ts'
import { type Delivery, listQuestions } from '../assessmentEngine/records.ts'
import { findTurnInTimes, listScoredResponses, selectTrackers, type Tracker } from '../assignments/records.ts'
import type { ReportedClass } from './classes.ts'
import { isAnswered, listDeliveries, readTakers, wasTaken } from './deliveries.ts'
import { type Period, soFar } from './period.ts'

export interface Scoring {
  db: Store
  now: number
  period: Period
  /** Both kinds when there is none. */
  only?: 'ASSESSMENT' | 'ASSIGNMENT'
}

type Mark = Pick<Graded, 'score' | 'isPartial'>

/** One delivery to one class. */
interface Column extends GradedItem {
  /** What was delivered: the same in every class that got it. */
  workId: string
  /** By student. */
  scores: ReadonlyMap<string, Mark>
}

export async function reportOnClass(scoring: Scoring, { id, gradeLevelId }: ReportedClass): Promise<ClassPerformance> {
  const columns = await readColumns(scoring, id)
  return { metadata: columns.map(toItem), gradeLevelId, students: reportOnStudents(scoring.db, id, columns) }
}

export async function reportOnCourse(scoring: Scoring, classes: readonly ReportedClass[]): Promise<CoursePerformance> {
  const delivered = await inTurn(classes, async ({ id, name: title }) => {
    return { id, title, columns: shareRuns(await readColumns(scoring, id)) }
  })
  const metadata = joinColumns(delivered.flatMap(({ columns }) => columns))
  const sections: CoursePerformance['sections'] = []
  for (const { id, title, columns } of delivered) {
    const studentReports = reportOnStudents(scoring.db, id, columns)
    const entries = studentReports.flatMap(({ graded }) => graded)
    const gradedAverages = metadata.flatMap(({ id, name }) => {
      const marks = entries.filter((entry) => entry.id === id)
      const score = meanScore(marks)
      return score === null ? [] : { id, name, score, isPartial: marks.some(({ isPartial }) => isPartial) }
    })
    sections.push({ id, title, averageScore: meanScore(gradedAverages), gradedAverages, studentReports })
  }
  return { metadata, gradeLevelId: classes[0]?.gradeLevelId ?? null, sections }
}

function reportOnStudents(db: Store, classId: string, columns: readonly Column[]): StudentReport[] {
  const scoredIds = new Set(columns.flatMap(({ scores }) => [...scores.keys()]))
  return listReported(db, classId, scoredIds).map((student) => {
    const graded = columns.flatMap(({ id, name, scores }) => {
      const mark = scores.get(student.id)
      return mark ? { id, name, ...mark } : []
    })
    return { ...student, averageScore: meanScore(graded), graded }
  })
}

/** The class's students, and who has left it and did something while they were there. */
function listReported(db: Store, classId: string, scoredIds: ReadonlySet<string>) {
  return db.all<Pick<StudentReport, 'id' | 'firstName' | 'lastName' | 'namesakeLogin'>>(
    `SELECT id, first_name AS firstName, last_name AS lastName, ${NAMESAKE_LOGIN} AS namesakeLogin FROM account
     WHERE id IN (SELECT value FROM json_each(?) UNION SELECT account_id FROM class_student WHERE class_id = ?)
     ORDER BY name_key(last_name), name_key(first_name), name_key(login)`,
    ...[JSON.stringify([...scoredIds]), classId],
  )
}

/** A year of a whole course takes seconds. The classes that run meanwhile get their turn in between. */
async function readColumns(scoring: Scoring, classId: string): Promise<Column[]> {
  const { db, now, period, only } = scoring
  const past = soFar(period, now)
  const deliveries = only === 'ASSIGNMENT' ? [] : listDeliveries(db, classId, past)
  const tests = deliveries.filter((delivery) => delivery.settings.scored && wasTaken(db, delivery))
  const homework = only === 'ASSESSMENT' ? new Map<string, number>() : listHomeworkDays(db, classId, past)
  const trackers = selectTrackers(
    db,
    'id IN (SELECT value FROM json_each(?)) ORDER BY rowid',
    JSON.stringify([...homework.keys()]),
  )
  return [
    ...(await inTurn(tests, (delivery) => readAssessment(scoring, delivery))),
    ...(await inTurn(trackers, (tracker) => readAssignment(db, tracker, homework.get(tracker.id)!))),
  ].sort(oldestFirst)
}

/** By id, the day on which homework began. A start that is put off later takes no marks out of a report. */
function listHomeworkDays(db: Store, classId: string, { from, until }: Period): Map<string, number> {
  const rows = db.all<{ id: string; day: number }>(
    `SELECT tracker.id, min(start_date, coalesce(min(coalesce(first_submitted_at, submitted_at)), start_date)) AS day
     FROM assignment_tracker tracker LEFT JOIN assignment_response ON tracker_id = tracker.id
     WHERE class_id = ? AND max_score > 0 GROUP BY tracker.id HAVING day >= ? AND day < ?`,
    ...[classId, from, until],
  )
  return new Map(rows.map(({ id, day }) => [id, day]))
}

async function readAssessment({ db, now }: Scoring, delivery: Delivery): Promise<Column> {
  const { token, workId, title, deliveredAt } = delivery
  const scores = new Map<string, Mark>()
  const worth = new Map(listQuestions(db, token).map((question) => [question.id, maxPoints(question)]))
  const turnInTimes = findTurnInTimes(db, token)
  await readTakers(db, delivery, ({ student, responses }) => {
    // In class, who answers nothing may only have sat beside a latecomer.
    if (delivery.kind === 'LIVE' && !responses.some(isAnswered)) return
    const turnedInAt = turnInTimes.get(student.studentId)
    const isOver = student.status === 'ENDED' || readClock({ delivery, student, turnedInAt }, now).isOver
    const counted = responses.filter(({ scoreStatus }) => scoreStatus !== 'SCORABLE')
    const maximum = counted.reduce((total, { questionId }) => total + (worth.get(questionId) ?? 0), 0)
    const points = counted.reduce((total, { score }) => total + (score || 0), 0)
    const isPartial = counted.length < responses.length
    if (isOver && maximum > 0) scores.set(student.studentId, { score: (100 * points) / maximum, isPartial })
  })
  return { id: token, workId, name: title, date: deliveredAt, scores }
}

function readAssignment(db: Store, tracker: Tracker, date: number): Column {
  const scores = new Map<string, Mark>()
  for (const { studentId, score } of listScoredResponses(db, tracker)) {
    if (!studentId || score === null) continue
    scores.set(studentId, { score: Math.min(100, Math.max(0, (100 * score) / tracker.maxScore!)) })
  }
  return { id: tracker.id, workId: tracker.assignmentId, name: tracker.title, date, scores }
}

/**
 * Classes share a column where they did the same work: for the first time, and so on for those who did it again. A class has done
 * it again once somebody has a mark in both; who was ill belongs to the others.
 */
function shareRuns(columns: readonly Column[]): Column[] {
  const runs = new Map<string, { count: number; studentIds: string[] }>()
  return columns.map((column) => {
    const { workId, scores } = column
    const { count, studentIds } = runs.get(workId) ?? { count: 1, studentIds: [] }
    const run = studentIds.some((id) => scores.has(id))
      ? { count: count + 1, studentIds: [...scores.keys()] }
      : { count, studentIds: [...studentIds, ...scores.keys()] }
    runs.set(workId, run)
    return { ...column, id: run.count > 1 ? `${workId}/${run.count}` : workId }
  })
}

/** One item for each id, with the first and the last date on which a class did it. */
function joinColumns(columns: readonly Column[]): GradedItem[] {
  const items = new Map<string, GradedItem>()
  for (const column of [...columns].sort(oldestFirst)) {
    const first = items.get(column.id)
    items.set(column.id, first ? { ...first, lastDate: column.date } : toItem(column))
  }
  return [...items.values()]
}

const oldestFirst = (a: GradedItem, b: GradedItem) => a.date - b.date
const toItem = ({ id, name, date }: GradedItem): GradedItem => ({ id, name, date })
