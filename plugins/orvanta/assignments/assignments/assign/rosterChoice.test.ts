import { expect, test } from 'vitest'
import { countAssigned, getStudentGroups, getStudentList, type RosterChoice, readRosterChoice } from './rosterChoice.ts'

const students = (ids: string) => [...ids].map((id) => ({ id, firstName: id, lastName: id }))
const ROSTER = students('abc')
const BLUE = { groupId: 'blue', studentList: students('ab') }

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
  if ('studentGroups' in stored) expect(getStudentGroups(choice, ROSTER)).toEqual(stored.studentGroups)
})

test('a student of two chosen groups counts once, and is listed twice', () => {
  const groups = [BLUE, { groupId: 'red', studentList: students('bc') }]
  const choice: RosterChoice = { type: 'selectedGroups', students: [], groups }
  expect([countAssigned(choice, ROSTER), getStudentList(choice, ROSTER)]).toEqual([
    3,
    [...'abbc'].map((id) => ({ id })),
  ])
})
