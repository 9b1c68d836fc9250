/*
 * Reads classes for the reports and gives each its course, the pair of subject and grade by which
 * classes are grouped. `selectClasses` runs the query, and `listTaughtClasses` narrows it to one
 * teacher. The rows then go to `coursesOf` for the distinct courses, or to `toSlimSection`, which
 * adds the teachers.
 */
import type { Named, SlimSection } from '../../../contract/reports.ts'
import { tellApart } from '../../auth/namesakes.ts'
import type { Store, Value } from '../../store/Store.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'

/** A class as the reports know it. Its `name` is the title, with the code where another in the list has that title. */
export interface ReportedClass extends Named {
  title: string
  code: string
  gradeLevelId: string | null
  schoolId: string | null
  /** All classes of one subject and grade. A class without subject is in none. */
  course?: Named
}

/**
 * `where` goes into the SQL as it stands, so it must be fixed text with a `?` for each of
 * `values`, in the same order. Sorting by id last keeps classes of equal title in a steady order.
 */
export function selectClasses(db: Store, where: string, ...values: Value[]): ReportedClass[] {
  const sql = `SELECT id, title, code, subject_id AS subjectId, education_level_id AS gradeLevelId, school_id AS schoolId,
      ${tellApart('title', 'code')} AS name
    FROM class WHERE ${where} ORDER BY name_key(title), id`
  return db
    .all<ReportedClass & { subjectId: string | null }>(sql, ...values)
    .map(({ subjectId, ...row }) => ({ ...row, course: toCourse(subjectId, row.gradeLevelId) }))
}

export function listTaughtClasses(db: Store, teacherId: string): ReportedClass[] {
  return selectClasses(db, 'id IN (SELECT class_id FROM class_teacher WHERE account_id = ?)', teacherId)
}

export function coursesOf(classes: readonly ReportedClass[]): Named[] {
  // Keyed by id, two classes of one course give one entry. Classes without a course drop out.
  return [...new Map(classes.flatMap(({ course }) => (course ? [[course.id, course]] : []))).values()]
}

export function toSlimSection(db: Store, { id, name, title, code }: ReportedClass): SlimSection {
  const sql = `SELECT first_name AS firstName, last_name AS lastName
    FROM class_teacher JOIN account ON account.id = account_id WHERE class_id = ? ORDER BY name_key(last_name)`
  // `title` has the code only where titles clash; `displayName` has it in any case, as in "Maths
  // 5C (MTH5C)".
  return { id, title: name, displayName: `${title} (${code})`, code, staff: db.all(sql, id) }
}

/**
 * A known subject without a known grade still makes a course, named by the subject alone. Without
 * a known subject there is none.
 */
function toCourse(subjectId: string | null, gradeLevelId: string | null): Named | undefined {
  const subject = SUBJECT_LIST.find(({ id }) => id === subjectId)
  if (!subject) return undefined
  const grade = EDUCATION_LEVELS.find(({ id }) => id === gradeLevelId)
  if (!grade) return { id: subject.id, name: subject.title }
  return { id: `${subject.id}-${grade.id}`, name: `${subject.title} ${grade.name}` }
}
