/*
 * Serves what a student does with their work on a delivered assignment: find it, open it, write,
 * add files and lessons, and turn it in. A route first fetches the response or folder through the
 * checks of the rights, which throw a refusal, and then hands it to a step or a copy that changes
 * it. A response begins as CREATED and has no folder until openResponse makes one, so adding
 * anything needs the opening first. Turning in ends that, for a whole group at once where the work
 * is shared.
 */
import type { WorkOfLesson } from '../../../contract/assignments.ts'
import { id } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { cleanAhead } from '../../richText/cleanAhead.ts'
import { denied } from '../classes/rights.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import type { Actor, Reader } from '../drive/core/Entry.ts'
import { entryName } from '../drive/fields.ts'
import { findLessonEntry, requireLesson } from '../lessons/rights.ts'
import { lessonToWire } from '../lessons/toWire.ts'
import { requireResource, richText } from './assignments.ts'
import { followAssignment } from './followAssignment.ts'
import { findSubmitter, findTracker, listTrackerResources, workOf } from './records.ts'
import { addEmptyLesson, openResponse, saveText, turnIn } from './responseSteps.ts'
import {
  findOwnResponse,
  requireAtWork,
  requireOwnFolder,
  requireResponse,
  requireWorkOfLesson,
  takesWork,
} from './rights.ts'
import { tellStudents } from './tellStudents.ts'
import { resourceToWire, responseToWire } from './toWire.ts'

/**
 * Two routes ask for something else: making a lesson needs the right to lessons, and turning in
 * only a sign-in, because a teacher may do it too.
 */
const access = 'STUDENT_ASSIGNMENT_ACCESS'

/** A student's work on a delivered assignment. */
export const assignmentResponses = resource({
  'POST /assignment/student/findStudentAssignmentIdByAssignmentTrackerId': {
    access,
    body: { id },
    // An unknown delivery and one without a response of this student get the same denial. Before
    // the start date a response that is still CREATED counts as missing, but one already opened is
    // found.
    answer: (call) => {
      const tracker = findTracker(call.db, call.body.id)
      const response = tracker && findOwnResponse(call, tracker)
      if (!response) throw denied()
      return response.id
    },
  },
  /** Reading doesn't count as beginning. */
  'POST /assignment/student/fullyLoaded': {
    access,
    body: { studentAssignmentId: id },
    answer: (call) => readOwn(call, call.body.studentAssignmentId),
  },
  'POST /assignment/openResponse': {
    access,
    body: { id },
    answer: (call) => {
      openResponse(call, requireResponse(call, call.body.id, 'student'))
      // Read anew, because the response fetched for the opening still says CREATED. Opening a
      // second time changes nothing and simply gives this answer.
      return readOwn(call, call.body.id)
    },
  },
  'POST /assignment/saveResponse': {
    access,
    body: { id, response: richText, loaded: richText.optional() },
    // Cleaning is awaited first, and the response is fetched only inside the returned function, so
    // work that was turned in or closed meanwhile is judged by its state at storing. The empty
    // default of loaded serves the cleaning alone; saveText gets the body, where it may be
    // undefined.
    answer: async (call) => {
      const { id, response, loaded = '' } = call.body
      const storeCleaned = await cleanAhead([response, loaded])
      return () => storeCleaned(() => saveText(call, requireResponse(call, id, 'student'), call.body))
    },
  },
  'POST /assignment/addResponseResource': {
    access,
    body: { id, folderId: id },
    answer: (call) => copyIntoResponse(call, call.body.id, call.body.folderId),
  },
  /** Copies one of the teacher's resources. */
  'POST /assignment/student/resource/download': {
    access,
    body: { id, studentAssignmentTrackerId: id },
    answer: (call) => {
      // Despite its name the field holds a response's id. Unopened work has no folder, so without
      // this check the student would get a bare denial instead of hearing that the work isn't
      // open.
      const { response } = requireAtWork(requireResponse(call, call.body.studentAssignmentTrackerId, 'student'))
      return copyIntoResponse(call, call.body.id, workOf(call.db, response).folderId ?? '')
    },
  },
  'POST /assignment/addResponseLesson': {
    access: 'LESSON_ACCESS',
    body: { name: entryName, folderId: id },
    answer: (call) => {
      // Has to come before the lesson is stored, since the folder is then passed on as the
      // trustedParent.
      const folder = requireOwnFolder(call, call.body.folderId)
      return resourceToWire(addEmptyLesson(call, call.body.name, folder))
    },
  },
  'POST /assignment/viewTeacherLesson': {
    access,
    body: { lessonId: id, studentAssignmentId: id },
    answer: (call) => {
      const { lessonId, studentAssignmentId } = call.body
      const { tracker } = requireResponse(call, studentAssignmentId, 'student')
      // Being able to read a lesson isn't enough: it must belong to this delivery. The status
      // isn't asked, so the lesson can still be viewed after the work is turned in.
      if (!listTrackerResources(call.db, tracker.id).some(({ objectId }) => objectId === lessonId)) throw denied()
      return { lesson: lessonToWire(call, requireLesson(call, lessonId, 'read')) }
    },
  },
  'POST /assignment/student/findWorkOfLesson': {
    access,
    body: { id },
    answer: (call): WorkOfLesson => {
      // A deleted lesson still leads to its work.
      const lesson = findLessonEntry(call.db, call.body.id, { evenDeleted: true })
      if (!lesson) throw denied()
      const open = requireWorkOfLesson(call, lesson)
      // This is the reader's own response, even where the lesson lies in the folder of their
      // group.
      const { id, status } = open.response
      return { id, status, submittedBy: findSubmitter(call, open.response), isOpen: takesWork(open) }
    },
  },
  /** By the student, any member of the group, or a teacher for them. */
  'POST /assignment/turnIn': {
    access: 'signed-in',
    body: { id },
    answer: (call) => {
      const open = requireResponse(call, call.body.id, 'either')
      // Work that isn't OPENED, or whose assignment is closed, is refused here with a 409, so
      // turning in twice fails and nobody is told. The status is stored before the news goes out.
      turnIn(call, open)
      // Whoever still has one of its lessons open stops editing.
      tellStudents(call, open.tracker)
    },
  },
})

function readOwn(student: Reader, responseId: string) {
  const { tracker, response } = requireResponse(student, responseId, 'student')
  return responseToWire(student, { tracker: followAssignment(student, tracker), response })
}

/** A copy, so that nothing which is done to the original changes what is turned in. */
function copyIntoResponse(student: Actor, itemId: string, folderId: string) {
  const trustedParent = requireOwnFolder(student, folderId)
  return resourceToWire(copyEntry(student, requireResource(student, itemId), { trustedParent }))
}
