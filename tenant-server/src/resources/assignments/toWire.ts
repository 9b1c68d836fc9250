/*
 * Turns stored deliveries and responses into the shapes that go over the wire.
 * `trackerDetailsToWire` describes a whole class with a row per response, and `responseToWire`
 * describes one response for whoever reads it; both build on `trackerToWire` and add more. In
 * group work the material and marks lie with the group's response, so each builder pairs a member
 * with its group before it asks for a score. Scores are worked out while reading, through
 * `effectiveScore`. What a student may see is decided by leaving fields out, so a new field must
 * be put behind the right condition.
 */
import { effectiveScore } from '#assignments/assignments/services/effectiveScore.ts'
import type { Rubric, RubricGrading } from '#assignments/rubrics/model/Rubric.ts'
import { rowsOf } from '#assignments/rubrics/model/rubricPoints.ts'
import type {
  AssessmentTrackerInfo,
  AssignmentResource,
  AssignmentTracker,
  ResponseRow,
  StudentAssignment,
  TrackerDetails,
} from '../../../contract/assignments.ts'
import type { Store } from '../../store/Store.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { listChildren } from '../drive/core/listChildren.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { rubricToWire } from '../rubrics/records.ts'
import { savedOn, withDate } from '../saves/lastSaves.ts'
import { listBegunWork } from './closeAssignment.ts'
import {
  findGrading,
  findSubmitter,
  type Grading,
  isGivenBack,
  isLate,
  listScoredResponses,
  listTrackerResources,
  type Response,
  type Tracker,
  waitsForScore,
  workOf,
} from './records.ts'
import { mayManage, type OpenResponse, takesAssessments } from './rights.ts'

/**
 * An entry of type ASSESSMENT counts as having questions even if its own `hasAssessment` is false.
 */
export function resourceToWire({ id, objectId, objectType, name, hasAssessment }: Entry): AssignmentResource {
  return {
    id,
    categoryObjectId: id,
    objectId,
    objectType,
    name,
    hasQuestions: hasAssessment || objectType === 'ASSESSMENT',
  }
}

/** They also see the zero that an unlocked rubric leaves. Students would take it for a mark. */
function scoreForTeachers(tracker: Tracker, response: Response, group?: Response): number | null {
  // Copies go in, so the caller's records keep their `isReset`. Without a group, `group && …`
  // passes undefined on.
  return effectiveScore(tracker, { ...response, isReset: false }, group && { ...group, isReset: false })
}

/** What a delivery's students may know of it. */
function trackerToWire(db: Store, tracker: Tracker): AssignmentTracker {
  // A `maxScore` of null means unscored: `scored` is false and `score` is left out. A maximum of 0
  // still counts as scored, because the test is against null and `??` keeps the zero.
  const { id, assignmentId, title, description, instructions, startDate, dueDate, showScores } = tracker
  return {
    ...{ id, assignmentId, title, description, instructions, startDate, dueDate, showScores },
    assignmentTrackerId: id,
    assignmentTitle: title,
    sectionId: tracker.classId,
    status: tracker.isClosed ? 'CLOSED' : 'OPEN',
    scored: tracker.maxScore !== null,
    score: tracker.maxScore ?? undefined,
    groupAssignment: tracker.groupWork,
    deliverToFutureEnrolled: tracker.takesNewcomers,
    rubricId: tracker.rubric?.id,
    rubricMaxScore: tracker.rubricMaxScore ?? undefined,
    resources: listTrackerResources(db, id),
  }
}

