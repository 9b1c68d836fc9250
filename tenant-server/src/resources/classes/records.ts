/*
 * Reads classes and their people from the database and shapes them into the records that clients
 * get. Each class lookup hands listClasses a condition with its values, and every row then passes
 * through toRecord. The reader's id comes first among the values, because the shared query uses it
 * to pick a co-teacher's own code. toDetails adds the people to a record found earlier, and how
 * much it adds depends on whether the reader teaches the class.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { GOOGLE_PROVIDER, type SectionRecord, type StudentRecord } from '../../../contract/classes.ts'
import { NAMESAKE_LOGIN, tellApart } from '../../auth/namesakes.ts'
import { findEmail, HAS_NO_SIGN_IN } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'

/**
 * A row as the query returns it. The type, subject, level and school are still bare ids and
 * isGoogle is a number; toRecord turns them into what SectionRecord promises.
 */
interface ClassRow
  extends Pick<
    SectionRecord,
    'id' | 'title' | 'displayName' | 'classCode' | 'startDate' | 'endDate' | 'studentsCount'
  > {
  rosterTypeId: string
  subjectId: string | null
  educationLevelId: string | null
  schoolId: string | null
  teachersCount: number
  isGoogle: number
}

export interface Teacher {
  id: string
  displayName: string
  /** Under which their sessions are joined. */
  classCode: string
}

/** The classes as one user reads them. */
const CLASSES = `
  SELECT class.id, title, roster_type_id AS rosterTypeId, subject_id AS subjectId, school_id AS schoolId,
    education_level_id AS educationLevelId, start_date AS startDate, end_date AS endDate,
    coalesce((SELECT code FROM co_teacher_code WHERE account_id = ? AND class_id = class.id), class.code) AS classCode,
    (SELECT count(*) FROM class_student WHERE class_id = class.id) AS studentsCount,
    (SELECT count(*) FROM class_teacher WHERE class_id = class.id) AS teachersCount,
    class.id IN (SELECT class_id FROM google_class) AS isGoogle
  FROM class`
const TAUGHT = 'class.id IN (SELECT class_id FROM class_teacher WHERE account_id = ?)'
const ATTENDED = 'class.id IN (SELECT class_id FROM class_student WHERE account_id = ?)'

export function findClasses(db: Store, teacherId: string): SectionRecord[] {
  // The id goes in twice: the first fills the co-teacher code lookup in CLASSES, the second the
  // condition TAUGHT.
  return listClasses(db, TAUGHT, teacherId, teacherId)
}

/** One of the teacher's own classes. */
export function findClass(db: Store, teacherId: string, id: string): SectionRecord | undefined {
  // Searches the whole list, so the record has the same displayName as in findClasses. A
  // colleague's class is undefined, just like an unknown id.
  return findClasses(db, teacherId).find((section) => section.id === id)
}

export function findAttendedClasses(db: Store, studentId: string): SectionRecord[] {
  return listClasses(db, ATTENDED, studentId, studentId)
}

/** The classes that a user teaches or attends. */
export function findOwnClasses(db: Store, user: { id: string; type: string }): SectionRecord[] {
  return user.type === 'STUDENT' ? findAttendedClasses(db, user.id) : findClasses(db, user.id)
}

/** The class of its own code or of one of its co-teachers', also of one who has left. */
export function findClassByCode(db: Store, code: string): SectionRecord | undefined {
  const others = ['co_teacher_code', 'left_code'].map((table) => `SELECT class_id FROM ${table} WHERE code = ?`)
  // Takes the code three times, once for class.code and once for each of the two tables.
  const where = `class.code = ? OR class.id IN (${others.join(' UNION ALL ')})`
  // The leading null stands for the reader. No account_id equals NULL, so classCode falls back to
  // the class's own code even if a co-teacher's code led here.
  return listClasses(db, where, null, code, code, code)[0]
}

/** The one with the class's own code first. */
export function findTeachers(db: Store, classId: string): Teacher[] {
  return db.all(
    `SELECT account.id, trim(first_name || ' ' || last_name) AS displayName, coalesce(own.code, class.code) AS classCode
     FROM class_teacher JOIN account ON account.id = class_teacher.account_id JOIN class ON class.id = class_teacher.class_id
       LEFT JOIN co_teacher_code own USING (account_id, class_id)
     WHERE class.id = ? ORDER BY own.code IS NOT NULL, name_key(displayName)`,
    classId,
  )
}

