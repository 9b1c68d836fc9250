/*
 * Tests rubrics through the server's routes: how points are worked out, what a rubric already used
 * for grading still lets one change, and whose scores a change may reset. Most tests attach a
 * rubric to an assignment, deliver it, turn in and score a response, and then save the rubric
 * again. Without the unlocking flag, a change to the points or rows is refused; with it, scores in
 * the teacher's own open homework are reset. The usual grading picks columns 0, 1 and 2 of three
 * rows and is worth 10 of 15 points.
 */
import { expect, test } from 'vitest'
import type { Rubric } from '#assignments/rubrics/model/Rubric.ts'
import type { Assignment, RatedWork, StudentAssignment, TrackerDetails } from '../../../contract/assignments.ts'
import { gradingOf, refused, rubricOf, startWithAssignment } from '../assignments/testAssignments.ts'
import { classIdOf, dataOf, idOf } from '../classes/testClasses.ts'

/**
 * Builds a row from its points alone, without ids or texts.
 */
const row = (...values: number[]) => ({ ratingList: values.map((value) => ({ value })) })
const valuesOf = ({ criteriaList = [] }: Rubric) => criteriaList.map((one) => one.ratingList?.map(({ value }) => value))

test('a cell is worth its column, unless the rubric is advanced', async () => {
  const { teacher } = await startWithAssignment()
  const save = (advanced: boolean, ...rows: object[]) =>
    teacher('POST /rubric/save', { name: ' ', advanced, criteriaList: [{ ...row(5, -1), header: true }, ...rows] })
  // The rows send 0, 0 and 9, 9 but come back with the header's 5 and -1, so the maximum is 5 + 5
  // = 10.
  const plain = (await save(false, row(0, 0), row(9, 9))).data as Rubric
  expect([plain.maxPoints, ...valuesOf(plain).slice(1)]).toEqual([10, [5, -1], [5, -1]])
  // An advanced rubric keeps each row's own values. The first row's best is 7, and the row with
  // only -3 takes nothing off the maximum.
  const advanced = (await save(true, row(2, 7, 1), row(-3))).data as Rubric
  expect([advanced.maxPoints, ...valuesOf(advanced).slice(1)]).toEqual([7, [2, 7, 1], [-3]])
  // Three cells don't fit under the header's two columns.
  expect((await save(false, row(1, 2, 3))).status).toBe(400)
})

test('a row that has points but no text yet is stored, and counts only once it has one', async () => {
  const { teacher } = await startWithAssignment()
  const { criteriaList = [], ...rubric } = rubricOf(2)
  const [head, first, second] = criteriaList
  // Points without any text, and worth more than the other rows, so that counting it would show in
  // the maximum.
  const bare = { ratingList: [20, 15, 10].map((value) => ({ value })) }
  const save = (...rows: object[]) =>
    dataOf<Rubric>(teacher, 'POST /rubric/save', { ...rubric, advanced: true, criteriaList: [head, ...rows] })
  // The row is kept with its values, but the maximum is 5 + 5 from the two rows that have texts.
  const stored = await save(first!, bare, second!)
  expect([stored.maxPoints, valuesOf(stored)[2]]).toEqual([10, [20, 15, 10]])
  // With a text its best cell counts: 5 + 20 = 25.
  expect((await save(first!, { ...bare, teacherText: 'Facts' })).maxPoints).toBe(25)
})

