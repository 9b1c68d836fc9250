/*
 * Offers teachers the routes for an assignment that is delivered to a class: delivering, looking,
 * closing, deleting, exporting and scoring. Each handler first turns the id it was sent into a
 * record through one of the `require…` functions and works with that record from then on. Changes
 * come next, and students are told last, so that what they fetch is already the new state. Answers
 * about a response or a tracker are built in `toWire.ts`.
 */
import type { IncomingHttpHeaders } from 'node:http'
import { z } from 'zod'
import type { AssessmentResult } from '../../../contract/assignments.ts'
import type { Bus } from '../../bus/Bus.ts'
import { id, line } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import { resource } from '../../http/resource.ts'
import { isGone } from '../../store/isGone.ts'
import { inTurn } from '../../work/inTurn.ts'
import { countResponses } from '../assessmentEngine/classCounts.ts'
import { deleteAnswers, findDelivery } from '../assessmentEngine/records.ts'
import { toStudentCounts } from '../classes/deliveredWork.ts'
import { requireTaught } from '../classes/rights.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { isTimeZone } from '../reports/intervals.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { assignToClass, DELIVERY } from './assignToClass.ts'
import { closeAssignment } from './closeAssignment.ts'
import { deleteHomework, deleteTracker } from './deleteTracker.ts'
import { exportResults } from './exportResults.ts'
import { followAssignment, isFollowing } from './followAssignment.ts'
import { listDeliveryTokens, selectTrackers } from './records.ts'
import { reDeliver } from './responseSteps.ts'
import { requireOfType, requireResponse, requireTracker } from './rights.ts'
import { SCORE_UPDATE, scoreResponse } from './scoreResponse.ts'
import { tellMarks, tellStudents } from './tellStudents.ts'
import { listSittings, responseToWire, trackerDetailsToWire } from './toWire.ts'

const access = 'TEACHER_ASSIGNMENT_ACCESS'

type Asked = Reader & { body: { id: string } }
type AskedByPage = Asked & { headers: IncomingHttpHeaders }

/**
 * Two routes share this object, so a change here alters both.
 */
const details = {
  access,
  body: { id },
  // The answer is built from the tracker that `followAssignment` returns, not from the one that
  // was looked up before, which may be behind the assignment.
  answer: (call: AskedByPage) => {
    const tracker = followAssignment(call, requireTracker(call, call.body.id), languageOf(call.headers))
    return trackerDetailsToWire(call, tracker)
  },
} as const

/**
 * The tracker is looked up first, so if that throws, the switch stays as it is and nobody is told.
 * The flag is stored as 1 or 0.
 */
function setShowScores(call: Asked & { bus: Bus }, isShown: boolean): void {
  const { id } = requireTracker(call, call.body.id)
  call.db.run('UPDATE assignment_tracker SET show_scores = ? WHERE id = ?', Number(isShown), id)
  tellMarks(call, id)
}

