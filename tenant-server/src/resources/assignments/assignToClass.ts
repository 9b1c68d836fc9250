/*
 * Delivers an assignment to a class, or changes a delivery that isn't closed, as one transaction.
 * The tracker is found or made first; then the dates, the maximum and the recipients are checked
 * against the work and the scores that exist. Recipients are compared as teams, and hand-picked
 * students are a single team with an empty key, so that groups and single students take the same
 * path. Once the row is written, followAssignment runs on it and the delivery is announced. A
 * refusal on the way takes a new tracker back with it.
 */
import { z } from 'zod'
import { isValidScore } from '#assignments/assignments/services/effectiveScore.ts'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { ASSIGNMENT_REFUSALS, HIGHEST_MAXIMUM } from '../../../contract/assignments.ts'
import { id, line, loadedOn } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { recordIdFor } from '../../http/recordIdFor.ts'
import { refusal } from '../../http/refusal.ts'
import { findStudents } from '../classes/records.ts'
import { attendsClass, requireTaught } from '../classes/rights.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { announceDelivery } from '../feed/announceDelivery.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { followAssignment } from './followAssignment.ts'
import { addRecipient, removeRecipient } from './recipients.ts'
import {
  findResponse,
  findTracker,
  IS_RESET,
  listScoredResponses,
  type Response,
  selectResponses,
  type Tracker,
} from './records.ts'
import { requireOfType, requireTracker, requireUnclosed } from './rights.ts'

const flag = z.boolean().optional()
const time = z.number().int().min(0).max(8e15)
const students = z.array(z.object({ id })).max(5000)

/**
 * The score may be an empty string: it passes here, and assignToClass refuses it as a maximum if
 * the work is to be scored.
 */
export const DELIVERY = {
  id: line.optional(),
  draftId: line.optional(),
  lastUpdatedOn: loadedOn,
  assignmentId: line.optional(),
  sectionId: line.optional(),
  startDate: time,
  dueDate: time,
  scored: flag,
  score: z.union([z.number(), z.literal('')]).optional(),
  deliverToFutureEnrolled: flag,
  groupAssignment: flag,
  studentList: students.optional(),
  studentGroups: z
    .array(z.object({ groupId: id.nullish(), studentList: students }))
    .max(500)
    .optional(),
}

type Delivery = Read<typeof DELIVERY>

/** The students of each group by the group's id, which is empty for hand-picked students. */
type Teams = Map<string, Set<string>>

/** Makes a tracker, or changes the dates, the maximum and the recipients of one. */
export function assignToClass(actor: Actor, sent: Delivery, language?: string): Tracker {
  const { db } = actor
  // An empty score becomes 0 and one that wasn't sent becomes NaN. Neither is greater than 0,
  // which is why the check below negates the comparison instead of asking for `<= 0`.
  const maxScore = sent.scored ? Number(sent.score) : null
  const groupWork = Boolean(sent.groupAssignment)
  return db.together(() => {
    const tracker = sent.id ? requireTracker(actor, sent.id) : addTracker(actor, sent)
    requireUnclosed(tracker)
    noteSave(actor, tracker.id, sent.lastUpdatedOn)
    if (sent.sectionId && sent.sectionId !== tracker.classId) throw refusal(400, ASSIGNMENT_REFUSALS.students)
    if (sent.dueDate <= sent.startDate) throw refusal(400, ASSIGNMENT_REFUSALS.dates).at('dueDate')
    if (maxScore !== null && !(maxScore > 0 && isValidScore(maxScore, HIGHEST_MAXIMUM)))
      throw refusal(400, ASSIGNMENT_REFUSALS.maximum).at('score')
    // The score that counts and the typed one both have to fit under the new maximum. With 12
    // given, 11 is refused and 12 is not. Without a maximum the limit is 0, so zeros don't stand
    // in the way.
    const given = listScoredResponses(db, tracker).flatMap(({ score, typedScore }) => [score ?? 0, typedScore ?? 0])
    if (given.some((score) => score > (maxScore ?? 0)))
      throw refusal(409, ASSIGNMENT_REFUSALS[maxScore === null ? 'hasScores' : 'belowGivenScore'])
    // This step and setRecipients compare with the tracker as it was before, so they come ahead of
    // the update, and the row is read anew after it.
    if (maxScore !== tracker.maxScore) keepRubricScores(actor, tracker, maxScore)
    setRecipients(actor, tracker, groupWork, readTeams(actor, tracker, sent))
    db.run(
      'UPDATE assignment_tracker SET start_date = ?, due_date = ?, max_score = ?, group_work = ?, takes_newcomers = ? WHERE id = ?',
      ...[sent.startDate, sent.dueDate, maxScore, Number(groupWork)],
      ...[Number(!groupWork && !!sent.deliverToFutureEnrolled), tracker.id],
    )
    const assigned = followAssignment(actor, findTracker(db, tracker.id)!, language)
    announce(actor, assigned)
    return assigned
  })
}