test('a used rubric takes new texts; unlocked, it resets the open trackers and leaves overrides', async () => {
  const { teacher, amara, ben, wish, deliver, details, findOwn, turnIn, attachRubric, score } =
    await startWithAssignment()
  const rubric = await attachRubric()
  // Two deliveries of the same assignment, so a reset can be seen to reach one and not the other.
  const [closed, open] = [await deliver(), await deliver()]
  const rubricGradeDTO = gradingOf(rubric, [0, 1, 2])
  for (const id of [closed, open]) await score(await turnIn(amara, id), { rubricGradeDTO })
  // Ben's rubric grading is overridden by a score of 13, which doesn't depend on the rubric.
  await score(await turnIn(ben, open), { rubricGradeDTO, scoreOverride: true, totalScore: 13 })
  await teacher('POST /assignment/tracker/close', { id: closed })
  // In the order of the responses: Ben, Amara and a student who has turned in nothing.
  const scores = async (id: string) => (await details(id)).responses.map(({ totalScore }) => totalScore)

  const [head, first, ...others] = rubric.criteriaList!
  const save = (criteriaList: unknown[], more = {}) =>
    teacher('POST /rubric/save', { ...rubric, criteriaList, ...more })
  // New wording leaves the scale alone, so it needs no unlocking.
  expect((await save([head, { ...first, teacherText: 'Reworded' }, ...others])).data).toMatchObject({
    usedInGradedAssignment: true,
  })
  // The same columns with other points: 5, 4, 3 and so on.
  const otherPoints = {
    ...head,
    ratingList: head!.ratingList!.map((rating, column) => ({ ...rating, value: 5 - column })),
  }
  // Leaving out a row changes what the grading rests on as much as new points do, so both are
  // refused.
  expect(await save([head, ...others])).toMatchObject(refused('rubricLocked'))
  expect(await save([otherPoints, first, ...others])).toMatchObject(refused('rubricLocked'))
  // The refused saves have changed no score.
  expect(await scores(open)).toEqual([13, 10, null])

  // Amara's 10 in the open tracker falls to 0, while Ben's override stays, as does the 10 in the
  // closed one. With no rubric grading left in open homework, the rubric no longer counts as used.
  const unlocked = await save([otherPoints, first, ...others], { deleteGradedRubrics: true })
  expect(unlocked.data).toMatchObject({ usedInGradedAssignment: false })
  expect([await scores(open), await scores(closed)]).toEqual([
    [13, 0, null],
    [null, 10, null],
  ])
  // The first line is the heading, so the next three are the students. Amara's reset score is
  // exported as empty, not as 0.
  const file = await teacher.download(`/assignment/tracker/result/export?assignmentTrackerId=${open}&timeZone=UTC`)
  const exported = (await file.text()).split('\r\n').slice(1, 4)
  expect(exported.map((row) => row.split(',')[5])).toEqual(['13', '', ''])
  // Even with scores shown to students, Amara sees none rather than a zero.
  await teacher('POST /assignment/tracker/scores/show', { id: open })
  const own = { studentAssignmentId: await findOwn(amara, open) }
  expect(await dataOf(amara, 'POST /assignment/student/fullyLoaded', own)).toMatchObject({ totalScore: null })
  // The zero waits for a score, whatever the maximum.
  const counts = { submittedScoredCount: 1, submittedNotScoredCount: 1 }
  // Of the two responses turned in, Ben's counts as scored and Amara's as waiting.
  for (const maximum of [15, 30]) {
    await deliver({ id: open, score: maximum })
    const rows = await dataOf<{ id: string }[]>(teacher, 'POST /class/getClassAssignments', { classId: wish.sectionId })
    expect(rows.find(({ id }) => id === open)).toMatchObject({ isToScore: true, ...counts })
  }
})

test('who would unlock a rubric or give an assignment another learns which open homework is rated by it', async () => {
  const { teacher, amara, assignment, wish, deliver, turnIn, attachRubric, score } = await startWithAssignment()
  const rubric = await attachRubric()
  // The second delivery is due a millisecond earlier, so sorting by due date puts it first,
  // although it was made last.
  const [thisYear, lastYear] = [await deliver(), await deliver({ dueDate: wish.dueDate - 1 })]
  const findRated = async ({ id }: { id?: string }) =>
    (await dataOf<RatedWork[]>(teacher, 'POST /rubric/findRatedWork', { id })).map((work) => work.id)
  // The route takes the id of a rubric or of an assignment, and both must give the same list.
  const bothWays = () => Promise.all([findRated(rubric), findRated(assignment)])
  const responses = [await turnIn(amara, thisYear), await turnIn(amara, lastYear)]
  // Work that is turned in but not yet rated doesn't count.
  expect(await bothWays()).toEqual([[], []])
  for (const id of responses) await score(id, { rubricGradeDTO: gradingOf(rubric, [0, 1, 2]) })
  expect(await bothWays()).toEqual(Array(2).fill([lastYear, thisYear]))
  await teacher('POST /assignment/tracker/close', { id: lastYear })
  // Closed homework drops off the list, because unlocking wouldn't touch its scores.
  expect(await bothWays()).toEqual([[thisYear], [thisYear]])
})

