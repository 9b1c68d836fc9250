import type { Group, Grouping, StudentRecord } from '#tenant-server/contract/classes.ts'
import { byLastName } from '../roster/Roster.ts'

/** A group that isn't saved has no id yet, so that the editor tells groups apart by a key. */
export type DraftGroup = Group & { key: string }

export interface Draft extends Omit<Grouping, 'studentGroups'> {
  studentGroups: DraftGroup[]
}

let nextKey = 1

export function toDraft(grouping: Grouping): Draft {
  const studentGroups = (grouping.studentGroups ?? []).map((group) => ({
    ...group,
    key: group.id ?? `new-${nextKey++}`,
    students: group.students.toSorted(byLastName),
  }))
  return { ...grouping, studentGroups }
}

/** A new group stands first. */
export function withNewGroup(draft: Draft, name: string): Draft {
  const group = {
    key: `new-${nextKey++}`,
    active: true,
    name,
    description: name,
    studentGroupingId: draft.id,
    students: [],
  }
  return { ...draft, studentGroups: [group, ...draft.studentGroups] }
}

/** Takes students out of their groups and, with a key, puts them into that one. */
export function withStudentsMoved(draft: Draft, moved: readonly StudentRecord[], toKey?: string): Draft {
  // What a caller's list knows beyond the names would make an unchanged group look changed.
  const arrivals = moved.map(({ id, firstName, lastName, namesakeLogin = null }) => {
    return { id, firstName, lastName, namesakeLogin }
  })
  const studentGroups = draft.studentGroups.map((group) => {
    const staying = group.students.filter(({ id }) => !moved.some((student) => student.id === id))
    return { ...group, students: group.key === toKey ? [...staying, ...arrivals].sort(byLastName) : staying }
  })
  return { ...draft, studentGroups }
}

/** A removed group comes back to its place, with those of its students who are in no other group by now. */
export function withGroupBack(draft: Draft, group: DraftGroup, index: number): Draft {
  const taken = new Set(groupedStudents(draft).map(({ id }) => id))
  const students = group.students.filter(({ id }) => !taken.has(id))
  return { ...draft, studentGroups: draft.studentGroups.toSpliced(index, 0, { ...group, students }) }
}

/** Whoever leaves a class leaves its groups too. */
export function withoutLeavers(draft: Draft, students: readonly StudentRecord[]): Draft {
  const isThere = ({ id }: StudentRecord) => students.some((student) => student.id === id)
  const studentGroups = draft.studentGroups.map((group) => ({ ...group, students: group.students.filter(isThere) }))
  return { ...draft, studentGroups }
}

export const groupedStudents = ({ studentGroups }: Draft) => studentGroups.flatMap(({ students }) => students)
