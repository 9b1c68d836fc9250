import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { ClassPerformance, CoursePerformance, Graded, StudentReport } from '#tenant-server/contract/reports.ts'
import { meanScore } from './meanScore.ts'

export type PerformanceReport = ClassPerformance | CoursePerformance

/** A student or a class in the grid. */
export interface ScoreRow {
  id: string
  name: string
  averageScore: number | null
  /** By the id of the item. */
  scores: ReadonlyMap<string, number>
  /** The items whose score leaves out answers that still wait for their points. */
  partial: ReadonlySet<string>
  /** Only a class has them. */
  students?: ScoreRow[]
}

export interface Sorting {
  /** "name", "average" or the id of an item. */
  field: string
  isDescending: boolean
}

/** The averages are those of the items that aren't hidden. */
export function toScoreRows(report: PerformanceReport, hidden: ReadonlySet<string>): ScoreRow[] {
  const toRow = (id: string, name: string, entries: readonly Graded[]): ScoreRow => ({
    id,
    name,
    averageScore: meanScore(entries.filter((entry) => !hidden.has(entry.id))),
    scores: new Map(entries.map((entry) => [entry.id, entry.score])),
    partial: new Set(entries.filter(({ isPartial }) => isPartial).map(({ id }) => id)),
  })
  const toStudentRow = (student: StudentReport) => toRow(student.id, formatUserFullname(student), student.graded)
  if ('students' in report) return report.students.map(toStudentRow)
  return report.sections.map(({ id, title, gradedAverages, studentReports }) => ({
    ...toRow(id, title, gradedAverages),
    students: studentReports.map(toStudentRow),
  }))
}

export const studentsOf = (rows: readonly ScoreRow[]): ScoreRow[] => rows.flatMap((row) => row.students ?? row)

/** The rows come in the order of their last names. Empty scores are last, whichever way the others run. */
export function sortRows(rows: readonly ScoreRow[], { field, isDescending }: Sorting): readonly ScoreRow[] {
  if (field === 'name') return isDescending ? rows.toReversed() : rows
  const scoreOf = (row: ScoreRow) => (field === 'average' ? row.averageScore : (row.scores.get(field) ?? null))
  const scored = rows.filter((row) => scoreOf(row) !== null)
  scored.sort((a, b) => (isDescending ? -1 : 1) * (scoreOf(a)! - scoreOf(b)!))
  return [...scored, ...rows.filter((row) => scoreOf(row) === null)]
}