/** Pictures are large, so that a list has them only on request. */
export function findStudents(db: Store, classId: string, { withPictures = false } = {}): StudentRecord[] {
  type Row = Pick<StudentRecord, 'id' | 'firstName' | 'lastName'> & {
    isOutside: number
    isGuest: number
    avatar: string | null
  }
  // The placeholders are filled in the order of the text: withPictures in the SELECT, then classId
  // in the JOIN.
  return db
    .all<Row>(
      `SELECT id, first_name AS firstName, last_name AS lastName, login AS userName,
         ${NAMESAKE_LOGIN} AS namesakeLogin, trim(first_name || ' ' || last_name) AS displayName, iif(?, avatar, NULL) AS avatar,
         is_external OR EXISTS (SELECT 1 FROM provider_identity WHERE account_id = account.id) AS isOutside,
         ${HAS_NO_SIGN_IN} AS isGuest,
         (SELECT count(*) FROM parent WHERE student_id = account.id) AS parentCount
       FROM account JOIN class_student ON account_id = id AND class_id = ?
       ORDER BY name_key(last_name), name_key(first_name), name_key(login)`,
      Number(withPictures),
      classId,
    )
    .map(({ isOutside, isGuest, avatar, ...student }) => {
      // An external account or one with a provider identity isn't editable, the same condition
      // under which requireManagedStudent refuses a change.
      const { id, firstName, lastName } = student
      const profile = { id, firstName, lastName, avatarPath: avatar ?? undefined }
      return { ...student, editable: !isOutside, hasNoSignIn: Boolean(isGuest), profile }
    })
}

/** A class with its people. Only its teachers learn who its students are. */
export function toDetails(
  db: Store,
  readerId: string,
  section: SectionRecord,
  list?: { withPictures: boolean },
): SectionRecord {
  // Moves the reader to the front and leaves the others in order: A, B, C read by C becomes C, A,
  // B. The next check relies on this, as a reader who isn't first doesn't teach the class.
  const teachers = findTeachers(db, section.id).sort((a, b) => Number(b.id === readerId) - Number(a.id === readerId))
  const staffDTOs = teachers.map(({ id, displayName }) => ({ person: { id, displayName } }))
  if (teachers[0]?.id !== readerId) return { ...section, staffDTOs }
  // Only the reader's own address is added; colleagues appear by id and name.
  Object.assign(staffDTOs[0]!.person, { email: findEmail(db, readerId) })
  const secret = db.one<{ inviteCode: string }>('SELECT invite_code AS inviteCode FROM class WHERE id = ?', section.id)
  return { ...section, ...secret, staffDTOs, studentDTOs: findStudents(db, section.id, list) }
}

/** By title. Who has a "5B" each year keeps the earlier ones, too. */
function listClasses(db: Store, where: string, ...values: (string | null)[]): SectionRecord[] {
  // The names are told apart outside the inner query, so only classes that meet the condition are
  // compared. The condition becomes part of the SQL text, so values belong in placeholders.
  const sql = `SELECT *, ${tellApart('title', 'classCode')} AS displayName FROM (${CLASSES} WHERE ${where})
    ORDER BY name_key(title), id`
  return db.all<ClassRow>(sql, ...values).map(toRecord)
}

function toRecord(row: ClassRow): SectionRecord {
  const { rosterTypeId, subjectId, educationLevelId, schoolId, teachersCount, isGoogle, ...fields } = row
  const isOfSystem = rosterTypeId === ROSTER_TYPES.SIS
  // A missing or unknown subject or level becomes an empty object, so readers can ask for its id
  // without a check. One teacher gives coTeacherClass false, two give true.
  return {
    ...fields,
    editable: !isOfSystem,
    subject: SUBJECT_LIST.find(({ id }) => id === subjectId) ?? {},
    educationLevel: EDUCATION_LEVELS.find(({ id }) => id === educationLevelId) ?? {},
    school: { id: schoolId ?? undefined },
    rosterType: { id: rosterTypeId, name: isOfSystem ? 'sis' : undefined },
    coTeacherClass: teachersCount > 1,
    externalProvider: isGoogle ? { name: GOOGLE_PROVIDER } : undefined,
  }
}
