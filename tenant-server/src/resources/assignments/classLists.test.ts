import { expect, test } from 'vitest'
import { dataOf } from '../classes/testClasses.ts'
import { startWithAssignment } from './testAssignments.ts'

test.each([
  ['waits for its score', { scored: true }, { submittedScoredCount: 0, submittedNotScoredCount: 1 }],
  ['is done, if unscored', { scored: false, score: '' }, { submittedScoredCount: 1, submittedNotScoredCount: 0 }],
])('in the list of the class, what is turned in %s', async (_, scoring, counts) => {
  const { teacher, amara, ben, wish, deliver, turnIn, open } = await startWithAssignment()
  const id = await deliver(scoring)
  await turnIn(amara, id)
  await open(ben, id)
  const rows = await dataOf<{ id: string }[]>(teacher, 'POST /class/getClassAssignments', { classId: wish.sectionId })
  expect(rows.find((row) => row.id === id)).toMatchObject({ ...counts, inProgressCount: 1, notStartedCount: 1 })
})
