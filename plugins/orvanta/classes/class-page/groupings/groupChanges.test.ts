/*
 * Checks moves of students between the groups of a draft, and the return of a removed group.
 * Drafts are made by `toDraft`, so that saved groups have their ids as keys.
 */
import { expect, test } from 'vitest'
import { toDraft, withGroupBack, withStudentsMoved } from './groupChanges.ts'

test('a student who is taken out of a group and put back leaves nothing to save', () => {
  const dana = { id: 'dana', firstName: 'Dana', lastName: 'Haddad', namesakeLogin: 'student4' }
  const wei = { id: 'wei', firstName: 'Wei', lastName: 'Li', namesakeLogin: null }
  const group = { id: 'red', active: true, name: 'Red', studentGroupingId: 'tables', students: [dana, wei] }
  const before = toDraft({ id: 'tables', sectionId: 'maths', name: 'Tables', description: '', studentGroups: [group] })
  // A class list's records have further fields; if they got into the group, the texts would
  // differ.
  const inList = [dana, wei].map((student) => ({ ...student, userName: 'x', parentCount: 1 }))
  // The inner call has no key and empties the group, the outer one fills it again.
  const after = withStudentsMoved(withStudentsMoved(before, inList), inList, 'red')
  expect(JSON.stringify(after)).toBe(JSON.stringify(before))
})

test('a group that comes back leaves those alone who have gone to another one', () => {
  const [dana, wei] = ['dana', 'wei'].map((id) => ({ id, firstName: id, lastName: '', namesakeLogin: null }))
  const groups = [[dana!, wei!], []].map((students, index) => {
    return { id: `g${index}`, active: true, name: 'A', studentGroupingId: 'tables', students }
  })
  const before = toDraft({ id: 'tables', sectionId: 'maths', name: 'A', description: '', studentGroups: groups })
  const [first, second] = before.studentGroups
  // The first group is gone, and Wei joins the second before the first returns.
  const without = withStudentsMoved({ ...before, studentGroups: [second!] }, [wei!], 'g1')
  const back = withGroupBack(without, first!, 0)
  expect(back.studentGroups.map(({ key, students }) => [key, ...students.map(({ id }) => id)])).toEqual([
    ['g0', 'dana'],
    ['g1', 'wei'],
  ])
})
