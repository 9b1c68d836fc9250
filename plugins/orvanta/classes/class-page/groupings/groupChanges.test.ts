import { expect, test } from 'vitest'
import { toDraft, withStudentsMoved } from './groupChanges.ts'

test('a student who is taken out of a group and put back leaves nothing to save', () => {
  const dana = { id: 'dana', firstName: 'Dana', lastName: 'Haddad', namesakeLogin: 'student4' }
  const wei = { id: 'wei', firstName: 'Wei', lastName: 'Li', namesakeLogin: null }
  const group = { id: 'red', active: true, name: 'Red', studentGroupingId: 'tables', students: [dana, wei] }
  const before = toDraft({ id: 'tables', sectionId: 'maths', name: 'Tables', description: '', studentGroups: [group] })
  const inList = [dana, wei].map((student) => ({ ...student, userName: 'x', parentCount: 1 }))
  const after = withStudentsMoved(withStudentsMoved(before, inList), inList, 'red')
  expect(JSON.stringify(after)).toBe(JSON.stringify(before))
})
