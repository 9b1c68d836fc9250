import type { DeliveredGroup, TrackerDetails } from '#tenant-server/contract/assignments.ts'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'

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
