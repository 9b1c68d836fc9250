import type { DeliveredGroup, TrackerDetails } from '#tenant-server/contract/assignments.ts'
import type { Group, StudentRecord } from '#tenant-server/contract/classes.ts'
import { STUDENT_RESPONSE_STATUS } from '../services/ASSIGNMENT_STATUS_CONSTANTS.ts'

const { NOT_STARTED, TURNED_IN } = STUDENT_RESPONSE_STATUS

export const ASSIGNMENT_ROSTER_TYPES = {
  WHOLE_CLASS: 'wholeClass',
  WHOLE_AND_FUTURE_CLASS: 'wholeAndFutureClass',
  SELECTED_STUDENTS: 'selectedStudents',
  SELECTED_GROUPS: 'selectedGroups',
} as const

const { WHOLE_CLASS, WHOLE_AND_FUTURE_CLASS, SELECTED_STUDENTS, SELECTED_GROUPS } = ASSIGNMENT_ROSTER_TYPES

export type RosterType = (typeof ASSIGNMENT_ROSTER_TYPES)[keyof typeof ASSIGNMENT_ROSTER_TYPES]
type Student = Pick<StudentRecord, 'id'>

/** Who is to get an assignment. What was chosen under another type is kept for when the teacher goes back to it. */
export interface RosterChoice {
  type: RosterType
  students: Student[]
  groups: DeliveredGroup[]
}

export const WHOLE_CLASS_CHOICE: RosterChoice = { type: WHOLE_CLASS, students: [], groups: [] }

/** A student of two chosen groups is listed twice. */
export function getStudentList({ type, students, groups }: RosterChoice, roster: Student[]): Student[] {
  if (type === SELECTED_GROUPS) return groups.flatMap(({ studentList }) => studentList.map(({ id }) => ({ id })))
  return type === SELECTED_STUDENTS ? students : roster
}

export function getStudentGroups(choice: RosterChoice, roster: Student[]): DeliveredGroup[] {
  return choice.type === SELECTED_GROUPS ? choice.groups : [{ studentList: getStudentList(choice, roster) }]
}

/**
 * A group of the class as a delivery can have it, which may be older. Whoever has begun to work with a group stays in that
 * one, and what is turned in is nobody else's.
 */
export function followGroup({ id, name, students }: Group, held: DeliveredGroup[]): DeliveredGroup {
  const begun = held.filter(({ status }) => status !== NOT_STARTED)
  const own = begun.find(({ groupId }) => groupId === id)
  if (own?.status === TURNED_IN) return own
  const bound = new Set(begun.flatMap(({ studentList }) => studentList.map((student) => student.id)))
  const free = students.filter((student) => !bound.has(student.id))
  return { groupId: id, name, studentList: [...(own?.studentList ?? []), ...free] }
}

export const countAssigned = (choice: RosterChoice, roster: Student[]): number =>
  new Set(getStudentList(choice, roster).map(({ id }) => id)).size

/** The choice that a stored delivery stands for. */
export function readRosterChoice(
  tracker: Pick<TrackerDetails, 'groupAssignment' | 'studentList' | 'studentGroups' | 'deliverToFutureEnrolled'>,
  roster: Student[],
): RosterChoice {
  const { groupAssignment, studentList = [], studentGroups = [] } = tracker
  const [first] = studentGroups
  if (groupAssignment && (studentGroups.length !== 1 || first?.groupId))
    return { ...WHOLE_CLASS_CHOICE, type: SELECTED_GROUPS, groups: studentGroups }
  if (tracker.deliverToFutureEnrolled) return { ...WHOLE_CLASS_CHOICE, type: WHOLE_AND_FUTURE_CLASS }
  const students = groupAssignment ? first!.studentList : studentList
  const isWhole = roster.every(({ id }) => students.some((student) => student.id === id))
  return isWhole ? WHOLE_CLASS_CHOICE : { ...WHOLE_CLASS_CHOICE, type: SELECTED_STUDENTS, students }
}
