/*
 * Fills a demo school with three classes, a grouping, a parent and an invitation. The classes come
 * first, since the later steps need the id of the maths class and its enrolled students.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import { generateHouseId as newId } from '#foundation/users/houseIds.ts'
import { yearFrom } from '../../../contract/classes.ts'
import { newSecret } from '../../auth/secrets.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { addParent, keepInvitation } from '../parents/records.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { storeGrouping } from './groupingRecords.ts'
import { addClass } from './saveClass.ts'
import { addToClass } from './students.ts'
import { addTeacher } from './teachers.ts'

const TABLES = ['Blue table', 'Green table']

/** A class with its students at two tables, one whose teacher keeps its list, and one with two teachers. */
export function addDemoClasses({ db, now, teacherId, teacher2Id, studentIds }: DemoSchool): void {
  const educationLevel = EDUCATION_LEVELS.find(({ name }) => name === '5')
  // Enrols the students right after making the class and returns its id, on which the teacher, the
  // grouping and the invitation build.
  const add = (title: string, code: string, subjectId: string, typeId: string, students: readonly string[]) => {
    const fields = { title, subject: { id: subjectId }, educationLevel, rosterType: { id: typeId }, ...yearFrom(now) }
    const id = addClass(db, newId(), teacherId, fields, code)
    for (const studentId of students) addToClass(db, id, studentId)
    return id
  }
  const sectionId = add('Maths 5B', 'MATH5', SUBJECTS.MATHEMATICS.ID, ROSTER_TYPES.STUDENT, studentIds)
  add('Reading Club', 'READ5', SUBJECTS.LITERATURE.ID, ROSTER_TYPES.TEACHER, studentIds.slice(3))
  addTeacher(
    db,
    add('Science 5', 'SCNC5', SUBJECTS.SCIENCE.ID, ROSTER_TYPES.STUDENT, studentIds.slice(0, 2)),
    teacher2Id,
  )

  // Students are dealt out in turn by the remainder: with two tables, places 0, 2 and 4 go to the
  // first and 1 and 3 to the second, so nobody sits at both.
  const groups = TABLES.map((name, table) => ({
    name,
    students: studentIds.filter((_, index) => index % TABLES.length === table).map((id) => ({ id })),
  }))
  // Must follow the enrolment, because storeGrouping passes over students who do not attend the
  // class.
  storeGrouping({ db, newId }, { id: newId(), sectionId, name: 'Tables', description: '' }, groups)

  // The first student gets a parent outright, the second only an invitation for one.
  const [amara = '', ben = ''] = studentIds
  addParent(db, { id: newId(), studentId: amara, email: 'ilka.novak@family.example', name: 'Ilka Novak' })
  keepInvitation(db, now, newSecret(), { classId: sectionId, studentId: ben, email: 'r.castillo@family.example' })
}