// A class that is over isn't among the teacher's running classes, so its homework neither locks
// the rubric nor is reset, though its tracker was never closed.
test('in the next school year a used rubric can be changed, and the marks of the class that is over stay', async () => {
  const { server, amara, assignment, deliver, turnIn, attachRubric, score } = await startWithAssignment()
  const rubric = await attachRubric()
  const id = await deliver()
  await score(await turnIn(amara, id), { rubricGradeDTO: gradingOf(rubric, [0, 1, 2]) })
  // Moves the server's clock on by 365 days; the teacher signs in again after that.
  server.wait(365 * 24 * 60 * 60_000)
  const teacher = await server.signIn('teacher')
  expect((await teacher('POST /assignment/tracker/inprogress/find', assignment)).data).toBe(0)
  // One row in place of three is accepted even with the flag that resets scores, and the 10 given
  // last year remains.
  expect((await teacher('POST /rubric/save', { ...rubric, ...rubricOf(1), deleteGradedRubrics: true })).status).toBe(
    200,
  )
  const { responses } = await dataOf<TrackerDetails>(teacher, 'POST /assignment/tracker/details/find', { id })
  expect(responses.map(({ totalScore }) => totalScore)).toEqual([null, 10, null])
})

// While no row has a text, all rows count. As soon as one has, the rows without a text stop
// counting, and that changes the scale.
test('a rubric that was used without any texts takes them for all its rows, and not for one that would count alone', async () => {
  const { teacher, amara, deliver, turnIn, attachRubric, score } = await startWithAssignment()
  const { criteriaList = [], ...named } = rubricOf(2)
  const ratingList = criteriaList[0]!.ratingList
  // Both rows have the header's ratings and no texts.
  const rubric = await attachRubric({
    ...named,
    criteriaList: [criteriaList[0]!, { ratingList }, { ratingList }],
  } as never)
  await score(await turnIn(amara, await deliver()), { rubricGradeDTO: gradingOf(rubric, [0, 1]) })
  const [head, ...rows] = rubric.criteriaList!
  // Texts are given to the rows in order; a row beyond the last text gets none.
  const save = (...texts: string[]) => {
    const written = rows.map((row, index) => ({ ...row, teacherText: texts[index] }))
    return teacher('POST /rubric/save', { ...rubric, criteriaList: [head, ...written] })
  }
  // With one text the second row would no longer count, so the save is refused. With two, both
  // rows still count and the scale is the same.
  expect(await save('Spelling')).toMatchObject(refused('rubricLocked'))
  expect((await save('Spelling', 'Grammar')).status).toBe(200)
})

// Copying an assignment must copy its rubric too. If they shared one, deleting or changing it
// would reach into the other's assignment.
test('every copy of an assignment has a rubric of its own', async () => {
  const { server, teacher, assignment, attachRubric } = await startWithAssignment()
  const rubric = await attachRubric(rubricOf(2))
  await teacher('POST /drive/share', { idList: [assignment.id], sharing: 'EVERYONE' })
  const colleague = await server.signIn('teacher2')
  // Sharing the assignment lets the colleague read its rubric, but not edit it.
  expect((await colleague('POST /rubric/find', rubric)).data).toMatchObject({ editAccess: false })
  const [second] = await dataOf<{ id: string }[]>(teacher, 'POST /drive/copy', { idList: [assignment.id] })
  expect((await dataOf<Assignment>(teacher, 'POST /assignment/fullyLoaded', second)).rubric?.id).not.toBe(rubric.id)
  const [copy] = await dataOf<{ id: string }[]>(colleague, 'POST /drive/copy', { idList: [assignment.id] })
  // The original goes only after the colleague has copied, so what is found next can't be the
  // original.
  await teacher('POST /drive/delete', [rubric])
  const { rubric: own } = await dataOf<Assignment>(colleague, 'POST /assignment/fullyLoaded', copy)
  // The copy still has both rows, worth 5 + 5, and belongs to the colleague, who may edit it.
  expect((await colleague('POST /rubric/find', own)).data).toMatchObject({ maxPoints: 10, editAccess: true })
})

