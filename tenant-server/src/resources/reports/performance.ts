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
import { listQuestions } from '../assessmentEngine/records.ts'
import { findTurnInTimes, listScoredResponses, selectTrackers, type Tracker } from '../assignments/records.ts'
import type { ReportedClass } from './classes.ts'
import { findLastAnswered, listTests, readTakers, type Test } from './deliveries.ts'
import { type Period, soFar } from './period.ts'

export interface Scoring {
  db: Store
  now: number
  period: Period
  /** Both kinds when there is none. */
  only?: 'ASSESSMENT' | 'ASSIGNMENT'
}

type Mark = Pick<Graded, 'score' | 'isPartial'>

/** A test or an assignment of one class. */
interface Column extends GradedItem {
  /** What was delivered: the same in every class that got it. */
  workId: string
  /** By student. */
  readScores: () => Map<string, Mark> | Promise<Map<string, Mark>>
}

export async function reportOnClass(scoring: Scoring, { id, gradeLevelId }: ReportedClass): Promise<ClassPerformance> {
  const columns = listColumns(scoring, id)
  return { metadata: columns.map(toItem), gradeLevelId, students: await reportOnStudents(scoring.db, id, columns) }
}

export async function reportOnCourse(scoring: Scoring, classes: readonly ReportedClass[]): Promise<CoursePerformance> {
  const delivered = classes.map(({ id, name: title }) => ({ id, title, columns: shareRuns(listColumns(scoring, id)) }))
  const metadata = joinColumns(delivered.flatMap(({ columns }) => columns))
  const sections: CoursePerformance['sections'] = []
  for (const { id, title, columns } of delivered) {
    const studentReports = await reportOnStudents(scoring.db, id, columns)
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

/** A year of a whole course takes seconds. The classes that run meanwhile get their turn in between. */
async function reportOnStudents(db: Store, classId: string, columns: readonly Column[]): Promise<StudentReport[]> {
  const scored = await inTurn(columns, async ({ id, name, readScores }) => ({ id, name, scores: await readScores() }))
  const scoredIds = new Set(scored.flatMap(({ scores }) => [...scores.keys()]))
  return listReported(db, classId, scoredIds).map((student) => {
    const graded = scored.flatMap(({ id, name, scores }) => {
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

function listColumns(scoring: Scoring, classId: string): Column[] {
  const { db, now, period, only } = scoring
  const past = soFar(period, now)
  const tests = only === 'ASSIGNMENT' ? [] : listTests(db, classId, period, now)
  const homework = only === 'ASSESSMENT' ? new Map<string, number>() : listHomeworkDays(db, classId, past)
  const trackers = selectTrackers(
    db,
    'id IN (SELECT value FROM json_each(?)) ORDER BY rowid',
    JSON.stringify([...homework.keys()]),
  )
  return [
    ...tests.map((test) => assessmentColumn(scoring, test)),
    ...trackers.map((tracker) => assignmentColumn(db, tracker, homework.get(tracker.id)!)),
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

/** Of each student, the last paper with an answer counts. */
function assessmentColumn({ db, now }: Scoring, { workId, runs }: Test): Column {
  const readScores = async () => {
    const scores = new Map<string, Mark>()
    for (const run of runs) {
      const worth = new Map(listQuestions(db, run.token).map((question) => [question.id, maxPoints(question)]))
      const turnInTimes = findTurnInTimes(db, run.token)
      await readTakers(db, run, ({ student, responses }) => {
        if ((findLastAnswered(runs, student.studentId) ?? run) !== run) return
        const turnedInAt = turnInTimes.get(student.studentId)
        const isOver = student.status === 'ENDED' || readClock({ delivery: run, student, turnedInAt }, now).isOver
        const counted = responses.filter(({ scoreStatus }) => scoreStatus !== 'SCORABLE')
        const maximum = counted.reduce((total, { questionId }) => total + (worth.get(questionId) ?? 0), 0)
        const points = counted.reduce((total, { score }) => total + (score || 0), 0)
        const isPartial = counted.length < responses.length
        if (isOver && maximum > 0) scores.set(student.studentId, { score: (100 * points) / maximum, isPartial })
      })
    }
    return scores
  }
  const [{ token: id, title: name, deliveredAt: date }, ...later] = runs
  return { id, workId, name, date, lastDate: later.at(-1)?.deliveredAt, readScores }
}

function assignmentColumn(db: Store, tracker: Tracker, date: number): Column {
  const readScores = () => {
    const scores = new Map<string, Mark>()
    for (const { studentId, score } of listScoredResponses(db, tracker)) {
      if (!studentId || score === null) continue
      scores.set(studentId, { score: Math.min(100, Math.max(0, (100 * score) / tracker.maxScore!)) })
    }
    return scores
  }
  return { id: tracker.id, workId: tracker.assignmentId, name: tracker.title, date, readScores }
}

/** Classes share a column where they did the same work: for the first time, and so on for those who did it again. */
function shareRuns(columns: readonly Column[]): Column[] {
  const runs = new Map<string, number>()
  return columns.map((column) => {
    const { workId } = column
    const earlier = runs.get(workId) ?? 0
    runs.set(workId, earlier + 1)
    return { ...column, id: earlier ? `${workId}/${earlier + 1}` : workId }
  })
}

/** One item for each id, with the first and the last date on which a class did it. */
function joinColumns(columns: readonly Column[]): GradedItem[] {
  const items = new Map<string, GradedItem>()
  for (const column of [...columns].sort(oldestFirst)) {
    const first = items.get(column.id)
    const lastDate = Math.max(first?.lastDate ?? 0, column.lastDate ?? column.date)
    items.set(column.id, first ? { ...first, lastDate } : toItem(column))
  }
  return [...items.values()]
}

const oldestFirst = (a: GradedItem, b: GradedItem) => a.date - b.date
const toItem = ({ id, name, date, lastDate }: GradedItem): GradedItem => ({ id, name, date, lastDate })
