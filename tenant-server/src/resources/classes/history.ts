/*
 * Serves what is left of a class's past sessions: lessons delivered, their dates, and sessions
 * with polls, along with deleting them. The queries return the newest first, and inOrder turns the
 * list round on request. Access hangs on the class, except for sessions without one, which are
 * found by their teacher.
 */
import type { DeliveredLesson, DeliveryDate, PollSession } from '../../../contract/classes.ts'
import { id } from '../../http/fields.ts'
import { pageQuery } from '../../http/paging.ts'
import { resource } from '../../http/resource.ts'
import { deleteInSlices } from '../../store/deleteInSlices.ts'
import { isGone } from '../../store/isGone.ts'
import type { Store } from '../../store/Store.ts'
import { listOpenDeliveries } from '../assessmentEngine/classCounts.ts'
import { findLessonEntry } from '../lessons/rights.ts'
import { deletePolls } from '../polls/deletePolls.ts'
import { findPollsBySession } from '../polls/listPolls.ts'
import { requirePoll } from '../polls/rights.ts'
import { requireTaught } from './rights.ts'

const { sortDirection } = pageQuery
/**
 * Contains a placeholder for the class id, so that id must be the first parameter of a query that
 * puts its own condition after it.
 */
const DELIVERIES = 'delivered_lesson JOIN session_tracker ON session_tracker.id = tracker_id AND class_id = ?'

/** The lessons and polls of a class's past sessions. Both lists are sorted by time, the newest first unless asked. */
export const history = resource({
  'POST /class/getDeliveredLessons': {
    access: 'staff',
    body: { classId: id, sortDirection },
    answer: (call) => inOrder(findDeliveredLessons(call.db, requireTaught(call, call.body.classId).id), call.body),
  },
  'POST /class/getDeliveredDatesForLesson': {
    access: 'staff',
    body: { classId: id, lessonId: id },
    // A stored former_teacher takes precedence over the name on the account.
    answer: (call) =>
      call.db.all<DeliveryDate>(
        `SELECT tracker_id AS id, delivered_at AS deliveredDate,
           coalesce(former_teacher, trim(first_name || ' ' || last_name)) AS teacherDisplayName
         FROM ${DELIVERIES} JOIN account ON account.id = teacher_id WHERE lesson_id = ? ORDER BY delivered_at DESC`,
        requireTaught(call, call.body.classId).id,
        call.body.lessonId,
      ),
  },
  /** The lesson itself stays. */
  'POST /class/deleteDeliveredLesson': {
    access: 'CLASS_MANAGE',
    body: { classId: id, lessonId: id },
    // Removes every delivery of the lesson in this class at once, while deliveries to other
    // classes are kept.
    answer: (call) => {
      call.db.run(
        'DELETE FROM delivered_lesson WHERE tracker_id IN (SELECT id FROM session_tracker WHERE class_id = ?) AND lesson_id = ?',
        requireTaught(call, call.body.classId).id,
        call.body.lessonId,
      )
    },
  },
  /** Without a class: the teacher's own sessions that had none, and the assessments given in them. */
  'POST /class/getSessions': {
    access: 'staff',
    body: { classId: id.optional(), sortDirection },
    answer: (call) => {
      const { db, user, body } = call
      if (body.classId) {
        const found = findPollSessions(db, 'class_id = ?', requireTaught(call, body.classId).id)
        return { sessionTrackers: inOrder(found, body) }
      }
      // With no class to check, the condition on the teacher's id is what keeps out the sessions
      // of others.
      const found = findPollSessions(db, 'class_id IS NULL AND teacher_id = ?', user.id)
      return { sessionTrackers: inOrder(found, body), assessments: listOpenDeliveries(call, user.id) }
    },
  },
  'POST /class/deletePolls': {
    access: 'CLASS_MANAGE',
    body: { sessionId: id },
    answer: async (call) => {
      const { db, body } = call
      const classId = db.value<string | null>('SELECT class_id FROM session_tracker WHERE id = ?', body.sessionId)
      // The class comes from the stored session, not from the request, so the right is checked
      // against the class that the polls belong to.
      requireTaught(call, classId ?? undefined)
      // Every poll must pass requirePoll before the first response is deleted; one refusal stops
      // the whole request.
      const ids = findPollsBySession(call, body.sessionId).map((poll) => requirePoll(call, poll.id).id)
      // The responses go first and in slices. As this is awaited, a poll may be deleted by another
      // request meanwhile, so the function handed back asks again which polls are still there.
      await deleteInSlices(db, 'poll_response', 'poll_id IN (SELECT value FROM json_each(?))', JSON.stringify(ids))
      return () =>
        deletePolls(
          call,
          ids.filter((id) => !isGone(db, 'poll', id)),
        )
    },
  },
})

/**
 * Relies on rows that come newest first, and reverses the given array in place, so pass it a list
 * that nothing else uses.
 */
function inOrder<Row>(newestFirst: Row[], asked: { sortDirection?: string }): Row[] {
  return asked.sortDirection === 'ASC' ? newestFirst.reverse() : newestFirst
}

/** Each once, with its last delivery and the name that it had then. */
function findDeliveredLessons(db: Store, classId: string): DeliveredLesson[] {
  // With max() as the only aggregate, SQLite takes the bare name column from the row that holds
  // the maximum. Delivered at 10 as A and at 20 as B, a lesson is listed once, as B with 20.
  return db
    .all<{ id: string; name: string; startDate: number }>(
      `SELECT lesson_id AS id, name, max(delivered_at) AS startDate FROM ${DELIVERIES}
       GROUP BY lesson_id ORDER BY startDate DESC, lesson_id`,
      classId,
    )
    .map(({ id, name, startDate }) => {
      // Without an entry the lesson is still listed, marked as deleted, since its name comes from
      // the delivery.
      const entry = findLessonEntry(db, id)
      return {
        id,
        name,
        hasAssessment: Boolean(entry?.hasAssessment),
        isDeleted: !entry,
        sessionTracker: { startDate },
      }
    })
}

/** By the times of their first polls: a session without a class may begin hours before, when the former one ends. */
function findPollSessions(db: Store, where: string, id: string): PollSession[] {
  // The condition becomes part of the SQL text, so it must be fixed text with exactly one
  // placeholder, for the id. Sessions without polls have no startDate and drop out.
  return db
    .all<PollSession>(
      `SELECT id, (SELECT min(started_at) FROM poll WHERE tracker_id = session_tracker.id) AS startDate
       FROM session_tracker WHERE ${where} AND startDate IS NOT NULL ORDER BY startDate DESC, id`,
      id,
    )
    .map((session) => ({
      ...session,
      lessons: db.all('SELECT name FROM delivered_lesson WHERE tracker_id = ? ORDER BY delivered_at', session.id),
    }))
}
