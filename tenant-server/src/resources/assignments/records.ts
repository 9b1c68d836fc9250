/*
 * Reads and writes the tables behind homework and turns their rows into trackers, responses and
 * gradings. The two select functions carry most reads: callers hand them a condition in SQL with
 * its values, and they add the aliases, turn SQLite's 0 and 1 into booleans and parse JSON. Groups
 * and their members are rows of one table, linked by groupResponseId, so code that handles work
 * has to know which of the two it holds. The score that counts is derived from a response, its
 * group and the tracker's scale on reading.
 */
import { effectiveScore, type Marks, type Scale } from '#assignments/assignments/services/effectiveScore.ts'
import type { AssignmentResource, ResponseStatus } from '../../../contract/assignments.ts'
import { NAMESAKE_LOGIN } from '../../auth/namesakes.ts'
import type { Store, Value } from '../../store/Store.ts'
import { withFlags } from '../../store/withFlags.ts'
import type { Reader } from '../drive/core/Entry.ts'
import type { StoredRubric } from '../rubrics/records.ts'

/**
 * What trackers copy from. The name and description aren't here but on the drive entry.
 */
export interface StoredAssignment {
  id: string
  instructions: string
  rubricId: string | null
}

/**
 * One class's copy of an assignment. Its texts, rubric and resources stay as copied until
 * followAssignment renews them.
 */
export interface Tracker extends Scale {
  id: string
  assignmentId: string
  classId: string
  teacherId: string | null
  /**
   * Empty in a new tracker, which lets it be filled a first time even if the class is over.
   */
  title: string
  description: string
  instructions: string
  /**
   * The whole rubric with the name of its entry, so ratings can be read without the original.
   */
  rubric: (StoredRubric & { name: string }) | null
  /**
   * Also becomes the delivery date of the assessments that no student has begun.
   */
  startDate: number
  dueDate: number
  showScores: boolean
  groupWork: boolean
  takesNewcomers: boolean
  isClosed: boolean
  closedAt: number | null
}

/** A student's, a member's (with `groupResponseId`) or a group's (without `studentId`). */
export interface Response extends Marks {
  id: string
  trackerId: string
  studentId: string | null
  firstName: string
  lastName: string
  name: string
  /** The student is on the class's list now. */
  isEnrolled: boolean
  /**
   * The id of the group's row in this same table; null for a group itself and for a student who
   * works alone.
   */
  groupResponseId: string | null
  groupId: string | null
  status: ResponseStatus
  /**
   * Null again once the work is given back.
   */
  submittedAt: number | null
  /** Of work that was given back since: when it was first turned in. */
  firstSubmittedAt: number | null
  submittedBy: string | null
  folderId: string | null
  lessonId: string | null
  notes: string
  overrideReason: string
}

/**
 * An empty list of grades counts as not rated, even where the row exists.
 */
export interface Grading {
  grades: { criterionId: string; ratingId: string; comment: string }[]
  comments: string
}

type Row = Record<string, Value>

/**
 * Takes the objectId of the drive entry, not the entry's own id.
 */
export function findAssignment(db: Store, id: string): StoredAssignment | undefined {
  return db.one('SELECT id, instructions, rubric_id AS rubricId FROM assignment WHERE id = ?', id)
}

/**
 * Replaces the whole row, so a caller who changes one field has to pass the other two as well.
 */
export function writeAssignment(db: Store, { id, instructions, rubricId }: StoredAssignment): void {
  db.run('INSERT OR REPLACE INTO assignment VALUES (?, ?, ?)', id, instructions, rubricId)
}

/**
 * The condition goes into the SQL as it stands; values belong in its placeholders.
 */
export function selectTrackers(db: Store, where: string, ...values: Value[]): Tracker[] {
  const sql = `SELECT id, assignment_id AS assignmentId, class_id AS classId, teacher_id AS teacherId, title,
      description, instructions, rubric, rubric_max_score AS rubricMaxScore, start_date AS startDate,
      due_date AS dueDate, max_score AS maxScore, show_scores AS showScores, group_work AS groupWork,
      takes_newcomers AS takesNewcomers, closed_at IS NOT NULL AS isClosed,
      closed_at AS closedAt
    FROM assignment_tracker WHERE ${where}`
  // A missing rubric is NULL, which String turns into 'null' and JSON.parse back into null.
  return db.all<Row>(sql, ...values).map((row) => ({
    ...withFlags<Tracker>(row, 'showScores', 'groupWork', 'takesNewcomers', 'isClosed'),
    rubric: JSON.parse(String(row.rubric)),
  }))
}