/**
 * A rubric's points stand for a score only at its own maximum. At another, those that were given stay as typed ones.
 * The zeros of an unlocked rubric go on waiting for a score.
 */
function keepRubricScores({ db }: Actor, { id, rubricMaxScore, ...before }: Tracker, maxScore: number | null): void {
  // Example with a rubric of 15: when the maximum goes from 15 to 20, a 10 from the rubric becomes
  // a typed 10 that overrides. Back at 15, that 10 equals the rubric's and loses its override,
  // while a different one, or one with a reason, stays.
  if (rubricMaxScore === null) return
  const where = 'tracker_id = ? AND rubric_score IS NOT NULL AND score_override'
  if (before.maxScore === rubricMaxScore)
    db.run(
      `UPDATE assignment_response AS response SET typed_score = rubric_score, score_override = 1
       WHERE ${where} = 0 AND NOT ${IS_RESET}`,
      id,
    )
  if (maxScore === rubricMaxScore)
    db.run(
      `UPDATE assignment_response SET typed_score = NULL, score_override = 0
       WHERE ${where} = 1 AND typed_score = rubric_score AND override_reason = ''`,
      id,
    )
}

/** What is for everybody, or also for those to come, goes by the class's name. */
function announce(actor: Actor, { id, classId, title, startDate, dueDate, takesNewcomers }: Tracker): void {
  const assigned = selectResponses(actor.db, 'tracker_id = ?', id).flatMap(({ studentId }) => studentId ?? [])
  // An empty list of ids stands for the whole class. The rows of groups have no student and have
  // dropped out above.
  const isForClass = takesNewcomers || findStudents(actor.db, classId).every((student) => assigned.includes(student.id))
  const assignment = { id, title, classId, startsAt: startDate, dueAt: dueDate, studentIds: isForClass ? [] : assigned }
  announceDelivery(actor, { ...assignment, type: 'ASSIGNMENT_TRACKER' })
}

/** The one that the same request has made before, if its answer was lost. */
function addTracker(actor: Actor, { draftId, assignmentId = '', sectionId = '' }: Delivery): Tracker {
  const { db, now, user } = actor
  const id = recordIdFor(actor, draftId, assignmentId, sectionId)
  if (findTracker(db, id)) return requireTracker(actor, id)
  const section = requireTaught(actor, sectionId)
  const { objectId } = requireOfType(actor, assignmentId, 'ASSIGNMENT', 'read')
  if (section.rosterType.id === ROSTER_TYPES.TEACHER) throw refusal(409, ASSIGNMENT_REFUSALS.listedClass)
  // The zeros last only until assignToClass writes the real values in the same transaction.
  db.run(
    `INSERT INTO assignment_tracker (id, assignment_id, class_id, teacher_id, start_date, due_date, group_work,
       takes_newcomers, created_at) VALUES (?, ?, ?, ?, 0, 0, 0, 0, ?)`,
    ...[id, objectId, section.id, user.id, now],
  )
  return findTracker(db, id)!
}

