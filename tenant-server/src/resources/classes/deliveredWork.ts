/*
 * Lists the assessments and assignments given to classes, for staff across one class or all their
 * own, and for a student the assignments that are his. A handler first settles which sections the
 * caller may ask about, fetches rows by their ids, and then sorts and cuts them. Response counts
 * are added to the rows as a last step, since each row needs a counting of its own. Two notions of
 * being over feed the same ordering: one for students by status, one for staff by due date and
 * scoring.
 */
import { z } from 'zod'
import type {
  AssessmentCounts,
  DeliveredAssessment,
  DeliveredAssignment,
  OwnAssignment,
  SectionRecord,
} from '../../../contract/classes.ts'
import { answer } from '../../http/envelope.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import { type Call, resource } from '../../http/resource.ts'
import { inTurn } from '../../work/inTurn.ts'
import { countResponses, listClassDeliveries } from '../assessmentEngine/classCounts.ts'
import { countTrackerResponses, listClassTrackers, listOwnResponses } from '../assignments/classLists.ts'
import { findOwnClasses } from './records.ts'
import { type Asking, attendsClass, denied, requireOwn, requireTaught } from './rights.ts'

type UserCall = Call & Asking

/**
 * The upper bound also limits how many rows have their responses counted in one request.
 */
const count = z.number().int().min(1).max(100)
const OWN_FILTER = { status: line.optional(), sectionId: line.optional() }
/** What has no due date comes last. */
const byDueDate = ({ dueDate }: { dueDate?: number | null }) => dueDate ?? Number.MAX_SAFE_INTEGER

/** What is still to do comes first, by its due date. Below it is what is over, the latest first. */
function byUrgency<Row extends { dueDate?: number | null }>(isOver: (row: Row) => boolean, direction?: string) {
  // Asking only about a is enough for the sign: it matters only when a and b are both over or both
  // not. Of two that are over, due at 5 and 9, the result is -1 * (5 - 9) = 4, so 9 comes first. A
  // row without a due date counts as the largest number, so it leads wherever the sign is -1.
  return (a: Row, b: Row): number => {
    const sign = isOver(a) || direction === 'DESC' ? -1 : 1
    return Number(isOver(a)) - Number(isOver(b)) || sign * (byDueDate(a) - byDueDate(b))
  }
}

/**
 * A passed due date does not count here, so overdue work that is neither closed nor completed
 * stays at the top of the student's list.
 */
const isOverForStudent = ({ isClosed, status }: OwnAssignment) =>
  isClosed || status === 'COMPLETED' || status === 'REVIEWED'

const ownList = {
  access: 'student',
  body: { ...OWN_FILTER, ...pageQuery },
  // The rows are in order of urgency before they are paged. Only a request with a sort field,
  // whichever it names, hands slicePage an order by due date instead.
  answer: (call: UserCall & { body: z.infer<z.ZodObject<typeof OWN_FILTER & typeof pageQuery>> }) =>
    slicePage(
      findOwnAssignments(call, call.body).sort(byUrgency(isOverForStudent)),
      call.body,
      call.body.sortField ? { sorts: { dueDate: byDueDate }, direction: 'DESC' } : {},
    ),
} as const

const ownCount = {
  access: 'student',
  body: OWN_FILTER,
  answer: (call: UserCall & { body: { status?: string; sectionId?: string } }) =>
    findOwnAssignments(call, call.body).length,
} as const