// Here the author of the rubric and the teacher who rates with it are two people. Reset and lock
// look only at classes the caller teaches, so the author can go on changing the rubric while the
// other's scores stay.
test("the author of a shared rubric can't reset the scores that a colleague has given by it", async () => {
  const { server, teacher, amara, assignment, deliver, details, turnIn, score } = await startWithAssignment()
  const colleague = await server.signIn('teacher2')
  const rubric = await dataOf<Rubric>(colleague, 'POST /rubric/save', rubricOf(3))
  await colleague('POST /drive/share', { idList: [rubric.id], sharing: 'EVERYONE' })
  await dataOf(teacher, 'POST /assignment/saveRubric', { id: assignment.id, rubricId: rubric.id })
  const tracker = await deliver()
  await score(await turnIn(amara, tracker), { rubricGradeDTO: gradingOf(rubric, [0, 1, 2]) })

  // One row with new points, which would be refused if the author had rated work of their own by
  // it.
  const unlocked = { ...rubric, ...rubricOf(1, [9, 1]), deleteGradedRubrics: true }
  // The author isn't told of homework in classes that aren't theirs.
  expect((await colleague('POST /rubric/findRatedWork', rubric)).data).toEqual([])
  expect((await colleague('POST /rubric/save', unlocked)).status).toBe(200)
  expect((await details(tracker)).responses.map(({ totalScore }) => totalScore)).toEqual([null, 10, null])
})

// Two ways for the owner of an assignment to change its rubric: to save it with a single row, or
// to send no rubric id and so detach it.
test.each([
  ['unlocked', 'POST /rubric/save', (rubric: Rubric) => ({ ...rubric, ...rubricOf(1), deleteGradedRubrics: true })],
  ['taken away', 'POST /assignment/saveRubric', (_: Rubric, id: string) => ({ id })],
] as const)(
  'what a colleague has rated outlives that the rubric of a shared assignment is %s',
  async (_, route, change) => {
    const { server, db, teacher, amara, assignment, students, wish, attachRubric, turnIn } = await startWithAssignment()
    const rubric = await attachRubric()
    await teacher('POST /drive/share', { idList: [assignment.id], sharing: 'EVERYONE' })
    const colleague = await server.signIn('teacher2')
    const sectionId = classIdOf(db, 'SCNC5')
    // The owner must not teach the class, or its homework would be theirs to reset. The student is
    // then enrolled so that the colleague can give the work out.
    db.run('DELETE FROM class_teacher WHERE class_id = ? AND account_id = ?', sectionId, idOf(db, 'teacher'))
    db.run('INSERT OR IGNORE INTO class_student (class_id, account_id) VALUES (?, ?)', sectionId, idOf(db, 'student1'))
    const sent = { ...wish, sectionId, studentList: students(1) }
    const { assignmentTrackerId: id } = await dataOf<TrackerDetails>(colleague, 'POST /assignment/assignToClass', sent)
    // Uses responseId, which is set further down, so it must not be called before the work is
    // turned in.
    const rate = async (columns: number[]) => {
      const update = { studentAssignmentId: responseId, rubricGradeDTO: gradingOf(rubric, columns) }
      return (await dataOf<StudentAssignment>(colleague, 'POST /assignment/updateScoreAndNotes', update)).totalScore
    }
    const responseId = await turnIn(amara, id)
    expect(await rate([0, 1, 2])).toBe(10)
    await dataOf(teacher, route, change(rubric, assignment.id))
    const { responses } = await dataOf<TrackerDetails>(colleague, 'POST /assignment/tracker/details/find', { id })
    // The score of 10 has survived, and new ratings still follow the rubric as it was delivered:
    // the first column in all three rows gives 15, though the owner's rubric is now smaller or
    // gone.
    expect([responses[0]?.totalScore, await rate([0, 0, 0])]).toEqual([10, 15])
  },
)
