/*
 * Runs the import job in two phases: it first fetches the students of each course, then writes
 * classes, accounts and class lists in one closing step. Two tables make a repeated run harmless:
 * `google_class` leads from a course to its class, and `provider_identity` from a Google user id
 * to an account. What is found there is used again, and only the rest is made.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { GOOGLE_PROVIDER, LONGEST_TITLE, yearFrom } from '../../../contract/classes.ts'
import { cleanName } from '../../http/cleanName.ts'
import { findStudents } from '../classes/records.ts'
import { addClass } from '../classes/saveClass.ts'
import { addStudentAccount, addToClass, removeStudent } from '../classes/students.ts'
import { addTeacher } from '../classes/teachers.ts'
import { tellRoster } from '../classes/tellRoster.ts'
import type { JobCall, JobKind } from '../jobs/JobKind.ts'
import { type Course, type CourseStudent, listStudents } from './classroomApi.ts'

type Import = JobCall<Course[]>

/** Makes classes of courses, or brings their lists up to date. Nothing changes until Google has told everything. */
export const importCourses: JobKind<Course[]> = {
  name: 'google-classroom',
  async run(job) {
    const lists: [Course, CourseStudent[]][] = []
    for (const course of job.input) lists.push([course, await listStudents(job, course.id)])
    // The callback runs without a pause, so whatever has to be awaited must be fetched before it.
    job.finish(() => {
      for (const [course, students] of lists) syncStudents(job, findOrAddClass(job, course), students)
      return {}
    })
  },
}

/** A course that a colleague has imported gets a second teacher. */
function findOrAddClass({ db, user, now, newId }: Import, course: Course): string {
  const known = db.value<string>('SELECT class_id FROM google_class WHERE course_id = ?', course.id)
  if (known) {
    // Also runs when the caller teaches the class already, so `addTeacher` has to bear a repeat.
    // The title of a known class stays as it is.
    addTeacher(db, known, user.id, now)
    return known
  }
  // Without a section the joined name ends in a space, which `trim` takes off before the cut.
  const title = cleanName(`${course.name} ${course.section ?? ''}`)
    .trim()
    .slice(0, LONGEST_TITLE)
  const fields = { title, rosterType: { id: ROSTER_TYPES.STUDENT }, ...yearFrom(now) }
  const id = addClass(db, newId(), user.id, fields, undefined, now)
  db.run('INSERT INTO google_class (class_id, course_id) VALUES (?, ?)', id, course.id)
  return id
}

function syncStudents(job: Import, classId: string, students: CourseStudent[]): void {
  // `?? []` makes `flatMap` drop those who have no student account to enrol.
  const ids = students.flatMap((student) => findOrAddStudent(job, student) ?? [])
  // The course's list is the whole truth: whoever isn't on it leaves the class, and an empty list
  // empties the class. The loop below passes those already enrolled as well.
  for (const { id } of findStudents(job.db, classId)) if (!ids.includes(id)) removeStudent(job, classId, id)
  for (const id of ids) addToClass(job.db, classId, id, job.now)
  tellRoster(job, classId)
}

/** Only Google's own id tells who somebody is. A teacher who sits in a course is no student of the school. */
function findOrAddStudent(job: Import, { userId, profile }: CourseStudent): string | undefined {
  const known = job.db.one<{ id: string; type: string }>(
    'SELECT id, type FROM provider_identity JOIN account ON id = account_id WHERE provider = ? AND subject = ?',
    GOOGLE_PROVIDER,
    userId,
  )
  if (known) return known.type === 'STUDENT' ? known.id : undefined
  const id = addStudentAccount(job, {
    firstName: profile?.name?.givenName ?? '',
    lastName: profile?.name?.familyName ?? '',
  })
  // Written at once, so that a student who also sits in the next course of this job is found there
  // and not made twice.
  job.db.run(
    'INSERT INTO provider_identity (provider, subject, account_id) VALUES (?, ?, ?)',
    GOOGLE_PROVIDER,
    userId,
    id,
  )
  return id
}