/** What the teachers of a class do with an assignment that is delivered to it. */
export const assignmentTrackers = resource({
  'POST /assignment/assignToClass': {
    access,
    body: DELIVERY,
    answer: (call) => {
      const tracker = assignToClass(call, call.body, languageOf(call.headers))
      // It may be due sooner than an open page says.
      tellStudents(call, tracker)
      return { assignmentTrackerId: tracker.id }
    },
  },
  'POST /assignment/tracker/details/find': details,
  'POST /assignment/tracker/fetchStudentDetailsForScoringById': details,
  'POST /assignment/tracker/scores/show': { access, body: { id }, answer: (call) => setShowScores(call, true) },
  'POST /assignment/tracker/scores/hide': { access, body: { id }, answer: (call) => setShowScores(call, false) },
  'POST /assignment/tracker/close': {
    access,
    body: { id },
    answer: (call) => {
      // What gets closed is the result of `followAssignment`, so the order of the two calls
      // counts. Both run within one `together`, and the students are told after it has returned.
      call.db.together(() => closeAssignment(call, followAssignment(call, requireTracker(call, call.body.id))))
      tellStudents(call, call.body)
    },
  },
  'POST /assignment/tracker/delete': {
    access,
    body: { id },
    answer: async (call) => {
      // Deleting a tracker that is already gone is answered like a success, without reaching
      // `requireTracker`. A repeated request therefore does no harm.
      if (isGone(call.db, 'assignment_tracker', call.body.id)) return undefined
      const tracker = requireTracker(call, call.body.id)
      // The tokens lead to the answers, so they are listed while the tracker still exists.
      await deleteAnswers(call.db, listDeliveryTokens(call.db, tracker.id))
      await deleteHomework(call, 'id', tracker.id)
      // The slow deletions are awaited above; removing the tracker itself is left to the returned
      // function, which runs without a pause. If one of the awaited steps fails, the tracker is
      // still there and the deletion can be asked for again.
      return () => {
        deleteTracker(call, tracker)
        call.bus.review()
      }
    },
  },
  /** How many open trackers follow the assignment with this id, in one class if that is named. */
  'POST /assignment/tracker/inprogress/find': {
    access,
    body: { id, sectionId: id.optional() },
    answer: (call) => {
      const { objectId } = requireOfType(call, call.body.id, 'ASSIGNMENT', 'read')
      // Without a `sectionId` this is undefined and goes into the query as null. `coalesce` then
      // compares `class_id` with itself, which lets every class through; with one, only that class
      // matches.
      const classId = call.body.sectionId && requireTaught(call, call.body.sectionId).id
      const where = 'assignment_id = ? AND class_id = coalesce(?, class_id)'
      const trackers = selectTrackers(call.db, where, objectId, classId ?? null)
      return trackers.filter((tracker) => isFollowing(call, tracker)).length
    },
  },
  'GET /assignment/tracker/result/export': {
    access,
    query: { assignmentTrackerId: id, timeZone: line.refine(isTimeZone).catch('UTC') },
    answer: (call) => {
      // A time zone that is missing or unknown has already become UTC through the `catch` of the
      // query's field.
      const { assignmentTrackerId, timeZone } = call.query
      return exportResults(call.db, requireTracker(call, assignmentTrackerId), timeZone, languageOf(call.headers))
    },
  },

  'POST /assignment/getResponse': {
    access,
    body: { id },
    answer: (call) => responseToWire(call, requireResponse(call, call.body.id, 'teacher')),
  },
  /** The assessments that the student has begun. */
  'POST /assignment/getAssessmentsForScoring': {
    access,
    body: { id },
    answer: (call): Promise<AssessmentResult[]> => {
      const open = requireResponse(call, call.body.id, 'teacher')
      const studentId = open.response.studentId!
      // CREATED means not begun. ENDED stays in the list, so a sitting that was cut off with the
      // work can still be scored.
      const begun = listSittings(call.db, open).filter(({ status }) => status !== 'CREATED')
      // `isUnderWay` relies on `listSittings`: once the work takes no more assessments, a STARTED
      // sitting arrives here as ENDED and counts as finished. If the delivery can't be found, its
      // date is undefined.
      return inTurn(begun, async ({ assessmentId, assessmentTrackerId: assessmentToken, name, status }) => ({
        ...{ assessmentId, assessmentToken, assessmentName: name, studentId },
        isUnderWay: status === 'STARTED',
        deliveredDate: findDelivery(call.db, assessmentToken)?.deliveredAt,
        ...toStudentCounts(await countResponses(call, assessmentToken, studentId)),
      }))
    },
  },
  'POST /assignment/reDeliver': {
    access,
    body: { id, assessmentTokens: z.array(line).max(500).optional() },
    // Leaving out `assessmentTokens` means an empty list, so `reDeliver` gets no assessment named.
    answer: (call) => {
      const open = requireResponse(call, call.body.id, 'teacher')
      reDeliver(call, open, call.body.assessmentTokens ?? [])
      tellStudents(call, open.tracker)
    },
  },
  'POST /assignment/updateScoreAndNotes': {
    access,
    body: SCORE_UPDATE,
    answer: (call) => {
      // If both ids are sent, the group's wins, and the scores go to the group's response.
      const responseId = call.body.groupAssignmentId ?? call.body.studentAssignmentId ?? ''
      const open = requireResponse(call, responseId, 'teacher')
      // `noteSave` gets the time that the page knew of before anything is scored. If it throws,
      // `scoreResponse` doesn't run.
      call.db.together(() => {
        noteSave(call, responseId, call.body.lastUpdatedOn)
        scoreResponse(call.db, open, call.body)
      })
      tellMarks(call, open.tracker.id, responseId)
      // The response is looked up again because `open` was read before the scores changed.
      return responseToWire(call, requireResponse(call, responseId, 'teacher'))
    },
  },
})