/** The assessments and assignments of one class, or of all the caller's. */
export const deliveredWork = resource({
  'POST /class/getAssessmentStatusList': {
    access: 'staff',
    body: { count, classId: id.optional() },
    answer: (call) => {
      const sections = findSections(call, call.body.classId)
      const rows = listClassDeliveries(call, idsOf(sections)).sort((a, b) => b.deliveredDate - a.deliveredDate)
      // Cutting comes before counting, so the rows that are not sent cost nothing.
      return inTurn(rows.slice(0, call.body.count), async (row) => ({
        ...withClassName(row, sections),
        ...(await countResponses(call, row.assessmentToken)),
      }))
    },
  },
  /** With a student, the counts are that student's. */
  'POST /class/getClassAssessments': {
    access: 'staff',
    body: { classId: id, studentId: line.optional(), ...pageQuery },
    answer: async (call) => {
      const { classId, studentId } = call.body
      // The right to the class is checked before the student's place in it, and a student outside
      // the class is refused, so that no counts of other children can be asked for here.
      const rows = listClassDeliveries(call, [requireTaught(call, classId).id])
      if (studentId && !attendsClass(call.db, studentId, classId)) throw denied()
      const { data, ...paging } = slicePage(rows, call.body, {
        sorts: { startTime: (row) => row.deliveredDate },
        direction: 'DESC',
      }).envelope
      const assessments = await inTurn(data as DeliveredAssessment[], async (row) => {
        // An empty student id is treated as none, as in the check above, and gives the counts of
        // the whole class.
        const counts = await countResponses(call, row.assessmentToken, studentId || undefined)
        return { ...row, ...counts, ...(studentId && toStudentCounts(counts)) }
      })
      return answer({ assessments }, paging)
    },
  },
  'POST /class/getAssignmentStatusList': {
    access: 'staff',
    body: {
      classId: id.optional(),
      status: line.optional(),
      firstIndex: pageQuery.pageNumber,
      count,
      sortDirection: pageQuery.sortDirection,
    },
    answer: (call) => {
      const { classId, status, firstIndex, count, sortDirection } = call.body
      const sections = findSections(call, classId)
      // Work that still has something to score is not over when its date passes, only when it is
      // closed. Without a due date it is never past due.
      const isOver = ({ isClosed, isToScore, dueDate }: DeliveredAssignment) =>
        isClosed || (!isToScore && byDueDate({ dueDate }) < call.now)
      // What was never scored must not take the places of what is due now for ever.
      const timeAway = (row: DeliveredAssignment) => Math.abs(byDueDate(row) - call.now)
      // The first sort chooses the rows and the second arranges those chosen. With now at 100, a
      // count of 2 and open rows due at 90, 104 and 300, the distances are 10, 4 and 200: the
      // first two are taken and shown as 90, 104. The index is an offset in rows, not in pages.
      // Any status other than CLOSED selects what is not closed.
      return listClassTrackers(call, idsOf(sections))
        .filter(({ isClosed }) => !status || isClosed === (status === 'CLOSED'))
        .sort((a, b) => Number(isOver(a)) - Number(isOver(b)) || timeAway(a) - timeAway(b))
        .slice(firstIndex, firstIndex + count)
        .sort(byUrgency(isOver, sortDirection))
        .map((row) => withCounts(call, withClassName(row, sections)))
    },
  },
  'POST /class/getClassAssignments': {
    access: 'staff',
    body: { classId: id, ...pageQuery },
    answer: (call) =>
      slicePage(listClassTrackers(call, [requireTaught(call, call.body.classId).id]), call.body, {
        sorts: { dueDate: byDueDate },
        direction: 'DESC',
        toWire: (row) => withCounts(call, row),
      }),
  },
  'POST /assignment/student/find': ownList,
  'POST /assignment/student/section/find': ownList,
  'POST /assignment/student/count': ownCount,
  'POST /assignment/student/section/count': ownCount,
})

/**
 * Serves staff and students alike; a class that is named must pass requireOwn, while without one
 * the caller's own classes are the limit.
 */
function findSections(call: Asking, classId: string | undefined): SectionRecord[] {
  return classId ? [requireOwn(call, classId)] : findOwnClasses(call.db, call.user)
}

const idsOf = (sections: SectionRecord[]) => sections.map((section) => section.id)

function findOwnAssignments(call: UserCall, { status, sectionId }: { status?: string; sectionId?: string }) {
  const classIds = idsOf(findSections(call, sectionId))
  const rows = listOwnResponses(call, call.user.id, classIds)
  // ALL means the same as no status.
  return rows.filter((row) => !status || status === 'ALL' || row.status === status)
}

function withCounts(call: UserCall, row: DeliveredAssignment) {
  return { ...row, ...countTrackerResponses(call, row.id) }
}

/**
 * The name stays undefined when the row's section is not among those given.
 */
function withClassName<Row extends { sectionId?: string }>(row: Row, sections: SectionRecord[]) {
  return { ...row, sectionName: sections.find((section) => section.id === row.sectionId)?.displayName }
}

/** A student's list of assessments reads the same counts by other names. */
export function toStudentCounts(counts: AssessmentCounts) {
  return {
    correctResponsesCount: counts.numCorrect,
    correctWithRetries: counts.numCorrectWithRetries ?? 0,
    partlyCorrectResponsesCount: counts.numPartlyCorrect,
    inCorrectResponsesCount: counts.numIncorrect,
    skippedResponsesCount: counts.numSkippedOrNotAnswered,
    toBeManuallyScored: counts.numToBeManuallyScored,
    totalQuestions: counts.numTotalQuestions,
  }
}