export const findTracker = (db: Store, id: string): Tracker | undefined => selectTrackers(db, 'id = ?', id)[0]

/** Of the table `response`. */
export const IS_RESET = `(typed_score IS NULL AND rubric_score IS 0
  AND NOT EXISTS (SELECT 1 FROM assignment_grading WHERE response_id = response.id AND grades <> '[]'))`

/** Students by last name, groups by their own. The clause is on the table `response`. */
export function selectResponses(db: Store, where: string, ...values: Value[]): Response[] {
  // The left join keeps groups, which have no account. A group's name wins over a person's; if the
  // login expression is NULL, the whole bracket falls away, as joining text to NULL gives NULL.
  // Enrolment is looked up at each reading, so it changes when a student leaves the class. The id
  // comes last in the order to keep people of the same name in a fixed sequence.
  const sql = `SELECT response.id, tracker_id AS trackerId, account_id AS studentId, first_name AS firstName,
      last_name AS lastName,
      coalesce(group_name, trim(first_name || ' ' || last_name) || coalesce(' (' || ${NAMESAKE_LOGIN} || ')', '')) AS name,
      group_response_id AS groupResponseId, group_id AS groupId, response.status, submitted_at AS submittedAt,
      first_submitted_at AS firstSubmittedAt, submitted_by AS submittedBy, folder_id AS folderId, lesson_id AS lessonId, notes, typed_score AS typedScore, score_override AS scoreOverride,
      override_reason AS overrideReason, rubric_score AS rubricScore, earlier_score AS isEarlier,
      EXISTS (SELECT 1 FROM class_student JOIN assignment_tracker tracker USING (class_id)
              WHERE tracker.id = tracker_id AND class_student.account_id = response.account_id) AS isEnrolled,
      ${IS_RESET} AS isReset
    FROM assignment_response response LEFT JOIN account ON account.id = account_id WHERE ${where}
    ORDER BY name_key(coalesce(group_name, last_name)), name_key(first_name), response.id`
  return db
    .all<Row>(sql, ...values)
    .map((row) => withFlags<Response>(row, 'scoreOverride', 'isEarlier', 'isEnrolled', 'isReset'))
}

/**
 * A null id finds nothing, since no row equals NULL in SQL.
 */
export const findResponse = (db: Store, id: string | null): Response | undefined =>
  selectResponses(db, 'response.id = ?', id)[0]

/** The record that holds the work: for a member, the group's. */
export const workOf = (db: Store, response: Response): Response =>
  response.groupResponseId ? findResponse(db, response.groupResponseId)! : response

/** Every response of a tracker with the score that counts, but for those of students who left without work or a score. */
export function listScoredResponses(
  db: Store,
  tracker: Tracker,
): (Response & { score: number | null; isToScore: boolean })[] {
  const all = selectResponses(db, 'tracker_id = ?', tracker.id)
  // Students who left are filtered out after the scores are known, because a score is one of the
  // reasons to keep them.
  return all
    .map((response) => {
      // Found in the list already read, which saves a query for each member. That works because
      // the list holds the whole tracker.
      const group = all.find(({ id }) => id === response.groupResponseId)
      const score = effectiveScore(tracker, response, group)
      return { ...response, score, isToScore: waitsForScore(tracker, response, group) }
    })
    .filter(
      ({ studentId, isEnrolled, status, score }) => !studentId || isEnrolled || status !== 'CREATED' || score !== null,
    )
}

/** Turned in, and without a score that counts. */
export const waitsForScore = (tracker: Tracker, response: Response, group?: Response): boolean =>
  response.status === 'COMPLETED' && tracker.maxScore !== null && effectiveScore(tracker, response, group) === null

/** Who has turned the response in, unless it was the reader. Students read it, who learn no user names. */
export function findSubmitter(
  { db, user }: Pick<Reader, 'db' | 'user'>,
  { submittedBy }: Response,
): string | undefined {
  // IS NOT also works without a user: compared with NULL by <>, no row would match and the name
  // would be lost.
  const sql = "SELECT trim(first_name || ' ' || last_name) FROM account WHERE id = ? AND id IS NOT ?"
  return db.value<string>(sql, submittedBy, user?.id ?? null)
}

