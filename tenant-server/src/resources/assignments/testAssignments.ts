/*
 * Sets up the school, sign-ins and assignment that the assignment tests start from, and wraps the
 * requests they repeat. A test usually calls startWithAssignment, then deliver for a delivery's
 * id, and passes that id to open or turnIn together with a student. The rubric builders work in
 * two steps: rubricOf makes what is sent, and gradingOf needs the rubric that came back from
 * saving, because only that has ids.
 */
import type { Rubric } from '#assignments/rubrics/model/Rubric.ts'
import { rowsOf } from '#assignments/rubrics/model/rubricPoints.ts'
import type { Assignment, StudentAssignment, TrackerDetails } from '../../../contract/assignments.ts'
import type { Store } from '../../store/Store.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { classIdOf, dataOf, idOf } from '../classes/testClasses.ts'

const HOUR = 60 * 60_000
/**
 * Date.UTC counts months from zero, so the first 8 means September and the last one the hour.
 */
export const NOW = Date.UTC(2026, 8, 1, 8)

export const refused = (key: string) => ({ errorMsgKeys: [`assignment.refusals.${key}`] })

/**
 * Looks only at entries in a user's drive that aren't deleted. A wrong name isn't reported here
 * but fails where the result is used.
 */
export const entryNamed = (db: Store, name: string) =>
  db.one<{ id: string; objectId: string }>(
    "SELECT id, object_id AS objectId FROM drive_entry WHERE name = ? AND deleted = 0 AND place = 'user_drive'",
    name,
  )!

/** Rows with a cell for each of the points; a teacher's text says "secret". */
export function rubricOf(rows: number, points = [5, 3, 2]) {
  // With the default points the first column is worth 5 and reads "secret 5" for teachers and
  // "level 5" for students, so a test can search an answer for "secret".
  const ratingList = points.map((value) => ({ value, teacherText: `secret ${value}`, studentText: `level ${value}` }))
  const criteria = Array.from({ length: rows }, (_, row) => ({ teacherText: `Row ${row}`, ratingList }))
  return {
    name: 'Essay rubric',
    criteriaList: [{ header: true, ratingList: points.map((value) => ({ value })) }, ...criteria],
  }
}

/** Chooses in each row the rating in that column. */
export function gradingOf(rubric: Rubric, columns: number[]) {
  // Columns count from 0, one for each row from the top: [0, 2] picks 5 points in the first row
  // and 2 in the second with the default points. A shorter list leaves the later rows without a
  // grade.
  const criteriaGradeDTOs = columns.map((column, row) => {
    const rubricCriteria = rowsOf(rubric)[row]!
    return { rubricCriteria, rubricCriteriaRatingSelected: { id: rubricCriteria.ratingList![column]!.id } }
  })
  return { criteriaGradeDTOs }
}

/** The demo school, whose teacher has made an empty assignment. */
export async function startWithAssignment() {
  const server = await startTestServer()
  const { db } = server
  const [teacher, amara, ben, chloe] = await Promise.all([
    server.signIn('teacher'),
    server.signIn('student1'),
    server.signIn('student2'),
    server.signIn('student3'),
  ])
  const assignment = await dataOf<Required<Assignment>>(teacher, 'POST /assignment/create', { name: 'Essay' })
  const students = (...numbers: number[]) => numbers.map((number) => ({ id: idOf(db, `student${number}`) }))
  // The delivery began an hour before NOW, so that students find their responses at once. The
  // score of 15 equals three rows at 5 points, the best result in the default rubric of
  // attachRubric.
  const wish = {
    assignmentId: assignment.id,
    sectionId: classIdOf(db, 'MATH5'),
    startDate: NOW - HOUR,
    dueDate: NOW + HOUR,
    scored: true,
    score: 15,
    studentList: students(1, 2, 3),
  }
  // What a test passes replaces the same fields of the wish, as in deliver({ score: 10 }).
  const deliver = async (more: object = {}) =>
    (await dataOf<TrackerDetails>(teacher, 'POST /assignment/assignToClass', { ...wish, ...more })).assignmentTrackerId
  // Takes the delivery's id and answers with the id of this student's response, which the other
  // student routes expect.
  const findOwn = (student: Ask, id: string) =>
    dataOf<string>(student, 'POST /assignment/student/findStudentAssignmentIdByAssignmentTrackerId', { id })
  const open = async (student: Ask, trackerId: string) =>
    dataOf<StudentAssignment>(student, 'POST /assignment/openResponse', { id: await findOwn(student, trackerId) })
  // Of the tables, the first has students 1, 3 and 5 and the others 2 and 4, so amara and chloe
  // share a group and ben is outside it.
  return {
    ...{ server, db, teacher, amara, ben, chloe, assignment, students, wish, deliver, findOwn, open },
    details: (id: string) => dataOf<TrackerDetails>(teacher, 'POST /assignment/tracker/details/find', { id }),
    /** Answers with the response's id. */
    turnIn: async (student: Ask, trackerId: string) => {
      // Work has to be opened before it can be turned in; if the test has opened it already, this
      // does no harm.
      const { id } = await open(student, trackerId)
      await dataOf(student, 'POST /assignment/turnIn', { id })
      return id
    },
    add: (name: string) =>
      dataOf<{ id: string }>(teacher, 'POST /assignment/addResource', {
        id: entryNamed(db, name).id,
        assignmentId: assignment.id,
      }),
    attachRubric: async (sent = rubricOf(3)) => {
      const rubric = await dataOf<Rubric>(teacher, 'POST /rubric/save', sent)
      await dataOf(teacher, 'POST /assignment/saveRubric', { id: assignment.id, rubricId: rubric.id })
      return rubric
    },
    // Gives back the plain answer without dataOf, so that a test can look at a refusal as well.
    score: (studentAssignmentId: string, update: object) =>
      teacher('POST /assignment/updateScoreAndNotes', { studentAssignmentId, ...update }),
    tables: db
      .values<string>("SELECT id FROM student_group WHERE name LIKE '% table' ORDER BY position")
      .map((id, table) => ({ groupId: id, studentList: table === 0 ? students(1, 3, 5) : students(2, 4) })),
  }
}