export function trackerDetailsToWire(reader: Reader, tracker: Tracker): TrackerDetails {
  const { db } = reader
  // One list holds groups and their members side by side. A row with a `groupResponseId` belongs
  // under that group, and the rows without one form the top level.
  const all = listScoredResponses(db, tracker)
  const top = all.filter(({ groupResponseId }) => !groupResponseId)
  const membersOf = (group: Response) => all.filter(({ groupResponseId }) => groupResponseId === group.id)
  // A row without a `studentId` is taken for a group, and its members go through the same function
  // with the group as second argument, so that its score can count in theirs. Rows with a
  // `studentId` end the recursion.
  const toRow = (one: (typeof all)[number], group?: Response): ResponseRow => ({
    id: one.id,
    name: one.name,
    status: one.status,
    late: isLate(tracker, one),
    totalScore: scoreForTeachers(tracker, one, group),
    isToScore: one.isToScore,
    members: one.studentId ? undefined : membersOf(one).map((member) => toRow(member, one)),
  })
  // Students who are no longer enrolled drop out of these lists but keep their row in `responses`,
  // so the two can differ in length.
  const toStudents = (list: Response[]) =>
    list
      .filter((one) => one.isEnrolled)
      .map(({ studentId, firstName, lastName }) => ({ id: studentId!, firstName, lastName }))
  const toGroup = (one: Response) => ({
    groupId: one.groupId ?? undefined,
    name: one.name,
    studentList: toStudents(membersOf(one)),
    status: one.status,
  })
  // The id of the entry is given only if the entry is found and this reader may read it; otherwise
  // the field is undefined.
  const entry = findEntry(db, tracker.assignmentId)
  // Either `studentGroups` or `studentList` is present, depending on `groupWork`. In individual
  // work the top rows are the students themselves.
  return {
    ...withDate(db, trackerToWire(db, tracker)),
    ...(tracker.groupWork ? { studentGroups: top.map(toGroup) } : { studentList: toStudents(top) }),
    sectionName: db.value<string>('SELECT title FROM class WHERE id = ?', tracker.classId)!,
    categoryObjectId: entry && rightsOf(reader, entry).read ? entry.id : undefined,
    responses: top.map((one) => toRow(one)),
    begunCount: listBegunWork(db, tracker.id).length,
  }
}

/** A response for its teacher or its student. */
export function responseToWire(reader: Reader, { tracker, response }: OpenResponse): StudentAssignment {
  const { db } = reader
  const isTeacher = mayManage(reader, tracker)
  const work = workOf(db, response)
  // This compares identity, not ids: `workOf` has to hand back the very same object when the
  // response is its own work. A copy would make a single student look like a member of a group.
  const group = work === response ? undefined : work
  // Folder, lesson and grading are looked up by `work`, so a member gets those of the group, while
  // id, status and text below come from the member's own response.
  const folder = work.folderId ? findEntry(db, work.folderId) : undefined
  const lesson = work.lessonId ? { id: work.lessonId } : undefined
  const rubric = tracker.rubric ? rubricToWire(db, tracker.rubric, isTeacher) : undefined
  const grading = findGrading(db, work.id)
  const delivered = trackerToWire(db, tracker)
  // The right to copy is this reader's, so it can't be part of `trackerToWire`. A resource whose
  // entry is gone gets `canCopy: false`.
  const withCopyRight = (resource: AssignmentResource) => {
    const entry = findEntry(db, resource.id)
    return { ...resource, canCopy: !!entry && rightsOf(reader, entry).copy }
  }
  // Teachers see marks regardless of the switch; for students `showScores` decides.
  const isShown = isTeacher || tracker.showScores
  // For a student, a completed response whose work still counts as earlier hides the rubric
  // grading further down. Teachers get it anyway.
  const isStale = work.isEarlier && response.status === 'COMPLETED'
  const scoreFor = isTeacher ? scoreForTeachers : effectiveScore
  // While marks are hidden this is `false`, and spreading `false` into an object adds nothing, so
  // the keys are missing altogether. A student gets a null `rubricScore` when the work is earlier
  // or reset, though the total is still worked out.
  const marksOf = (one: Response, itsGroup?: Response) =>
    isShown && {
      totalScore: scoreFor(tracker, one, itsGroup),
      rubricScore: isTeacher || !(one.isEarlier || one.isReset) ? one.rubricScore : null,
      scoreOverride: one.scoreOverride,
    }
  // The order of the spreads matters little, as their keys differ, but their conditions do. Notes
  // also reach a student whose work was given back while scores are hidden. For a student the
  // group's notes are put directly in front of the own ones, with nothing between: "Well" and
  // "done" read "Welldone". A teacher gets the response's own notes alone.
  return {
    id: response.id,
    name: response.name,
    status: response.status,
    late: isLate(tracker, response),
    isGivenBack: isTeacher ? undefined : isGivenBack(response),
    submitTime: response.submittedAt ?? undefined,
    submittedBy: findSubmitter(reader, response),
    textResponse: db.value<string>('SELECT text FROM assignment_response WHERE id = ?', response.id)!,
    resources: folder ? listChildren(db, folder).map(resourceToWire) : [],
    rubric,
    groupAssignment: tracker.groupWork,
    groupAssignmentDTO: group && { id: group.id, name: group.name, lesson, ...marksOf(group) },
    lessonCategoryObjectId: group ? undefined : lesson,
    studentAssignmentFolderDTO: folder && { categoryObjectId: folder.id },
    assignmentTracker: {
      ...delivered,
      resources: delivered.resources.map(withCopyRight),
      assessmentTrackersInfo: listSittings(db, { tracker, response }),
    },
    ...marksOf(response, group),
    // A member reads what was said to the group too.
    ...((isShown || isGivenBack(response)) && {
      notes: (isTeacher ? '' : (group?.notes ?? '')) + response.notes,
    }),
    ...(isShown && {
      rubricTracker: (isTeacher || !isStale) && rubric && grading ? gradingToWire(rubric, grading) : undefined,
    }),
    ...(isTeacher &&
      response.isEarlier && {
        earlierScore: scoreForTeachers(tracker, { ...response, isEarlier: false }) ?? undefined,
      }),
    ...(isTeacher && {
      overrideReason: response.overrideReason,
      lastUpdatedOn: savedOn(db, response.id),
      isToScore: waitsForScore(tracker, response, group),
    }),
  }
}

