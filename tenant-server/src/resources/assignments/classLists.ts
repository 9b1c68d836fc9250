/*
 * Reads the lists of delivered assignments, for the teachers of a class and for a student, and
 * writes nothing. The teacher's list asks the database just whether a delivery has something to
 * score, while the exact counts are worked out from the responses of one delivery at a time. A
 * student's list joins their responses to the deliveries and adds the scores that are shown. The
 * queries written here set no order, so a caller that needs one has to sort.
 */
import { effectiveScore } from '#assignments/assignments/services/effectiveScore.ts'
import type { AssignmentCounts, DeliveredAssignment, OwnAssignment } from '../../../contract/classes.ts'
import type { Store } from '../../store/Store.ts'
import type { Reader } from '../drive/core/Entry.ts'
import {
  findResponse,
  findTracker,
  IS_RESET,
  isGivenBack,
  listScoredResponses,
  type Response,
  selectResponses,
  selectTrackers,
} from './records.ts'

/**
 * `now` is read only by `listOwnResponses`; the others get by with `db`.
 */
type Moment = Pick<Reader, 'db' | 'now'>

/**
 * The ids travel as one JSON array, so a single placeholder serves any number of classes. An empty
 * array matches none.
 */
const OF_CLASSES = 'class_id IN (SELECT value FROM json_each(?))'

/** Turned in without a score that counts, as `effectiveScore` has it. Counting every list's responses would take long. */
const TO_SCORE = `SELECT 1 FROM assignment_response response
  WHERE tracker_id = tracker.id AND status = 'COMPLETED' AND group_response_id IS NULL AND max_score IS NOT NULL
    AND (earlier_score OR ${IS_RESET} OR coalesce(typed_score, iif(rubric_max_score = max_score, rubric_score, NULL)) IS NULL)`

/**
 * `TO_SCORE` refers to `tracker.id`, so the table must keep the alias `tracker`. A rubric's score
 * counts there only if both maximums agree: with no typed score, a rubric out of 12 in a delivery
 * out of 15 still waits, and one out of 15 does not.
 */
export function listClassTrackers({ db }: Moment, classIds: readonly string[]): DeliveredAssignment[] {
  const sql = `SELECT id, title, class_id AS sectionId, due_date AS dueDate, closed_at, max_score, group_work,
      EXISTS (${TO_SCORE}) AS to_score
    FROM assignment_tracker tracker WHERE ${OF_CLASSES}`
  // SQLite hands back numbers or null for these four columns. They are taken out of the row and
  // returned as booleans under other names.
  type Row = DeliveredAssignment & Record<'closed_at' | 'max_score' | 'group_work' | 'to_score', number | null>
  return db.all<Row>(sql, JSON.stringify(classIds)).map(({ closed_at, max_score, group_work, to_score, ...row }) => ({
    ...row,
    isToScore: to_score === 1,
    isClosed: closed_at !== null,
    scorable: max_score !== null,
    groupAssignment: group_work === 1,
  }))
}

/** Of a group delivery, the groups are counted. What is turned in for an unscored one waits for nothing. */
export function countTrackerResponses({ db }: Moment, trackerId: string): AssignmentCounts {
  const tracker = findTracker(db, trackerId)!
  const all = listScoredResponses(db, tracker)
  // Leaves out the responses of students who work in a group, so that a group's work counts once.
  // Two groups of three make `studentsCount` 6 and `groupsCount` 2, but just 2 works.
  const works = all.filter(({ groupResponseId }) => !groupResponseId)
  const turnedIn = works.filter(({ status }) => status === 'COMPLETED')
  // Subtracted from `turnedIn` below, which adds up only while `isToScore` is set on completed
  // works alone.
  const toScoreCount = works.filter(({ isToScore }) => isToScore).length
  return {
    groupsCount: all.filter(({ studentId }) => !studentId).length,
    studentsCount: all.filter(({ studentId }) => studentId).length,
    submittedScoredCount: turnedIn.length - toScoreCount,
    submittedNotScoredCount: toScoreCount,
    inProgressCount: works.filter(({ status }) => status === 'OPENED').length,
    notStartedCount: works.filter(({ status }) => status === 'CREATED').length,
  }
}

export function listOwnResponses({ db, now }: Moment, studentId: string, classIds: readonly string[]): OwnAssignment[] {
  // A delivery whose start lies ahead stays hidden while the response is still `CREATED`; one that
  // has moved on is listed whatever the start date. The values must follow the placeholders:
  // student, time, classes.
  const sql = `SELECT response.id, tracker.id AS assignmentTrackerId, title, class_id AS sectionId, due_date AS dueDate,
      status, first_submitted_at AS firstSubmittedAt, closed_at
    FROM assignment_response response JOIN assignment_tracker tracker ON tracker.id = tracker_id
    WHERE account_id = ? AND (start_date <= ? OR status <> 'CREATED') AND ${OF_CLASSES}`
  type Row = OwnAssignment & Pick<Response, 'status' | 'firstSubmittedAt'> & { closed_at: number | null }
  // Fetched once for the whole list. A response without a shown score isn't in the map, so its
  // `score` is undefined.
  const scores = listShownScores(db, studentId, classIds)
  return db.all<Row>(sql, studentId, now, JSON.stringify(classIds)).map(({ closed_at, firstSubmittedAt, ...row }) => ({
    ...row,
    isGivenBack: isGivenBack({ status: row.status, firstSubmittedAt }),
    isClosed: closed_at !== null,
    score: scores.get(row.id),
  }))
}

/** A student's scores, by their responses. */
function listShownScores(db: Store, studentId: string, classIds: readonly string[]) {
  const shown = `show_scores AND max_score IS NOT NULL AND ${OF_CLASSES}`
  // Serves twice: its keys limit the responses read below, and its values give each response its
  // tracker, which is why the lookup there can't miss.
  const trackers = new Map(selectTrackers(db, shown, JSON.stringify(classIds)).map((tracker) => [tracker.id, tracker]))
  const where = 'account_id = ? AND tracker_id IN (SELECT value FROM json_each(?))'
  const scores = new Map<string, { given: number; most: number }>()
  for (const response of selectResponses(db, where, studentId, JSON.stringify([...trackers.keys()]))) {
    const tracker = trackers.get(response.trackerId)!
    const group = findResponse(db, response.groupResponseId)
    const given = effectiveScore(tracker, response, group)
    // Compared with null so that a score of 0 is listed too. `maxScore` is set here because
    // `shown` asks for it.
    if (given !== null) scores.set(response.id, { given, most: tracker.maxScore! })
  }
  return scores
}