function readTeams({ db }: Actor, { classId }: Tracker, sent: Delivery): Teams {
  const { groupAssignment, studentGroups = [] } = sent
  const waitsForNewcomers = !groupAssignment && sent.deliverToFutureEnrolled
  // Some may have joined since the page read the class.
  const studentList = waitsForNewcomers ? findStudents(db, classId) : (sent.studentList ?? [])
  const teams: Teams = new Map()
  // A group without students gets no entry in the map, and a group without an id falls under the
  // empty key.
  for (const group of groupAssignment ? studentGroups : [{ groupId: '', studentList }]) {
    const key = group.groupId ?? ''
    for (const { id } of group.studentList) teams.set(key, (teams.get(key) ?? new Set()).add(id))
  }
  const all = [...teams.values()].flatMap((team) => [...team])
  if ((all.length === 0 && !waitsForNewcomers) || !all.every((id) => attendsClass(db, id, classId)))
    throw refusal(400, ASSIGNMENT_REFUSALS.students)
  // A team is a set, so a student listed twice in one counts once. In two teams, the same student
  // makes 2 ids but 1 distinct one.
  if (new Set(all).size < all.length) throw refusal(400, ASSIGNMENT_REFUSALS.twoGroups)
  return teams
}

function setRecipients(actor: Actor, tracker: Tracker, groupWork: boolean, teams: Teams): void {
  const { db } = actor
  const before = selectResponses(db, 'tracker_id = ?', tracker.id)
  // A member's row points to the group's row and takes the key from there; a row without a group
  // has the empty key.
  const keyOf = ({ groupResponseId, groupId }: Response) =>
    groupId ?? before.find(({ id }) => id === groupResponseId)?.groupId ?? ''
  const isSwitched = groupWork !== tracker.groupWork
  for (const response of before) {
    const { studentId, isEnrolled, status } = response
    const team = teams.get(keyOf(response))
    // A student stays who is still in the same team, and a group's row stays while its team
    // exists. After a switch between group and single work no row is kept: untouched ones are
    // removed and made again below, and work that has begun refuses the change.
    if (!isSwitched && (studentId ? team?.has(studentId) : team)) continue
    if (status === 'CREATED') removeRecipient(db, response)
    // The work of those who have left the class stays, although no form lists them.
    else if (isSwitched || isEnrolled) throw refusal(409, ASSIGNMENT_REFUSALS.hasBegun)
  }
  for (const [groupId, team] of teams) {
    const group = groupWork ? addGroup(actor, tracker, groupId) : undefined
    for (const studentId of team) addRecipient(db, tracker.id, studentId, group)
  }
}

/** The group's response, unless it has one. Hand-picked students go by the name of their class. */
function addGroup({ db, newId }: Actor, tracker: Tracker, groupId: string): Response {
  // The empty key is stored as NULL, hence the coalesce.
  const where = "tracker_id = ? AND account_id IS NULL AND coalesce(group_id, '') = ?"
  const [known] = selectResponses(db, where, tracker.id, groupId)
  if (known) return known
  const name = groupId
    ? db.value<string>(
        'SELECT one.name FROM student_group one JOIN grouping ON grouping.id = grouping_id WHERE one.id = ? AND class_id = ?',
        ...[groupId, tracker.classId],
      )
    : db.value<string>('SELECT title FROM class WHERE id = ?', tracker.classId)
  // A group of another class finds no name above and ends here.
  if (name === undefined) throw refusal(400, ASSIGNMENT_REFUSALS.students)
  const id = newId()
  const sql = 'INSERT INTO assignment_response (id, tracker_id, group_id, group_name) VALUES (?, ?, ?, ?)'
  db.run(sql, id, tracker.id, groupId || null, name)
  return findResponse(db, id)!
}
