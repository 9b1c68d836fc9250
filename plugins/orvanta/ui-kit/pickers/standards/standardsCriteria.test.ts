/*
 * Checks which filter comes out once `changeCriteria` has applied one change to the same starting
 * criteria.
 */
import { expect, test } from 'vitest'
import { changeCriteria, toFilter } from './standardsCriteria.ts'

const criteria = {
  set: { id: 'starter' },
  subset: { id: 'maths' },
  educationLevelIds: [{ id: '5' }],
  subject: { id: 'art' },
}

test.each([
  ['a typed subject that matches none', { subject: 'Astrol' }, { subjectId: '', learningStandardId: 'maths' }],
  ['the same set again', { set: { id: 'starter' } }, { learningStandardId: 'maths', educationLevelIds: ['5'] }],
  ['another set', { set: { id: 'state' } }, { jurisdictionId: 'state', learningStandardId: '', subjectId: 'art' }],
])('the filter after %s', (_, change, filter) => {
  // Looks only at the keys that a row names; a criterion that it leaves out may have any value.
  expect(toFilter(changeCriteria(criteria, change))).toMatchObject(filter)
})
