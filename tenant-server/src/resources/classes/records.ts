import type { Store } from '../../store/Store.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'

/** A class as its pages read it. */
export interface ClassRecord {
  id: string
  title: string
  displayName: string
  classCode: string
  editable: boolean
  subject: { id?: string; title?: string }
  educationLevel: { id?: string; name?: string }
  rosterType: { id: string }
  startDate: string
  endDate: string
  studentsCount: number
}

interface ClassRow {
  id: string
  title: string
  classCode: string
  rosterTypeId: string
  subjectId: string | null
  educationLevelId: string | null
  startDate: string
  endDate: string
  studentsCount: number
}

const CLASSES = `
  SELECT class.id, title, code AS classCode, roster_type_id AS rosterTypeId, subject_id AS subjectId,
    education_level_id AS educationLevelId, start_date AS startDate, end_date AS endDate,
    (SELECT count(*) FROM class_student WHERE class_id = class.id) AS studentsCount
  FROM class JOIN class_teacher ON class_id = class.id AND account_id = ?`

export function findClasses(db: Store, teacherId: string): ClassRecord[] {
  return db.all<ClassRow>(`${CLASSES} ORDER BY title COLLATE NOCASE`, teacherId).map(toRecord)
}

/** One of the teacher's own classes. */
export function findClass(db: Store, teacherId: string, id: string): ClassRecord | undefined {
  const row = db.one<ClassRow>(`${CLASSES} WHERE class.id = ?`, teacherId, id)
  return row && toRecord(row)
}

export function findStudents(db: Store, classId: string) {
  return db.all<{ id: string; firstName: string; lastName: string; userName: string }>(
    `SELECT id, first_name AS firstName, last_name AS lastName, login AS userName
     FROM account JOIN class_student ON account_id = id AND class_id = ?
     ORDER BY last_name COLLATE NOCASE, first_name COLLATE NOCASE`,
    classId,
  )
}

function toRecord({ rosterTypeId, subjectId, educationLevelId, ...row }: ClassRow): ClassRecord {
  return {
    ...row,
    displayName: row.title,
    editable: true,
    subject: SUBJECT_LIST.find(({ id }) => id === subjectId) ?? {},
    educationLevel: EDUCATION_LEVELS.find(({ id }) => id === educationLevelId) ?? {},
    rosterType: { id: rosterTypeId },
  }
}
