/*
 * Checks the lists in which teachers and students find delivered homework: the counts per
 * delivery, the order, the scores a student may read, and who is still expected in a quiz. A test
 * gets its class from `startWithAssignment`, together with helpers that deliver, open, turn in and
 * score. It then asks the server for a list as a teacher or a student would and compares the
 * answer. Where order matters, the rows are first cut down to the deliveries the test made, so
 * that others in the class don't disturb the result.
 */
import { expect, test } from 'vitest'
import type { AssessmentResultSnapshot } from '../../../contract/assessmentEngine.ts'
import type { OwnAssignment } from '../../../contract/classes.ts'
import type { Ask } from '../../testServer.ts'
import { dataOf, idOf } from '../classes/testClasses.ts'
import { NOW, startWithAssignment } from './testAssignments.ts'

// Both cases go through the same steps and differ in what `deliver` is given. The one work turned
// in has to move from one submitted count to the other.
test.each([
  ['waits for its score', { scored: true }, { submittedScoredCount: 0, submittedNotScoredCount: 1 }],
  ['is done, if unscored', { scored: false, score: '' }, { submittedScoredCount: 1, submittedNotScoredCount: 0 }],
])('in the list of the class, what is turned in %s', async (_, scoring, counts) => {
  const { teacher, amara, ben, wish, deliver, turnIn, open } = await startWithAssignment()
  const id = await deliver(scoring)
  await turnIn(amara, id)
  await open(ben, id)
  const rows = await dataOf<{ id: string }[]>(teacher, 'POST /class/getClassAssignments', { classId: wish.sectionId })
  // Amara turned in, Ben only opened, and the one not started belongs to a third student.
  expect(rows.find((row) => row.id === id)).toMatchObject({ ...counts, inProgressCount: 1, notStartedCount: 1 })
})

test('a student sees first what is due next, and last what is over', async () => {
  const { teacher, amara, wish, deliver, turnIn } = await startWithAssignment()
  const { sectionId } = wish
  const dueIn = (hours: number) => deliver({ dueDate: NOW + hours * 60 * 60_000 })
  // Made in an order that fits neither the due dates nor the expected list, so rows that come back
  // as they were created fail the test.
  const [later, closed, next, done] = [await dueIn(1000), await dueIn(2), await dueIn(1), await dueIn(3)]
  await dataOf(teacher, 'POST /assignment/tracker/close', { id: closed })
  await turnIn(amara, done)
  const rows = await dataOf<OwnAssignment[]>(amara, 'POST /assignment/student/section/find', { sectionId })
  const made = [later, closed, next, done]
  const listed = rows.filter(({ assignmentTrackerId }) => made.includes(assignmentTrackerId))
  // By due date alone the order would be next, closed, done, later. Being turned in puts `done`
  // behind `later`, though it is due after 3 hours and not 1000, and being closed puts `closed`
  // behind both.
  expect(listed.map(({ assignmentTrackerId }) => assignmentTrackerId)).toEqual([next, later, done, closed])
})

test('a student sees what was given back apart from what was never turned in', async () => {
  const { teacher, amara, ben, wish, deliver, open, turnIn } = await startWithAssignment()
  const trackerId = await deliver()
  // `turnIn` returns the id of the response, which `reDeliver` takes; the list is searched by the
  // id of the delivery.
  const id = await turnIn(amara, trackerId)
  await open(ben, trackerId)
  await dataOf(teacher, 'POST /assignment/reDeliver', { id })
  const isGivenBackTo = async (student: Ask) => {
    const { sectionId } = wish
    const rows = await dataOf<OwnAssignment[]>(student, 'POST /assignment/student/section/find', { sectionId })
    return rows.find(({ assignmentTrackerId }) => assignmentTrackerId === trackerId)?.isGivenBack
  }
  // Neither work is turned in at this point. What sets them apart is that Amara's once was.
  expect([await isGivenBackTo(amara), await isGivenBackTo(ben)]).toEqual([true, false])
})

