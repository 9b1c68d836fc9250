import { maxPoints } from '#assignments/rubrics/model/rubricPoints.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import { Refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { startSelfPaced } from '../assessmentEngine/selfPaced.ts'
import { renewDelivery } from '../assessmentEngine/startDelivery.ts'
import { listSections } from '../assessments/records.ts'
import { openAssessment } from '../assessments/rights.ts'
import { isOver } from '../classes/isOver.ts'
import type { Actor, Entry, Reader } from '../drive/core/Entry.ts'
import { findEntry, realEntry } from '../drive/core/findEntry.ts'
import { listChildren } from '../drive/core/listChildren.ts'
import { requireRight, rightsOf } from '../drive/core/rightsOf.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { findRubric, scaleOf } from '../rubrics/records.ts'
import {
  findAssignment,
  findTracker,
  listTrackerResources,
  type StoredAssignment,
  selectResponses,
  selectTrackers,
  type Tracker,
} from './records.ts'

type Moment = Pick<Reader, 'db' | 'now'>

/**
 * What is closed stays as it is. So does the work of a class that is over, which hardly anybody closes: its assignment is
 * being made ready for the next class. What none of the class's teachers may read any more isn't followed either.
 */
export function isFollowing(moment: Moment, tracker: Tracker): boolean {
  return findFollowed(moment, tracker) !== undefined
}

/** What the tracker follows, and the teacher who reads it for the class. A new tracker has no title yet. */
function findFollowed(moment: Moment, tracker: Tracker) {
  const { db, now } = moment
  const { isClosed, title, classId, assignmentId } = tracker
  if (isClosed || (title !== '' && isOver(db, classId, now))) return undefined
  const entry = findEntry(db, assignmentId)
  const assignment = entry && findAssignment(db, entry.objectId)
  const teacher = assignment && findReadingTeacher(moment, tracker, entry)
  return teacher && { entry, assignment, teacher }
}

/**
 * Brings an open tracker's copy up to date, and answers with it. Resources and their question sets change by many
 * roads, so whoever reads a tracker whole asks this first. Without a change it writes nothing. A teacher's page names its
 * language, in which the keys of new question sets are read.
 */
export function followAssignment(moment: Moment, tracker: Tracker, language?: string): Tracker {
  const { db } = moment
  const followed = findFollowed(moment, tracker)
  if (!followed) return tracker
  const { entry, assignment, teacher } = followed
  return db.together(() => {
    const members = listChildren(db, entry).map((member) => realEntry(db, member))
    copyTexts(teacher, tracker, entry, assignment)
    copyResourceList(teacher, tracker, members)
    for (const member of members) deliverQuestions(teacher, tracker, member, language)
    dateAssessments(db, tracker)
    return findTracker(db, tracker.id)!
  })
}

/** For a student who is about to begin an assessment from a page that may be days old. */
export function followDelivery(moment: Moment, deliveryToken: string): void {
  const where = 'id = (SELECT tracker_id FROM assignment_assessment WHERE delivery_token = ?)'
  for (const tracker of selectTrackers(moment.db, where, deliveryToken)) followAssignment(moment, tracker)
}

export function followAll(moment: Moment, assignmentId: string): void {
  for (const tracker of selectTrackers(moment.db, 'assignment_id = ? AND closed_at IS NULL', assignmentId))
    followAssignment(moment, tracker)
}

/** A test stays as it is once a student has begun it. */
const IS_FIXED = `object_type = 'ASSESSMENT' AND EXISTS (
    SELECT 1 FROM assignment_assessment fixed JOIN student_delivery USING (delivery_token)
    WHERE fixed.tracker_id = resource.tracker_id AND fixed.entry_id = resource.entry_id AND status <> 'CREATED')`

/** The classes to which colleagues have given some of these items as homework that still follows each change. */
export function listFollowingClasses(actor: Actor, ids: readonly string[]): string[] {
  const { db, user } = actor
  const edited = ids.map((id) => realEntry(db, requireRight(actor, id, 'edit')))
  const where = `closed_at IS NULL AND teacher_id IS NOT ? AND (assignment_id IN (SELECT value FROM json_each(?))
    OR id IN (SELECT tracker_id FROM assignment_tracker_resource resource
      WHERE entry_id IN (SELECT value FROM json_each(?)) AND NOT (${IS_FIXED})))`
  const named = [edited.map(({ objectId }) => objectId), edited.map(({ id }) => id)]
  const trackers = selectTrackers(db, where, user.id, ...named.map((list) => JSON.stringify(list)))
  const classIds = trackers.filter((tracker) => isFollowing(actor, tracker)).map(({ classId }) => classId)
  const sql = 'SELECT title FROM class WHERE id IN (SELECT value FROM json_each(?)) ORDER BY name_key(title)'
  return db.values<string>(sql, JSON.stringify(classIds))
}

function findReadingTeacher({ db, now }: Moment, { classId, teacherId }: Tracker, entry: Entry): Actor | undefined {
  const sql = 'SELECT account_id FROM class_teacher WHERE class_id = ? ORDER BY account_id IS NOT ?'
  return db
    .values<string>(sql, classId, teacherId)
    .flatMap((id) => findUser(db, id) ?? [])
    .map((user) => ({ db, now, user, newId: generateHouseId }))
    .find((teacher) => rightsOf(teacher, entry).read)
}

