/*
 * Checks the rules that tie a roster, a teacher's choice and a stored delivery together: what was
 * stored opens as the choice it was made with, nobody is counted twice, and groups that have begun
 * keep their members. Each letter is a student, so 'abc' is a class of three and a case can be
 * followed from its strings.
 */
import { expect, test } from 'vitest'
import type { Group } from '#tenant-server/contract/classes.ts'
import {
  countAssigned,
  followGroup,
  getStudentGroups,
  getStudentList,
  type RosterChoice,
  readRosterChoice,
} from './rosterChoice.ts'

const students = (ids: string) => [...ids].map((id) => ({ id, firstName: id, lastName: id }))
const ROSTER = students('abc')
const BLUE = { groupId: 'blue', studentList: students('ab') }

// The order of the students doesn't matter, nor does their number: 'abx' is as long as the roster
// but lacks c. A single group is a named one only if it has a `groupId`.
test.each([
  ['everybody', { studentList: students('cab') }, 'wholeClass'],
  ['as many, but others', { studentList: students('abx') }, 'selectedStudents'],
  ['those to come too', { studentList: ROSTER, deliverToFutureEnrolled: true }, 'wholeAndFutureClass'],
  ['the class as one group', { groupAssignment: true, studentGroups: [{ studentList: ROSTER }] }, 'wholeClass'],
  ['some as one group', { groupAssignment: true, studentGroups: [{ studentList: students('a') }] }, 'selectedStudents'],
  ['one named group', { groupAssignment: true, studentGroups: [BLUE] }, 'selectedGroups'],
])('a delivery to %s opens as it was made', (_, stored, type) => {
  const tracker = { groupAssignment: false, deliverToFutureEnrolled: false, ...stored }
  const choice = readRosterChoice(tracker, ROSTER)
  expect(choice.type).toBe(type)
  // Group deliveries must also come back unchanged when they are written again.
  if ('studentGroups' in stored) expect(getStudentGroups(choice, ROSTER)).toEqual(stored.studentGroups)
})

test('a student of two chosen groups counts once, and is listed twice', () => {
  const groups = [BLUE, { groupId: 'red', studentList: students('bc') }]
  // 'ab' and 'bc' give the list a, b, b, c: four entries, but three students.
  const choice: RosterChoice = { type: 'selectedGroups', students: [], groups }
  expect([countAssigned(choice, ROSTER), getStudentList(choice, ROSTER)]).toEqual([
    3,
    [...'abbc'].map((id) => ({ id })),
  ])
})

test('a newcomer joins the group that has the assignment, and nobody leaves one that has begun', () => {
  const held = [
    { groupId: 'red', studentList: students('ab'), status: 'OPENED' as const },
    { groupId: 'blue', studentList: students('cd'), status: 'CREATED' as const },
    { groupId: 'gold', studentList: students('x'), status: 'COMPLETED' as const },
  ]
  const membersOf = (id: string, now: string) =>
    followGroup({ id, name: id, students: students(now) } as Group, held)
      .studentList.map((one) => one.id)
      .join('')
  // Red has begun and keeps a and b, and n joins. Blue hasn't, so it goes by the class, where b is
  // bound to red and only d is left. Green may have c, as blue doesn't bind it. Gold is turned in
  // and stays as it was, without n.
  expect([membersOf('red', 'an'), membersOf('blue', 'bd'), membersOf('green', 'c'), membersOf('gold', 'xn')]).toEqual([
    ...['abn', 'd', 'c', 'x'],
  ])
})