test('a student reads the score in the list once it is shown', async () => {
  const { teacher, amara, wish, deliver, turnIn, score } = await startWithAssignment()
  const trackerId = await deliver()
  await score(await turnIn(amara, trackerId), { totalScore: 9 })
  // Asks for the list anew at each call, so the same question can be put before and after the
  // scores are shown.
  const listed = async () => {
    const { sectionId } = wish
    const rows = await dataOf<OwnAssignment[]>(amara, 'POST /assignment/student/section/find', { sectionId })
    return rows.find(({ assignmentTrackerId }) => assignmentTrackerId === trackerId)?.score
  }
  // The score of 9 already exists here, so its absence comes from not being shown. The 15 further
  // down is the highest score of the delivery and isn't set in this test.
  expect(await listed()).toBeUndefined()
  await teacher('POST /assignment/tracker/scores/show', { id: trackerId })
  expect(await listed()).toEqual({ given: 9, most: 15 })
})

test('the overview shows first what waits for a score or for its day, and last what is finished', async () => {
  const { server, teacher, amara, ben, deliver, turnIn, score } = await startWithAssignment()
  const dueIn = (minutes: number) => deliver({ dueDate: NOW + minutes * 60_000 })
  const [finished, unread, scored, next] = [await dueIn(1), await dueIn(2), await dueIn(3), await dueIn(1000)]
  await turnIn(ben, unread)
  await score(await turnIn(amara, scored), { totalScore: 5 })
  // Four minutes on, the deliveries due after 1, 2 and 3 minutes are past their day, and the one
  // due after 1000 is still ahead.
  server.wait(4 * 60_000)
  const wish = { status: 'OPENED', firstIndex: 0, count: 100, sortDirection: 'ASC' }
  const rows = await dataOf<{ id: string }[]>(teacher, 'POST /class/getAssignmentStatusList', wish)
  const made = [finished, unread, scored, next]
  // `unread` holds Ben's work without a score, and `next` isn't due yet. `scored` has nothing left
  // to score, and for `finished` nothing was turned in.
  expect(rows.map(({ id }) => id).filter((id) => made.includes(id))).toEqual([unread, next, scored, finished])
})

test('homework that was never scored leaves the overview to what is due now', async () => {
  const { server, teacher, amara, deliver, turnIn } = await startWithAssignment()
  const dueIn = (minutes: number) => deliver({ dueDate: NOW + minutes * 60_000 })
  for (const minutes of [1, 2, 3]) await turnIn(amara, await dueIn(minutes))
  // Due 4 minutes after the wait of 10 that follows, while the other three are then 7 to 9 minutes
  // overdue.
  const next = await dueIn(14)
  server.wait(10 * 60_000)
  // The page has room for exactly as many rows as there are unscored deliveries. If they all went
  // first, `next` would fall off it.
  const wish = { status: 'OPENED', firstIndex: 0, count: 3, sortDirection: 'ASC' }
  const rows = await dataOf<{ id: string }[]>(teacher, 'POST /class/getAssignmentStatusList', wish)
  expect(rows.map(({ id }) => id)).toContain(next)
})

test('who leaves the class before they begin is no longer expected, neither in the homework nor in its quiz', async () => {
  const { db, teacher, amara, wish, add, deliver, open } = await startWithAssignment()
  await add('Fractions')
  const trackerId = await deliver()
  const { assignmentTracker } = await open(amara, trackerId)
  const [{ assessmentTrackerId: assessmentToken } = {}] = assignmentTracker.assessmentTrackersInfo!
  // Amara has to begin before the rows of the class are deleted, since the test turns on who had
  // begun by then.
  await dataOf(amara, 'POST /assessmentEngine/startStudentAssessment', { assessmentToken })
  const leaving = [idOf(db, 'student1'), idOf(db, 'student2')]
  // Takes the accounts out of the class directly in the database, with no request to the server.
  for (const id of leaving)
    db.run('DELETE FROM class_student WHERE account_id = ? AND class_id = ?', id, wish.sectionId)
  const { studentResults } = await dataOf<AssessmentResultSnapshot>(
    teacher,
    'POST /assessmentEngine/getAssessmentResultSnapshot',
    { assessmentToken },
  )
  // Amara stays because she had begun. Ben had not and is gone, while Chloe hasn't begun either
  // but is still expected.
  expect(studentResults.map(({ firstName }) => firstName)).toEqual(['Amara', 'Chloe'])
})
