/*
 * Lets a teacher connect a Google account, import its courses as classes and follow the import.
 * The table `google_class` pairs each imported class with its course, and the summary and a
 * repeated import compare those pairs with the courses that Google lists now. The import route
 * only checks and starts a job; the status route is then asked with that job's id.
 */
import { z } from 'zod'
import { GOOGLE_REFUSALS, type GoogleClassroomSummary } from '../../../contract/classes.ts'
import { id } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { type Asking, denied, requireTaught } from '../classes/rights.ts'
import { authorizeAddress, connectCloud } from '../drive/outside/cloudAccess.ts'
import { findJob } from '../jobs/jobStatus.ts'
import { type ClassroomCall, type Course, listCourses, requireClassroom } from './classroomApi.ts'
import { importCourses } from './importCourses.ts'

const token = z.string().min(1).max(4000)
/**
 * Both ways of completing look the same to the client.
 */
const STATUS = { running: 'RUNNING', completed: 'COMPLETED', completed_with_errors: 'COMPLETED', failed: 'FAILED' }

/** Brings a teacher's courses in as classes. */
export const googleClassroom = resource({
  'POST /googleClassroom/connect': {
    access: 'CLASS_MANAGE',
    answer: (call) => ({ url: authorizeAddress(call, requireClassroom(call)) }),
  },
  'POST /googleClassroom/finishConnecting': {
    access: 'CLASS_MANAGE',
    body: { code: token, state: token },
    answer: (call) => connectCloud(call, requireClassroom(call), call.body),
  },
  'POST /class/getGoogleClassroomSummary': {
    access: 'CLASS_MANAGE',
    answer: async (call): Promise<GoogleClassroomSummary> => {
      const courses = await listCourses(call)
      const imported = [...findImported(call).values()]
      // If classes exist for courses A and B while Google lists A and C, this is 1; so C counts as
      // new, and B as imported but not active.
      const stillActive = courses.filter((course) => imported.includes(course.id)).length
      return {
        importedIntoOv: imported.length,
        newGoogleClassesNotImported: courses.length - stillActive,
        importedGoogleClassesNotActive: imported.length - stillActive,
      }
    },
  },
  /** All active courses, or only those of the named classes. The answer is the job's id. */
  'POST /class/importGoogleClassrooms': {
    access: 'CLASS_MANAGE',
    body: { classIds: z.array(id).min(1).max(100).optional() },
    answer: async (call) => {
      const { classIds } = call.body
      // Google is asked before the job starts, so a refusal answers this request and no job comes
      // into being.
      const input = classIds ? await findCoursesOf(call, classIds) : await listCourses(call)
      if (input.length === 0) throw refusal(409, GOOGLE_REFUSALS.noneActive)
      return call.jobs.start(importCourses, { ownerId: call.user.id, input })
    },
  },
  'POST /class/getGoogleClassroomImportStatus': {
    access: 'CLASS_MANAGE',
    body: { jobId: id },
    answer: ({ db, user, body }) => {
      const job = findJob(db, body.jobId)
      // A job that doesn't exist has the owner `undefined`, so it is denied just like somebody
      // else's job.
      if (job?.ownerId !== user.id) throw denied()
      return STATUS[job.status]
    },
  },
})

/** The course of each of the caller's classes that has one. */
function findImported({ db, user }: Asking): Map<string, string> {
  const rows = db.all<{ classId: string; courseId: string }>(
    'SELECT class_id AS classId, course_id AS courseId FROM google_class JOIN class_teacher USING (class_id) WHERE account_id = ?',
    user.id,
  )
  return new Map(rows.map(({ classId, courseId }) => [classId, courseId]))
}

async function findCoursesOf(call: ClassroomCall, classIds: string[]): Promise<Course[]> {
  const imported = findImported(call)
  // A class without a course puts `undefined` into the set, which the next line looks for. The set
  // also merges repeats, so a class named twice counts once below.
  const courseIds = new Set(classIds.map((classId) => imported.get(requireTaught(call, classId).id)))
  if (courseIds.has(undefined)) throw refusal(409, GOOGLE_REFUSALS.notImported)
  const courses = (await listCourses(call)).filter((course) => courseIds.has(course.id))
  // One ended course refuses the whole request: with two courses asked for and one listed, 1 < 2.
  if (courses.length < courseIds.size) throw refusal(409, GOOGLE_REFUSALS.notActive)
  return courses
}