function copyTexts({ db }: Actor, tracker: Tracker, entry: Entry, { instructions, rubricId }: StoredAssignment): void {
  const rubricEntry = rubricId ? findEntry(db, rubricId) : undefined
  const kept = rubricId === tracker.rubric?.id ? tracker.rubric : null
  const current = rubricEntry ? { ...findRubric(db, rubricId)!, name: rubricEntry.name } : kept
  const rubric = isRatedByAnother(db, tracker, current) ? tracker.rubric : current
  const texts = [entry.name, entry.properties.description ?? '', instructions, rubric && JSON.stringify(rubric)]
  const before = [
    tracker.title,
    tracker.description,
    tracker.instructions,
    tracker.rubric && JSON.stringify(tracker.rubric),
  ]
  if (texts.every((text, index) => text === before[index])) return
  if (rubric?.id !== tracker.rubric?.id) {
    const responses = 'SELECT id FROM assignment_response WHERE tracker_id = ?'
    db.run(`DELETE FROM assignment_grading WHERE response_id IN (${responses})`, tracker.id)
    db.run('UPDATE assignment_response SET rubric_score = NULL WHERE tracker_id = ?', tracker.id)
  }
  db.run(
    'UPDATE assignment_tracker SET title = ?, description = ?, instructions = ?, rubric = ?, rubric_max_score = ? WHERE id = ?',
    ...[...texts, rubric && maxPoints(rubric), tracker.id],
  )
  // Only files that the entries themselves may use: a text can name any.
  const named = JSON.stringify(findFileIds(texts.join()))
  db.run(
    'DELETE FROM assignment_tracker_file WHERE tracker_id = ? AND file_id NOT IN (SELECT value FROM json_each(?))',
    ...[tracker.id, named],
  )
  db.run(
    `INSERT OR IGNORE INTO assignment_tracker_file SELECT ?, file_id FROM drive_file
     WHERE entry_id IN (?, ?) AND file_id IN (SELECT value FROM json_each(?))`,
    ...[tracker.id, entry.id, rubricEntry?.id ?? null, named],
  )
}

/** Who changes a rubric or takes another resets their own classes first. Ratings of a colleague keep what they rest on. */
function isRatedByAnother(db: Store, { id, rubric }: Tracker, current: Tracker['rubric']): boolean {
  if (!rubric || (current?.id === rubric.id && scaleOf(current) === scaleOf(rubric))) return false
  const sql = `SELECT 1 FROM assignment_grading JOIN assignment_response ON id = response_id
    WHERE tracker_id = ? AND grades <> '[]'`
  return db.one(sql, id) !== undefined
}

function copyResourceList({ db }: Actor, tracker: Tracker, members: Entry[]): void {
  const listOf = (items: { id: string; name: string }[]) => JSON.stringify(items.map(({ id, name }) => [id, name]))
  if (listOf(members) === listOf(listTrackerResources(db, tracker.id))) return
  db.run('DELETE FROM assignment_tracker_resource WHERE tracker_id = ?', tracker.id)
  for (const [position, { id, objectId, objectType, name }] of members.entries()) {
    const values = [tracker.id, id, position, objectId, objectType, name]
    db.run('INSERT INTO assignment_tracker_resource VALUES (?, ?, ?, ?, ?, ?)', ...values)
  }
}

/** One self-paced delivery for an assessment, and one for each question set of a lesson. Each is fixed once a student begins it. */
function deliverQuestions(teacher: Actor, tracker: Tracker, member: Entry, language?: string): void {
  const { db } = teacher
  const isLesson = member.objectType === 'LESSON'
  const assessmentId = (isLesson || member.objectType === 'ASSESSMENT') && openAssessment(db, member.id)?.assessmentId
  if (!assessmentId) return
  const studentIds = selectResponses(db, 'tracker_id = ?', tracker.id).flatMap(({ studentId }) => studentId ?? [])
  for (const sectionId of isLesson ? listSections(db, assessmentId).map(({ id }) => id) : ['']) {
    const key = [tracker.id, member.id, sectionId]
    const token = db.value<string>(
      'SELECT delivery_token FROM assignment_assessment WHERE tracker_id = ? AND entry_id = ? AND section_id = ?',
      ...key,
    )
    const { classId } = tracker
    const wish = { assessmentId, assessmentSectionId: sectionId || undefined, classId, studentIds, language }
    try {
      if (token) renewDelivery(teacher, token)
      else db.run('INSERT INTO assignment_assessment VALUES (?, ?, ?, ?)', startSelfPaced(teacher, wish).token, ...key)
    } catch (error) {
      // What has no questions yet, or isn't the teacher's to give, is tried again the next time.
      if (!(error instanceof Refusal)) throw error
    }
  }
}

/**
 * A class gets them with its homework, also where that was planned in the holidays. Reports go by that day, and a start
 * that is put off takes no answers out of them.
 */
function dateAssessments(db: Store, { id, startDate }: Tracker): void {
  db.run(
    `UPDATE delivery SET delivered_at = ?
     WHERE token IN (SELECT delivery_token FROM assignment_assessment WHERE tracker_id = ?) AND delivered_at <> ?
       AND NOT EXISTS (SELECT 1 FROM student_delivery WHERE delivery_token = delivery.token AND status <> 'CREATED')`,
    ...[startDate, id, startDate],
  )
}