/** When turning in an assignment has ended each student's assessment in it. A group's doesn't end its members'. */
export function findTurnInTimes(db: Store, deliveryToken: string): Map<string, number> {
  // The two conditions on group_response_id and account_id leave out members and groups, so just
  // students who work alone remain. Work that was given back has no submitted_at and drops out
  // too.
  const sql = `SELECT account_id AS studentId, submitted_at AS time FROM assignment_response
    JOIN assignment_assessment USING (tracker_id)
    WHERE delivery_token = ? AND group_response_id IS NULL AND account_id IS NOT NULL AND submitted_at IS NOT NULL`
  const rows = db.all<{ studentId: string; time: number }>(sql, deliveryToken)
  return new Map(rows.map(({ studentId, time }) => [studentId, time]))
}

/** The minute that is named still counts, and whoever was in time isn't late for having the work given back. */
export const isLate = ({ dueDate }: Tracker, { status, submittedAt, firstSubmittedAt }: Response): boolean =>
  status === 'COMPLETED' && minuteOf(firstSubmittedAt ?? submittedAt ?? 0) > minuteOf(dueDate)

/**
 * With a due time of 16:00:00, work of 16:00:59 falls in the same minute and is in time; at
 * 16:01:00 it is late.
 */
const minuteOf = (time: number) => Math.floor(time / 60_000)

/** Its student has it again, and goes by the teacher's feedback. */
export const isGivenBack = ({ status, firstSubmittedAt }: Pick<Response, 'status' | 'firstSubmittedAt'>): boolean =>
  status === 'OPENED' && firstSubmittedAt !== null

/** A group's members share its status. */
export function setStatus(
  db: Store,
  work: Response,
  status: ResponseStatus,
  turnedIn?: { at: number; wishedAt: number; by?: string },
): void {
  // The right-hand sides see the row as it was before. Turned in first at T1, first_submitted_at
  // becomes T1; given back, submitted_at is cleared and T1 stays; turned in again at T2,
  // submitted_at is T2 and the first time is still T1. Merely opening new work leaves both empty,
  // which is how isGivenBack tells the two apart.
  const sql = `UPDATE assignment_response SET first_submitted_at = coalesce(first_submitted_at, submitted_at, ?),
      status = ?, submitted_at = ?, submitted_by = ?
    WHERE id = ? OR group_response_id = ?`
  const { at = null, wishedAt = null, by = null } = turnedIn ?? {}
  // Needs the record that workOf gives: with a member's own id, the group and its other members
  // would keep their old status.
  db.run(sql, wishedAt, status, at, by, work.id, work.id)
}

/**
 * Reads the tracker's copied list, not the drive. The order counts, as copyResourceList compares
 * it with the assignment's to see whether anything changed.
 */
export function listTrackerResources(db: Store, trackerId: string): AssignmentResource[] {
  const sql = `SELECT entry_id AS id, entry_id AS categoryObjectId, object_id AS objectId, object_type AS objectType, name,
      EXISTS (SELECT 1 FROM assignment_assessment WHERE tracker_id = listed.tracker_id AND entry_id = listed.entry_id)
        AS hasQuestions
    FROM assignment_tracker_resource listed WHERE tracker_id = ? ORDER BY position`
  return db.all<Row>(sql, trackerId).map((row) => withFlags<AssignmentResource>(row, 'hasQuestions'))
}

export function findGrading(db: Store, responseId: string): Grading | undefined {
  const sql = 'SELECT grades, comments FROM assignment_grading WHERE response_id = ?'
  const row = db.one<{ grades: string; comments: string }>(sql, responseId)
  return row && { ...row, grades: JSON.parse(row.grades) }
}

/**
 * The join leaves out tokens whose delivery no longer exists, so callers can act on each token
 * they get.
 */
export function listDeliveryTokens(db: Store, trackerId: string): string[] {
  const sql =
    'SELECT token FROM assignment_assessment JOIN delivery ON token = delivery_token WHERE assignment_assessment.tracker_id = ?'
  return db.values<string>(sql, trackerId)
}