/**
 * The rubric's rows set the order, not the stored grades. A criterion without a grade is skipped
 * by returning an empty array to `flatMap`, and a grade whose criterion has left the rubric is
 * dropped.
 */
export function gradingToWire(rubric: Rubric, { grades, comments }: Grading): RubricGrading {
  const criteriaGradeDTOs = rowsOf(rubric).flatMap((rubricCriteria) => {
    const grade = grades.find(({ criterionId }) => criterionId === rubricCriteria.id)
    if (!grade) return []
    return { rubricCriteria, rubricCriteriaRatingSelected: { id: grade.ratingId }, criteriaComments: grade.comment }
  })
  return { studentAssignmentTracker: {}, criteriaGradeDTOs, rubricComments: comments }
}

/** A student's places in the assessments that the tracker lists now. What was begun ends with the work. */
export function listSittings(db: Store, open: OpenResponse): AssessmentTrackerInfo[] {
  // The join with `assignment_tracker_resource` drops assessments that are no longer among the
  // tracker's resources. The first question mark is a flag: if it is 1, a sitting that is STARTED
  // is reported as ENDED, while the stored status stays. The name gains the section's title if
  // there is one: "Fractions" and "Part 2" give "Fractions - Part 2". A null student matches no
  // row.
  const sql = `SELECT assessment_id AS assessmentId, nullif(section_id, '') AS sectionId,
      delivery.token AS assessmentTrackerId, sitter.token AS studentAssessmentTrackerId,
      iif(sitter.status = 'STARTED' AND ?, 'ENDED', sitter.status) AS status,
      iif(section_id = '' OR title = '', name, name || ' - ' || title) AS name
    FROM assignment_assessment held JOIN assignment_tracker_resource USING (tracker_id, entry_id)
      JOIN delivery ON delivery.token = held.delivery_token
      JOIN student_delivery sitter ON sitter.delivery_token = delivery.token AND student_id = ?
    WHERE held.tracker_id = ? ORDER BY position, held.rowid`
  // The values follow the question marks from top to bottom, so the flag in the select list comes
  // before the student of the join and the tracker of the WHERE clause.
  return db
    .all<AssessmentTrackerInfo & { sectionId: string | null }>(
      sql,
      Number(!takesAssessments(open)),
      open.response.studentId,
      open.tracker.id,
    )
    .map(({ sectionId, ...info }) => ({ ...info, assessmentSectionId: sectionId ?? undefined }))
}
