/*
 * Plays the life of an assignment through the server's routes: a teacher delivers it to a class,
 * students open it, write and turn in, and the teacher scores it, gives it back or closes it. Each
 * test begins with startWithAssignment, which supplies a server, signed-in users and helpers, and
 * the clock moves only when a test calls server.wait. Calls that have to succeed mostly go through
 * dataOf, whereas an expected refusal is read from the raw answer. Some tests write to the
 * database directly to reach a state without the route's side effects. The last test sends
 * strangers to the routes of four tables.
 */
import { describe, expect, test } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { opNavigate } from '#lesson/model/actions/runtime.ts'
import type { NewLesson } from '#lesson/model/Lesson.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { ENGINE_REFUSALS, type StudentStart } from '../../../contract/assessmentEngine.ts'
import type { AssignmentResource, StudentAssignment } from '../../../contract/assignments.ts'
import type { OwnAssignment } from '../../../contract/classes.ts'
import { MESSAGE_KEYS, REQUEST_HEADERS } from '../../../contract/paths.ts'
import type { ClassPerformance, StudentReport } from '../../../contract/reports.ts'
import type { RoutePath } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { type Ask, formWith } from '../../testServer.ts'
import { findQuestion, listQuestions } from '../assessmentEngine/records.ts'
import { makeAssessment, questionsOf, saveQuestion } from '../assessments/testAssessments.ts'
import { addToClass } from '../classes/students.ts'
import { classIdOf, DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import { addSharedFolder, setMembers } from '../drive/core/members.ts'
import { actorFor } from '../drive/testDrive.ts'
import { findActivityIds } from '../learningActivities/activityIds.ts'
import { loadLesson, openEditor } from '../lessons/testLessons.ts'
import { rubrics } from '../rubrics/rubrics.ts'
import CLOSED_WORK from './202612311350-closed-work.sql?raw'
import { assignments } from './assignments.ts'
import { listOwnResponses } from './classLists.ts'
import { deleteHomework } from './deleteTracker.ts'
import { assignmentResponses } from './responses.ts'
import { entryNamed, gradingOf, NOW, refused, rubricOf, startWithAssignment } from './testAssignments.ts'
import { assignmentTrackers } from './trackers.ts'

/**
 * Day and time stand together with no separator. The class report takes the range as part of its
 * address, and what is turned in at NOW lies within it.
 */
const SEPTEMBER = 'startDate=2026-09-0100:00:00&endDate=2026-09-3023:59:59'
const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)
/**
 * Each call stores another file in the drive of whoever asks, so a test can give one away, delete
 * it and still tell it from its copies.
 */
const upload = (ask: Ask) => dataOf<AssignmentResource>(ask, 'POST /resource/upload', formWith(PNG, 'leaf.png'))
/**
 * Gives the status alone, as the tests only compare whether a person still gets the file.
 */
const fileStatus = async (ask: Ask, id: string) =>
  (await ask.download(`/resource/downloadResourceFile?resourceId=${id}`)).status
/**
 * The folder is taken for granted here: pass the answer of a response that has one, as `open`
 * returns it.
 */
const folderOf = (response: StudentAssignment) => response.studentAssignmentFolderDTO!.categoryObjectId
/**
 * Reads a response without opening it. One that nobody has opened keeps the status CREATED, which
 * is what sets this apart from the `open` helper.
 */
const read = (ask: Ask, studentAssignmentId: string) =>
  dataOf<StudentAssignment>(ask, 'POST /assignment/student/fullyLoaded', { studentAssignmentId })
/**
 * Hands back the raw answer, since several tests expect 409 here and dataOf would throw.
 */
const start = (ask: Ask, assessmentToken: string) =>
  ask('POST /assessmentEngine/startStudentAssessment', { assessmentToken })
/**
 * Starts the assessment, or goes on with it if it was started before, and answers the question
 * that comes up. The stored question has to be looked up by its token, because sampleAnswer works
 * from that and not from what the student is shown.
 */
const answerFirst = async (db: Store, ask: Ask, token: string) => {
  const { studentAssessmentToken, questionData } = (await start(ask, token)).data as StudentStart
  const answer = sampleAnswer(findQuestion(db, token, questionData.id!)!)
  const sent = { studentAssessmentToken, activityId: questionData.id, ...answer }
  await dataOf(ask, 'POST /assessmentEngine/submitAnswer', sent)
}

describe('delivering', () => {
  test('refuses what cannot be delivered, and stores nothing of it', async () => {
    const { db, teacher, wish, students, tables } = await startWithAssignment()
    // Counts the trackers before and after. Several of the refusals below come after the new row
    // was inserted, so an equal count shows that the transaction took it back.
    const count = () => db.all('SELECT 1 FROM assignment_tracker').length
    const before = count()
    // Each case changes a delivery that would otherwise go through, and names the refusal it must
    // meet. A due date equal to the start is refused like an earlier one, an empty score counts as
    // 0, and a student who is in two tables is refused even though both tables belong to the
    // class.
    const cases: [object, string][] = [
      [{ sectionId: classIdOf(db, 'READ5'), studentList: students(4) }, 'listedClass'],
      [{ sectionId: classIdOf(db, 'SCNC5') }, 'students'],
      [{ studentList: [] }, 'students'],
      [{ dueDate: wish.startDate }, 'dates'],
      [{ score: '' }, 'maximum'],
      [{ score: -1 }, 'maximum'],
      [{ groupAssignment: true, studentGroups: [tables[0], { ...tables[1], studentList: students(1) }] }, 'twoGroups'],
      [{ groupAssignment: true, studentGroups: [{ groupId: 'other', studentList: students(1) }] }, 'students'],
    ]
    for (const [change, key] of cases)
      expect(await teacher('POST /assignment/assignToClass', { ...wish, ...change })).toMatchObject(refused(key))
    expect(count()).toBe(before)
  })

  test('changes a delivery, but never so that work or a score is lost', async () => {
    const { teacher, amara, wish, students, deliver, details, turnIn, score } = await startWithAssignment()
    // The second student is named twice and still gets one response, as the recipients of a team
    // are a set.
    const id = await deliver({ studentList: students(1, 2, 2) })
    expect((await details(id)).responses.map(({ name }) => name)).toEqual(['Ben Castillo', 'Amara Novak'])
    await score(await turnIn(amara, id), { totalScore: 12 })
    const change = (more: object) => teacher('POST /assignment/assignToClass', { ...wish, id, ...more })
    // Leaves out the first student, who has turned in. Untouched work could be removed, but hers
    // refuses the change.
    expect(await change({ studentList: students(2) })).toMatchObject(refused('hasBegun'))
    // The wish itself serves as the group, because it has a studentList; without a groupId it is a
    // group of hand-picked students. The switch to group work would replace each response, so the
    // one that was turned in refuses it.
    expect(await change({ groupAssignment: true, studentGroups: [wish] })).toMatchObject(refused('hasBegun'))
    // With 12 given, a maximum of 11 is too low. Without scoring at all the limit is 0, which 12
    // exceeds too, but the refusal has a key of its own.
    expect(await change({ score: 11 })).toMatchObject(refused('belowGivenScore'))
    expect(await change({ scored: false })).toMatchObject(refused('hasScores'))

    // A maximum equal to the given score is allowed. The second student's untouched response goes
    // and the third student gets one. The due date now lies before the minute in which the work
    // came in, so it turns late afterwards: lateness goes by the present due date.
    await deliver({ id, score: 12, dueDate: NOW - 1, studentList: students(1, 3) })
    expect(await details(id)).toMatchObject({
      score: 12,
      responses: [{ name: 'Amara Novak', totalScore: 12, late: true }, { name: 'Chloe Tanaka' }],
    })
  })

  test('a class has an assignment from its delivery until that is closed', async () => {
    const { db, teacher, assignment, deliver } = await startWithAssignment()
    // Asks for one assignment in one class, so the same delivery counts 1 in the class that has it
    // and 0 in another.
    const countIn = async (code: string) => {
      const wish = { id: assignment.id, sectionId: classIdOf(db, code) }
      return (await teacher('POST /assignment/tracker/inprogress/find', wish)).data
    }
    const id = await deliver()
    expect([await countIn('MATH5'), await countIn('SCNC5')]).toEqual([1, 0])
    await teacher('POST /assignment/tracker/close', { id })
    expect(await countIn('MATH5')).toBe(0)
  })

  test('reaches students from its start on, and newcomers only if it says so', async () => {
    const { server, db, chloe, students, deliver, add, open } = await startWithAssignment()
    await add('Nature and numbers')
    // The start lies one second ahead, which gives the test a moment in which the delivery exists
    // but no student may see it.
    const science = { sectionId: classIdOf(db, 'SCNC5'), studentList: students(1, 2), startDate: NOW + 1000 }
    const id = await deliver({ ...science, deliverToFutureEnrolled: true })
    // The same delivery again, but without newcomers. The third student joins after both, and must
    // find only the first of them in the list.
    await deliver(science)
    addToClass(db, science.sectionId, idOf(db, 'student3'))
    const list = () => dataOf(chloe, 'POST /assignment/student/section/find', { sectionId: science.sectionId })
    expect(await list()).toEqual([])
    // Before the start it isn't enough that the list is empty: opening the work by the tracker's
    // id has to fail as well.
    await expect(open(chloe, id)).rejects.toThrow('error.access.denied')

    server.wait(1000)
    expect(await list()).toMatchObject([{ assignmentTrackerId: id, status: 'CREATED' }])
    expect((await open(chloe, id)).assignmentTracker.assessmentTrackersInfo).toHaveLength(1)
  })

  test('what is also for newcomers reaches and stays with those who join while its form is open', async () => {
    const { db, chloe, students, deliver, findOwn } = await startWithAssignment()
    const wish = { sectionId: classIdOf(db, 'SCNC5'), studentList: students(1, 2), deliverToFutureEnrolled: true }
    // She joins before the delivery is sent, but the list in the wish is the older one without
    // her. For a delivery that is also for newcomers the server reads the class itself, so she
    // gets a response all the same.
    addToClass(db, wish.sectionId, idOf(db, 'student3'))
    const id = await deliver(wish)
    const own = await findOwn(chloe, id)
    // Sends the same old list once more as a change. Were the list followed, her untouched
    // response would be removed; the same id afterwards shows that it was kept and not made anew.
    await deliver({ ...wish, id })
    expect(await findOwn(chloe, id)).toBe(own)
  })

  test('an open tracker follows its assignment; a closed one, and one whose original is gone, stay', async () => {
    const { db, teacher, amara, assignment, deliver, details, add, open, attachRubric } = await startWithAssignment()
    const { id, categoryObjectId } = assignment
    const picture = await upload(teacher)
    // The handler on the paragraph must be gone when the student reads it, while the picture's
    // address has to survive the cleaning.
    const instructions = `<p onclick="x()">Look <img src="/fundara/resource/downloadResourceFile?resourceId=${picture.objectId}"></p>`
    await teacher('POST /assignment/saveInstructions', { id, instructions })
    // Two deliveries of the same assignment. The first is closed before anything changes, so that
    // it can be compared with the second, which runs on.
    const [closed, running] = [await deliver(), await deliver()]
    await teacher('POST /assignment/tracker/close', { id: closed })

    const rubric = await attachRubric()
    await add('Fractions')
    await teacher('POST /drive/copy', { idList: [entryNamed(db, 'Weather diary').id], categoryId: categoryObjectId })
    await teacher('POST /drive/updateItemDetail', { id, name: 'Long essay' })
    // Rubric, assignment and picture go in one request, after the other changes. The running
    // delivery has to hold the last state from before the deletion, and not lose its rubric
    // because that goes too.
    await teacher('POST /drive/delete', [{ id: rubric.id }, { id }, picture])

    // The closed one still has the old title and none of the resources that were added after its
    // closing.
    expect(await details(closed)).toMatchObject({ title: 'Essay', resources: [] })
    const { assignmentTracker: tracker } = await open(amara, running)
    expect(tracker).toMatchObject({
      title: 'Long essay',
      rubricMaxScore: 15,
      instructions: expect.stringMatching(/^<p>Look/),
    })
    expect(tracker.assessmentTrackersInfo).toMatchObject([{ name: 'Fractions - Compared with one half' }])
    // The second resource, as the diary was copied into the assignment after the lesson was added.
    // Its file and the picture in the instructions both have to open for the student although the
    // originals are deleted.
    const diary = tracker.resources[1]!
    expect([await fileStatus(amara, diary.objectId), await fileStatus(amara, picture.objectId)]).toEqual([200, 200])

    await teacher('POST /assignment/tracker/delete', { id: running })
    // With the last delivery gone nothing needs the diary's entry or the assessments' own
    // deliveries any more, so neither may be left over.
    expect(db.all('SELECT 1 FROM drive_entry WHERE id = ? AND deleted = 0', diary.id)).toEqual([])
    expect(db.all("SELECT 1 FROM delivery WHERE kind = 'SELF_PACED'")).toEqual([])
  })

  test('who edits what a colleague gives as homework learns its class, until that has begun the test or is closed', async () => {
    const { server, db, teacher, amara, assignment, add, deliver, open } = await startWithAssignment()
    const colleague = await server.signIn('teacher2')
    const folder = addSharedFolder(actorFor(db, 'teacher'), 'Team')
    setMembers(db, folder, [idOf(db, 'teacher2')])
    // Both are added at the same time, so their order in the assignment isn't fixed. That is why
    // the quiz is looked for by its id further down and not by its place.
    await Promise.all([add('Nature and numbers'), add('Fractions')])
    const quizId = entryNamed(db, 'Nature and numbers').objectId
    // The order of these four names is the order of the lists expected below: the assignment, the
    // quiz, the lesson and the diary, which is in the folder but not part of the assignment.
    const ids = ['Essay', 'Nature and numbers', 'Fractions', 'Weather diary'].map((name) => entryNamed(db, name).id)
    await teacher(
      'POST /drive/move',
      ids.map((id) => ({ id, categoryId: folder.id })),
    )
    const findClasses = (ask: Ask) =>
      Promise.all(ids.map((id) => dataOf(ask, 'POST /assignment/findFollowingClasses', { idList: [id] })))
    expect(await findClasses(colleague)).toEqual([[], [], [], []])
    const id = await deliver({ assignmentId: assignment.id })
    // The colleague learns the class for the assignment and for both things in it, but not for the
    // diary. The teacher who gave the homework herself is told nothing.
    expect(await findClasses(colleague)).toEqual([['Maths 5B'], ['Maths 5B'], ['Maths 5B'], []])
    expect(await findClasses(teacher)).toEqual([[], [], [], []])
    const { id: assignmentId } = await dataOf<{ id: string }>(colleague, 'POST /assignment/create', { name: 'Quiz' })
    // Puts the same quiz into an assignment of the colleague's own. Asking about that link has to
    // lead to the class as well, as whoever edits through it changes the same quiz.
    const link = await dataOf<{ id: string }>(colleague, 'POST /assignment/addResource', { id: ids[1], assignmentId })
    const idList = [link.id]
    expect(await dataOf(colleague, 'POST /assignment/findFollowingClasses', { idList })).toEqual(['Maths 5B'])
    const { assessmentTrackersInfo } = (await open(amara, id)).assignmentTracker
    // One student begins the quiz, which fixes its questions for the class. The assignment and the
    // lesson that nobody has begun still follow, so only the quiz drops out of the lists.
    await start(amara, assessmentTrackersInfo!.find(({ assessmentId }) => assessmentId === quizId)!.assessmentTrackerId)
    expect(await findClasses(colleague)).toEqual([['Maths 5B'], [], ['Maths 5B'], []])
    await teacher('POST /assignment/tracker/close', { id })
    expect(await findClasses(colleague)).toEqual([[], [], [], []])
  })

  test('the author of a test learns what class of a colleague has it as homework, also in their own drive', async () => {
    const { server, db, teacher, assignment, students, wish, add } = await startWithAssignment()
    const colleague = await server.signIn('teacher2')
    const folder = addSharedFolder(actorFor(db, 'teacher'), 'Team')
    setMembers(db, folder, [idOf(db, 'teacher2')])
    await add('Fractions')
    await dataOf(teacher, 'POST /drive/move', [{ id: assignment.categoryObjectId, categoryId: folder.id }])
    // The lesson itself stays in the teacher's own drive; only the assignment that links to it was
    // moved to the shared folder. The colleague delivers from there, and the teacher must still
    // learn which class her changes reach.
    const idList = [entryNamed(db, 'Fractions').id]
    const findClasses = () => dataOf(teacher, 'POST /assignment/findFollowingClasses', { idList })
    expect(await findClasses()).toEqual([])
    const delivery = { ...wish, sectionId: classIdOf(db, 'SCNC5'), studentList: students(1) }
    await dataOf(colleague, 'POST /assignment/assignToClass', delivery)
    expect(await findClasses()).toEqual(['Science 5'])
  })

  test('a folder that is deleted with an assignment and what that is about leaves both to the class', async () => {
    const { db, teacher, amara, assignment, add, deliver, open } = await startWithAssignment()
    // The entry is kept as it was before the deletion, so that the end of the test can compare the
    // restored one with it in full.
    const diary = entryNamed(db, 'Weather diary')
    await add('Weather diary')
    const trackerId = await deliver()
    const folder = await dataOf<{ id: string }>(teacher, 'POST /drive/createFolder', { name: 'October' })
    const moved = [diary.id, assignment.categoryObjectId].map((id) => ({ id, categoryId: folder.id }))
    await dataOf(teacher, 'POST /drive/move', moved)
    await dataOf(teacher, 'POST /drive/delete', [folder])
    // Gone from the teacher's drive under its name, although the class goes on using it.
    expect(entryNamed(db, 'Weather diary')).toBeUndefined()

    const { id, assignmentTracker } = await open(amara, trackerId)
    const copy = { ...assignmentTracker.resources[0], studentAssignmentTrackerId: id }
    await dataOf(amara, 'POST /assignment/student/resource/download', copy)
    // She still has it open in another window, and writes on.
    expect((await amara('POST /drive/restore', diary)).data).toMatchObject({ isRestored: false })
    // The student's attempt above brings nothing back, and only the owner's does. The entry then
    // equals the one from the start, so name and place have returned with it.
    expect(await dataOf(teacher, 'POST /drive/restore', diary)).toMatchObject({ isRestored: true })
    expect(entryNamed(db, 'Weather diary')).toEqual(diary)
    // Giving the entry back to the teacher must not take it from the class, so the student copies
    // it a second time.
    await dataOf(amara, 'POST /assignment/student/resource/download', copy)
  })

  test("a class goes on with its homework when its teacher's account is deleted", async () => {
    const { server, db, amara, add, deliver, open } = await startWithAssignment()
    const admin = await server.signIn('admin')
    await add('Fractions')
    await add('Weather diary')
    const trackerId = await deliver()
    // The account goes while the homework runs. Both resources are the teacher's own, so without
    // being left to the class they would disappear with the account.
    expect((await admin('POST /staff/delete', { id: idOf(db, 'teacher') })).status).toBe(200)

    const { id, assignmentTracker } = await open(amara, trackerId)
    expect(assignmentTracker.resources).toMatchObject([{ name: 'Fractions' }, { name: 'Weather diary' }])
    for (const resource of assignmentTracker.resources)
      await dataOf(amara, 'POST /assignment/student/resource/download', { ...resource, studentAssignmentTrackerId: id })
    await dataOf(admin, 'POST /assignment/tracker/delete', { id: trackerId })
    // The ids are passed as one JSON list and unpacked by the query. When the admin deletes the
    // tracker, the things that were kept for it alone must go too.
    const ids = JSON.stringify(assignmentTracker.resources.map((resource) => resource.id))
    expect(
      db.all('SELECT 1 FROM drive_entry WHERE deleted = 0 AND id IN (SELECT value FROM json_each(?))', ids),
    ).toEqual([])
  })

  test('a class keeps what its homework is about when that goes from a pack after the assignment', async () => {
    const { db, assignment, teacher, amara, add, deliver, open } = await startWithAssignment()
    const { id: parentId } = await dataOf<{ id: string }>(teacher, 'POST /learningpack/create', { name: 'Week 12' })
    await dataOf(teacher, 'POST /drive/createEmptyItem', { name: 'Reading', objectType: 'LESSON', parentId })
    await add('Reading')
    const trackerId = await deliver()
    // The order matters: once the assignment is gone, only the tracker still refers to the lesson.
    // Taking the lesson out of its pack must then find that reference, or the student would lose
    // what she is to read.
    await dataOf(teacher, 'POST /drive/delete', [{ id: assignment.categoryObjectId }])
    await dataOf(teacher, 'POST /drive/removeItem', { id: entryNamed(db, 'Reading').id })
    const { id, assignmentTracker } = await open(amara, trackerId)
    const [resource] = assignmentTracker.resources
    await dataOf(amara, 'POST /assignment/student/resource/download', { ...resource, studentAssignmentTrackerId: id })
  })

  test('what fills the folders of its responses goes piece by piece, before the tracker itself', async () => {
    const { db, amara, deliver, open } = await startWithAssignment()
    const [trackerId, other] = [await deliver(), await deliver()]
    // Two deliveries with a notebook each in the student's folder, so that the test can tell
    // whether the clearing keeps to the tracker it was asked for.
    for (const id of [trackerId, other]) {
      const names = { name: `Notes on ${id}`, sectionName: 'One', pageName: 'First' }
      await dataOf(amara, 'POST /notebook/createNotebook', { ...names, folderId: folderOf(await open(amara, id)) })
    }
    const left = () => db.all("SELECT name FROM drive_entry WHERE name LIKE 'Notes on %' AND deleted = 0")
    expect(left()).toHaveLength(2)
    // Called directly and not through the route, because the state in between is what counts: the
    // contents of the folders are deleted, while the tracker's own row is still there.
    await deleteHomework(actorFor(db, 'teacher'), 'id', trackerId)
    expect(left()).toEqual([{ name: `Notes on ${other}` }])
    expect(db.one('SELECT 1 FROM assignment_tracker WHERE id = ?', trackerId)).toBeDefined()
  })

  test('a class that a colleague has taken over keeps what its homework is about', async () => {
    const { db, teacher, amara, assignment, deliver, open } = await startWithAssignment()
    const wish = { idList: [entryNamed(db, 'Weather diary').id], categoryId: assignment.categoryObjectId }
    const [sheet] = await dataOf<{ id: string }[]>(teacher, 'POST /drive/copy', wish)
    const trackerId = await deliver()
    const [classId, successor] = [classIdOf(db, 'MATH5'), idOf(db, 'teacher2')]
    // Hands the class over by writing to the table, so that nothing else happens at that moment.
    // From here on the first teacher owns the assignment but no longer teaches the class that has
    // it.
    db.run('DELETE FROM class_teacher WHERE class_id = ?', classId)
    db.run('INSERT INTO class_teacher (class_id, account_id) VALUES (?, ?)', classId, successor)
    // Her next class gets another one.
    await dataOf(teacher, 'POST /assignment/removeResource', { id: sheet!.id })

    const { resources } = (await open(amara, trackerId)).assignmentTracker
    expect(resources).toMatchObject([{ name: 'Weather diary' }])
    expect(await fileStatus(amara, resources[0]!.objectId)).toBe(200)
  })

  test('what is mended in a quiz reaches its homework until the first student begins', async () => {
    const { db, teacher, amara, ben, deliver, open, add } = await startWithAssignment()
    const [section] = (await makeAssessment(teacher, 'a')).assessmentSections
    const [question] = section!.activities
    // The quiz from above, which makeAssessment names so.
    await add('Quiz')
    const trackerId = await deliver()
    // Opening the work gives the token of the test as it stands now. Calling it again after a
    // change shows whether the student's link still holds.
    const tokenFor = async (student: Ask) =>
      (await open(student, trackerId)).assignmentTracker.assessmentTrackersInfo![0]!.assessmentTrackerId
    const token = await tokenFor(amara)
    const makeGame = () =>
      dataOf<{ id: string }>(teacher, 'POST /learningActivity', { name: 'Words', activityType: 'FLASH_CARD' })
    const games = [await makeGame(), await makeGame()].map(({ id }) => id)
    // Saves the same question again as a creative one, with a card on which a game lies. The id is
    // what makes it a change and not another question; the default is the second game.
    const mend = (instructions: string, learningActivityId = games[1]) => {
      const cardJson = JSON.stringify({ components: [{ type: 'learningActivity', blob: { learningActivityId } }] })
      const creative = { activityType: QUESTION_TYPES.CREATIVE_RESPONSE, activityOptions: [{ cardJson }] }
      return saveQuestion(teacher, section!.id, instructions, { id: question!.id, ...creative })
    }
    const asked = () => listQuestions(db, token).map(({ instructions }) => instructions)

    // The first game is on the card only until the next change. The student may open a game
    // because it is part of her test, so this one must be closed to her later.
    await mend('mended', games[0])
    await saveQuestion(teacher, section!.id, 'b')
    // Before anybody begins, the changes reach the questions under the same token, so a link that
    // a student already has stays good.
    expect(await tokenFor(amara)).toBe(token)
    expect(asked()).toEqual(['mended', 'b'])
    await mend('mended again')
    expect((await start(amara, token)).data).toMatchObject({ questionData: { instructions: 'mended again' } })
    const opened = games.map(async (id) => (await amara(`GET /learningActivity/${id}`)).status)
    // The test now holds the second game and no longer the first, hence 403 and 200.
    expect(await Promise.all(opened)).toEqual([403, 200])
    // Comes after the first start. The second student opens the work only now and still gets the
    // questions as they were when the first one began.
    await mend('too late')
    await tokenFor(ben)
    expect(asked()).toEqual(['mended again', 'b'])
  })
})

describe('responding', () => {
  test('an assessment that one student has opened is closed to whoever signs in at that device afterwards', async () => {
    const { db, amara, ben, deliver, open, add } = await startWithAssignment()
    await add('Nature and numbers')
    const trackerId = await deliver()
    await open(ben, trackerId)
    const [info] = (await open(amara, trackerId)).assignmentTracker.assessmentTrackersInfo!
    // What the page in the first student's browser knows: the token of the assessment and the
    // token of her own sitting. The second student sends exactly this, signed in as himself, and
    // must not get into her sitting.
    const page = {
      assessmentToken: info!.assessmentTrackerId,
      studentAssessmentToken: info!.studentAssessmentTrackerId,
    }
    const join = (student: Ask, headers?: Record<string, string>) =>
      student('POST /assessmentEngine/joinAssessment', page, headers)
    expect(await join(amara)).toMatchObject({ data: { lessonName: 'Nature and numbers' } })
    expect(await join(ben)).toMatchObject({ errorMsgKeys: [ENGINE_REFUSALS.notFound] })
    // The page that she has still open there asks for her sign-in, and keeps her work.
    const onHerPage = { [REQUEST_HEADERS.user]: idOf(db, 'student1') }
    expect(await join(ben, onHerPage)).toMatchObject({ status: 401, errorMsgKeys: [MESSAGE_KEYS.sessionInvalid] })
  })

  test('an assessment tells a student who has left the class so, and goes on once they are back', async () => {
    const { db, amara, deliver, open, add, wish } = await startWithAssignment()
    await add('Nature and numbers')
    const [info] = (await open(amara, await deliver())).assignmentTracker.assessmentTrackersInfo!
    const begun = await dataOf<StudentStart>(amara, 'POST /assessmentEngine/startStudentAssessment', {
      assessmentToken: info!.assessmentTrackerId,
    })
    // The same answer is sent before and after the return to the class. The refusal must not use
    // it up, or the student would have lost that question by leaving.
    const answer = { ...begun, activityId: begun.questionData.id, skipped: true }
    db.run('DELETE FROM class_student WHERE account_id = ?', idOf(db, 'student1'))
    expect(await amara('POST /assessmentEngine/submitAnswer', answer)).toMatchObject(refused('hasLeft'))
    addToClass(db, wish.sectionId, idOf(db, 'student1'))
    expect((await amara('POST /assessmentEngine/submitAnswer', answer)).status).toBe(200)
  })

  test('a start that is put off takes the work from nobody who has begun', async () => {
    const { db, teacher, amara, ben, deliver, open, findOwn, wish } = await startWithAssignment()
    const trackerId = await deliver()
    const { id } = await open(amara, trackerId)
    // Moves the start a minute ahead after the first student has opened her work and before the
    // second has.
    const dates = { startDate: NOW + 60_000, dueDate: NOW + 120_000 }
    await dataOf(teacher, 'POST /assignment/assignToClass', { ...wish, ...dates, id: trackerId })
    await dataOf(amara, 'POST /assignment/saveResponse', { id, response: '<p>Roots</p>' })
    await expect(findOwn(ben, trackerId)).rejects.toThrow(DENIED.errorMsgKeys[0])
    // Asks the class list directly for the moment NOW, when the new start lies ahead. The one who
    // has begun still finds the work there, and the other does not.
    const listed = (login: string) =>
      listOwnResponses({ db, now: NOW }, idOf(db, login), [wish.sectionId]).some((one) => one.title === 'Essay')
    expect([listed('student1'), listed('student2')]).toEqual([true, false])
  })

  test('what is turned in stays as it was', async () => {
    const { server, teacher, amara, deliver, add, open, findOwn } = await startWithAssignment()
    await add('Nature and numbers')
    const trackerId = await deliver()
    const id = await findOwn(amara, trackerId)
    // Only read, so the status is still CREATED. The assessment can't be started from there: the
    // work has to be opened first, and until then the answer is 409.
    const unopened = await read(amara, id)
    const token = unopened.assignmentTracker.assessmentTrackersInfo![0]!.assessmentTrackerId
    expect([unopened.status, (await start(amara, token)).status]).toEqual(['CREATED', 409])

    const folderId = folderOf(await open(amara, trackerId))
    const picture = await upload(amara)
    const copy = await dataOf<AssignmentResource>(amara, 'POST /assignment/addResponseResource', {
      id: picture.id,
      folderId,
    })
    const lesson = await dataOf<AssignmentResource>(amara, 'POST /assignment/addResponseLesson', {
      name: 'Mine',
      folderId,
    })
    // Puts the lesson before the picture, the reverse of the order in which they were added. The
    // teacher's view at the end expects this order.
    await amara('POST /assignment/orderResources', { idList: [lesson.id, copy.id] })
    await amara('POST /assignment/saveResponse', { id, response: '<p>Done<script>x()</script></p>' })
    const { data: sitting } = (await start(amara, token)) as {
      data: { studentAssessmentToken: string; questionData: { id: string } }
    }
    await dataOf(amara, 'POST /assignment/turnIn', { id })
    // Turning in the work ends the sitting that was still under way.
    expect((await read(amara, id)).assignmentTracker.assessmentTrackersInfo).toMatchObject([{ status: 'ENDED' }])
    // Goes past the minute in which something that was on its way may still come in, so that what
    // follows is refused for good.
    server.wait(60_001)

    const changes: [RoutePath, unknown][] = [
      ['POST /assignment/saveResponse', { id, response: 'Other' }],
      ['POST /assignment/addResponseResource', { id: picture.id, folderId }],
      ['POST /assignment/removeResource', { id: copy.id }],
      ['POST /assignment/turnIn', { id }],
      ['POST /drive/copy', { idList: [picture.id], categoryId: folderId }],
      ['POST /drive/updateItemDetail', { id: copy.id, name: 'Other' }],
      ['POST /drive/delete', [copy]],
      ['POST /lesson/saveLessonProperties', { id: lesson.objectId, name: 'Other' }],
      ['POST /assessmentEngine/submitAnswer', { ...sitting, activityId: sitting.questionData.id, skipped: true }],
    ]
    // Some refusals are about rights and others about the state of the work, so both codes will
    // do. The route is passed as the message, to tell which of the changes got through.
    for (const change of changes) expect([403, 409], change[0]).toContain((await amara(...change)).status)
    // Deletes the original in the student's own drive, where she may. The copy in the response is
    // a file of its own, and the teacher still gets it afterwards.
    await dataOf(amara, 'POST /drive/delete', [picture])
    expect(await dataOf(teacher, 'POST /assignment/getResponse', { id })).toMatchObject({
      status: 'COMPLETED',
      textResponse: '<p>Done</p>',
      resources: [lesson, copy],
    })
    expect(await fileStatus(teacher, copy.objectId)).toBe(200)
    expect(await teacher('POST /drive/updateItemDetail', { id: copy.id, name: 'Other' })).toMatchObject(DENIED)
  })

  test('the games on cards stay as they were turned in, and can be changed there once the work is given back', async () => {
    const { db, teacher, amara, deliver, open } = await startWithAssignment()
    const save = (sent: object) =>
      amara('POST /learningActivity', { activityType: 'MATCHING', activityItemDTOs: [], ...sent })
    // The game in the student's own drive. Two lessons are to use it: one made within the
    // response, and one copied into it.
    const { id: inDrive } = (await save({ name: 'Rivers' })).data as { id: string }
    const cardWithGame = (id: string) => {
      const components = [{ type: 'learningActivity', styles: {}, blob: { learningActivityId: inDrive } }]
      return { id, type: 'TEACHER', components }
    }
    await dataOf(amara, 'POST /lesson/saveLesson', { id: 'own', name: 'Geography', cards: [cardWithGame('first')] })
    const own = entryNamed(db, 'Geography').id

    const response = await open(amara, await deliver())
    const folderId = folderOf(response)
    const add = (route: RoutePath, wish: object) => dataOf<AssignmentResource>(amara, route, { ...wish, folderId })
    const made = await add('POST /assignment/addResponseLesson', { name: 'Mine' })
    await dataOf(amara, 'POST /card/saveOrUpdate', { lessonId: made.objectId, card: cardWithGame('second') })
    const copied = await add('POST /assignment/addResponseResource', { id: own })
    // A lesson can't be moved into the response, only copied. Otherwise it would leave the drive,
    // and turning in would lock the student's own original.
    expect((await amara('POST /drive/move', [{ id: own, categoryId: folderId }])).status).toBe(400)
    // Finds the game through the lesson as the teacher sees it. The card was saved with the id
    // from the drive, but the response is expected to have a game of its own that later changes to
    // the original don't reach.
    const gameOn = async ({ objectId }: AssignmentResource) =>
      findActivityIds(JSON.stringify(await loadLesson(teacher, objectId)))[0]!
    const nameOf = async (id: string) => ((await teacher(`GET /learningActivity/${id}`)).data as { name: string }).name
    const shown = [await gameOn(made), await gameOn(copied)]

    await dataOf(amara, 'POST /assignment/turnIn', response)
    // The original in the drive can still be changed after the turning in. Both games in the
    // response must go on being called by the old name.
    expect((await save({ id: inDrive, name: 'Lakes' })).status).toBe(200)
    for (const id of shown) {
      // As its builder asks when it may not save.
      expect(await dataOf(amara, 'POST /drive/restore', { id })).toMatchObject({ isRestored: false })
      expect(await save({ id, name: 'Lakes' })).toMatchObject(DENIED)
      expect(await nameOf(id)).toBe('Rivers')
    }

    await dataOf(teacher, 'POST /assignment/reDeliver', response)
    // The game on the lesson that was made within the response. After the work is given back, the
    // student may change this one directly.
    const [id = ''] = shown
    expect((await save({ id, name: 'Lakes' })).status).toBe(200)
    // Beside its lesson it looks like one too many.
    const { resources } = await read(amara, response.id)
    await dataOf(
      amara,
      'POST /assignment/removeResource',
      resources.find(({ objectId }) => objectId === id),
    )
    // The game was removed from the list of resources but is still on the card, so it has to open
    // there and keep the change.
    expect(await nameOf(id)).toBe('Lakes')
  })

  test('an answer that was on its way when the work was turned in arrives, and the rest can be gone on with', async () => {
    const { server, teacher, amara, ben, deliver, add, open } = await startWithAssignment()
    await add('Nature and numbers')
    const trackerId = await deliver()
    // Starts the assessment, keeps the answer back and turns in the work first. This is the state
    // in which an answer is still on its way when the work is already in.
    const begin = async (student: Ask) => {
      const { id, assignmentTracker } = await open(student, trackerId)
      const token = assignmentTracker.assessmentTrackersInfo![0]!.assessmentTrackerId
      const { data } = await start(student, token)
      await dataOf(student, 'POST /assignment/turnIn', { id })
      const { studentAssessmentToken, questionData } = data as StudentStart
      return { id, token, answer: { studentAssessmentToken, activityId: questionData.id, attemptId: 'sent' } }
    }
    const [hers, his] = [await begin(amara), await begin(ben)]
    const send = (student: Ask, { answer }: typeof hers) =>
      dataOf(student, 'POST /assessmentEngine/submitAnswer', answer)
    // No time has passed since the turning in, so the answer counts in full: the sitting is over,
    // and nothing says it was late.
    const onTime = await send(amara, hers)
    expect(onTime).toMatchObject({ isOver: true })
    expect(onTime).not.toHaveProperty('isLate')
    // A whole minute later the second student's answer is still taken, but marked as late.
    server.wait(60_000)
    expect(await send(ben, his)).toMatchObject({ isOver: true, isLate: true })

    await dataOf(amara, 'POST /assessmentEngine/finishAssessment', hers.answer)
    expect((await start(amara, hers.token)).status).toBe(409)
    // An empty list of tokens resets none of the assessments. The first student's sitting
    // therefore goes on where it was and doesn't begin anew, although she had finished it.
    await dataOf(teacher, 'POST /assignment/reDeliver', { id: hers.id, assessmentTokens: [] })
    expect((await start(amara, hers.token)).data).toMatchObject({ isOver: false, hasFinished: false })
  })

  test('a student copies files and lessons without hidden cards, polls, notes or questions, and no assessment or protected item', async () => {
    const { db, teacher, amara, deliver, add, open } = await startWithAssignment()
    // Added one after the other, because the statuses below are compared in this order: lesson,
    // file, assessment, protected item.
    for (const name of ['Fractions', 'Weather diary', 'Nature and numbers', 'Time is up']) await add(name)
    await teacher('POST /drive/protect', { idList: [entryNamed(db, 'Time is up').id], protectedState: true })
    const lessonId = entryNamed(db, 'Fractions').objectId
    await teacher('POST /drive/updateItemDetail', { id: lessonId, notes: 'secret' })
    // A button that leads to the hidden card 'way'. That makes the card part of what a student can
    // reach, unlike 'solution', to which nothing leads.
    const button = {
      type: 'shape',
      blob: { actions: { trigger: { type: 'CLICK', success: [opNavigate('CARD', 'card-way')] } } },
    }
    const more = [
      { id: 'way', visible: false },
      { id: 'solution', visible: false },
      { type: 'POLL' },
      { components: [button] },
    ]
    for (const card of more)
      await teacher('POST /card/saveOrUpdate', { lessonId, card: { type: 'TEACHER', name: 'More', ...card } })
    const { id, assignmentTracker } = await open(amara, await deliver())
    const statuses = []
    for (const resource of assignmentTracker.resources)
      statuses.push(
        (await amara('POST /assignment/student/resource/download', { ...resource, studentAssignmentTrackerId: id }))
          .status,
      )
    expect(statuses).toEqual([200, 200, 403, 403])

    const copy: NewLesson = await dataOf(amara, 'POST /lesson/findById', {
      id: (await read(amara, id)).resources[0]!.objectId,
    })
    const shown = await dataOf(amara, 'POST /assignment/viewTeacherLesson', { lessonId, studentAssignmentId: id })
    expect(copy).not.toHaveProperty('assessment')
    // Matches a note only if something is in it, so empty notes may be left in the lesson. Both
    // the copy and the view of the teacher's lesson are searched.
    expect(JSON.stringify([copy, shown])).not.toMatch(/"notes":"[^"]/)
    for (const { cards = [] } of [copy, (shown as { lesson: NewLesson }).lesson]) {
      const added = cards.filter(({ name }) => name === 'More')
      // Of the four added cards two remain: 'way', which has no components, and the card with the
      // button, which has one. The hidden solution and the poll are gone.
      expect(added.map(({ components }) => components!.length)).toEqual([0, 1])
    }
  })

  test("giving back resets the named assessments of that student alone; closing ends everybody's work", async () => {
    const { teacher, amara, ben, deliver, add, open, score } = await startWithAssignment()
    await add('Nature and numbers')
    await add('Fractions')
    const trackerId = await deliver()
    const [hers, his] = [await open(amara, trackerId), await open(ben, trackerId)]
    // In the order in which the assessments were added. The first is to be reset, and the second
    // is to go on as it is.
    const tokens = hers.assignmentTracker.assessmentTrackersInfo!.map((info) => info.assessmentTrackerId)
    // Both students start both assessments, so that a reset which reached too far would show in
    // the second student's states.
    for (const student of [amara, ben]) for (const token of tokens) await start(student, token)
    await amara('POST /assignment/saveResponse', { id: hers.id, response: '<p>Mine</p>' })
    await teacher('POST /assignment/turnIn', { id: hers.id })
    await score(hers.id, { notes: '<p>Again</p>', totalScore: 4 })
    await dataOf(teacher, 'POST /assignment/reDeliver', { id: hers.id, assessmentTokens: [tokens[0]] })

    const statesOf = async (ask: Ask, id: string) =>
      (await read(ask, id)).assignmentTracker.assessmentTrackersInfo!.map(({ status }) => status)
    // The first assessment is as if it had never been started. The second goes on, although the
    // turning in had ended it.
    expect(await statesOf(amara, hers.id)).toEqual(['CREATED', 'STARTED'])
    expect(await statesOf(ben, his.id)).toEqual(['STARTED', 'STARTED'])
    expect(await dataOf(teacher, 'POST /assignment/getAssessmentsForScoring', hers)).toMatchObject([
      { assessmentToken: tokens[1] },
    ])
    // The student's text and the teacher's notes survive the giving back, but the score of 4 no
    // longer counts.
    expect(await dataOf(teacher, 'POST /assignment/getResponse', hers)).toMatchObject({
      status: 'OPENED',
      textResponse: '<p>Mine</p>',
      notes: '<p>Again</p>',
      totalScore: null,
    })

    // The second student has a question open when the work is closed, and its answer is sent only
    // afterwards.
    const { data: begun } = (await start(ben, tokens[0]!)) as { data: { questionData: { id: string } } }
    await teacher('POST /assignment/tracker/close', { id: trackerId })
    expect(await amara('POST /assignment/turnIn', hers)).toMatchObject(refused('closed'))
    expect((await start(amara, tokens[0]!)).status).toBe(409)
    // An answer that was on its way still arrives.
    const answer = { ...begun, activityId: begun.questionData.id, attemptId: 'sent' }
    expect(await dataOf(ben, 'POST /assessmentEngine/submitAnswer', answer)).toMatchObject({ isOver: true })
  })

  test.each([
    ['on which it was written, whoever changes the question or delivers it', { 'Accept-Language': 'de' }, 'en'],
    ['of the teacher who delivers it, if its author’s isn’t known', {}, 'de'],
  ])("a key's comma is read as on the page %s", async (_, author, deliverer) => {
    const { db, teacher, amara, wish, add, open } = await startWithAssignment()
    const quiz = await makeAssessment(teacher, 'A')
    // The key is 3.125 written with a decimal comma. Read the English way it would be three
    // thousand one hundred and twenty-five, and the answer below would be wrong.
    const activityOptions = [{ optionText: '3,125', correct: true }]
    const { id } = questionsOf(quiz)[0]!
    const formula = { id, activityType: QUESTION_TYPES.MATH_FORMULA, activityOptions, instructions: 'Half of 6,25?' }
    const { data } = await teacher('POST /activity/save', formula, author)
    // Changes only the wording, from an English page. The comma in the key must keep the meaning
    // it had when it was typed, so this save may not set the language anew.
    await teacher('POST /activity/save', { ...(data as object), instructions: '6.25 / 2' }, { 'Accept-Language': 'en' })
    await add('Quiz')
    const delivery = await teacher('POST /assignment/assignToClass', wish, { 'Accept-Language': deliverer })
    const { assignmentTrackerId } = delivery.data as { assignmentTrackerId: string }
    const { assignmentTracker } = await open(amara, assignmentTrackerId)
    const begun = await start(amara, assignmentTracker.assessmentTrackersInfo![0]!.assessmentTrackerId)
    const { studentAssessmentToken, questionData } = begun.data as StudentStart
    // Typed with a point and a further zero on an English page. It equals half of 6.25 and is
    // therefore correct, as long as the key was read with its comma as a decimal sign.
    const answer = { studentAssessmentToken, activityId: questionData.id, attemptId: 'sent', answer: '3.1250' }
    await amara('POST /assessmentEngine/submitAnswer', answer, { 'Accept-Language': 'en' })
    const judged = db.one<{ grade: string }>("SELECT grade FROM attempt WHERE id = 'sent'")!
    expect(JSON.parse(judged.grade)).toMatchObject({ status: 'CORRECT' })
  })

  test('each member of a group finishes their own assessment, whoever has turned in its response', async () => {
    const { server, teacher, amara, chloe, deliver, add, open, tables } = await startWithAssignment()
    await add('Nature and numbers')
    const trackerId = await deliver({ groupAssignment: true, studentGroups: tables })
    const [hers, other] = [await open(amara, trackerId), await open(chloe, trackerId)]
    const token = hers.assignmentTracker.assessmentTrackersInfo![0]!.assessmentTrackerId
    const { data } = await start(amara, token)
    // Another member turns in for the group while the first student has a question open.
    await dataOf(chloe, 'POST /assignment/turnIn', other)
    server.wait(60_000)
    const { studentAssessmentToken, questionData } = data as StudentStart
    const skip = { studentAssessmentToken, activityId: questionData.id, skipped: true }
    // Even a minute later the first student's own sitting is still open: the group's turning in
    // ends the shared work, and not the assessments that members take by themselves.
    expect(await dataOf(amara, 'POST /assessmentEngine/submitAnswer', skip)).toMatchObject({ isOver: false })
    expect((await start(chloe, token)).data).toMatchObject({ isOver: false })
    expect((await read(amara, hers.id)).assignmentTracker.assessmentTrackersInfo).toMatchObject([{ status: 'STARTED' }])
    const listed = () => dataOf(teacher, 'POST /assignment/getAssessmentsForScoring', { id: hers.id })
    // The teacher sees that somebody is still at it. Closing the tracker, unlike turning in, ends
    // that for the whole group.
    expect(await listed()).toMatchObject([{ isUnderWay: true }])
    await teacher('POST /assignment/tracker/close', { id: trackerId })
    expect((await start(chloe, token)).status).toBe(409)
    expect(await listed()).toMatchObject([{ isUnderWay: false }])
  })

  test('what a member is just writing still comes in when another turns in the group’s work, and both learn who', async () => {
    const { server, db, amara, chloe, deliver, open, tables } = await startWithAssignment()
    const trackerId = await deliver({ groupAssignment: true, studentGroups: tables })
    const [hers, other] = [await open(amara, trackerId), await open(chloe, trackerId)]
    const { id, cards } = await loadLesson(amara, hers.groupAssignmentDTO!.lesson!.id)
    // Opens the group's lesson in an editor before the other member turns in, as changes sent from
    // there don't pass through the routes of the response.
    const page = await openEditor(server, amara, id)
    const write = () => page.send('cardNoteUpdate', { id: cards[0]!.id, notes: 'Pears' })
    // From here on two accounts bear the full name that submittedBy is to give.
    db.run("UPDATE account SET first_name = 'Chloe', last_name = 'Tanaka' WHERE login = 'student2'")
    await dataOf(chloe, 'POST /assignment/turnIn', other)
    // Right after the turning in the change still gets through. The same one is refused 61 seconds
    // later.
    expect(await write()).not.toHaveProperty('isError')
    expect(await dataOf(amara, 'POST /assignment/student/findWorkOfLesson', { id })).toEqual({
      ...{ id: hers.id, status: 'COMPLETED', submittedBy: 'Chloe Tanaka', isOpen: false },
    })
    server.wait(61_000)
    expect(await write()).toMatchObject({ isError: true })
    db.run('DELETE FROM class_student WHERE account_id = ?', idOf(db, 'student1'))
    expect(await amara('POST /assignment/student/findWorkOfLesson', { id })).toMatchObject(refused('hasLeft'))
  })

  test('a group shares its lesson and its score, but for an override', async () => {
    const { server, teacher, amara, ben, chloe, deliver, details, open, score, tables } = await startWithAssignment()
    const trackerId = await deliver({ groupAssignment: true, studentGroups: tables })
    const [first, second] = [await open(amara, trackerId), await open(chloe, trackerId)]
    const { id: groupId, lesson } = first.groupAssignmentDTO!
    await open(ben, trackerId)
    // Each call tries to save the group's lesson under a new name, which shows who may write to
    // it: the two members may, while a student of another table and the teacher may not.
    const rename = async (ask: Ask) =>
      (await ask('POST /lesson/saveLessonProperties', { ...lesson, name: 'Ours' })).status
    expect([await rename(amara), await rename(chloe), await rename(ben), await rename(teacher)]).toEqual([
      200, 200, 403, 403,
    ])
    expect((await ben('POST /lesson/findById', lesson)).status).toBe(403)
    // The shared lesson belongs to the group's work and can't be cleared away by a member like a
    // resource of her own.
    expect(await amara('POST /assignment/removeResource', lesson)).toMatchObject(DENIED)

    await dataOf(chloe, 'POST /assignment/turnIn', second)
    server.wait(60_000)
    expect(await rename(amara)).toBe(403)
    await teacher('POST /assignment/updateScoreAndNotes', {
      groupAssignmentId: groupId,
      totalScore: 12,
      notes: '<p>=Fine</p>',
    })
    // The first student gets 14 of her own as an override. The other gets the 12 that the group
    // has, without an override.
    await score(first.id, { totalScore: 14, scoreOverride: true })
    await score(second.id, { totalScore: 12 })
    const [blue] = (await details(trackerId)).responses
    // The group's row comes first and its members after it: the group has 12, the first student
    // 14, and the two others take the group's score.
    expect([blue, ...blue!.members!].map((row) => row?.totalScore)).toEqual([12, 14, 12, 12])
    const query = `assignmentTrackerId=${trackerId}&timeZone=Europe/Berlin`
    const file = await teacher.download(`/assignment/tracker/result/export?${query}`)
    expect(decodeURIComponent(file.headers.get('content-disposition')!)).toMatch(/ - Maths.*\.csv$/)
    const time = '2026-09-01 10:00'
    // Leaves out the heading and takes the four lines after it. Feedback that begins with an
    // equals sign gets an apostrophe in front, so that a spreadsheet shows it as text and doesn't
    // calculate it.
    expect((await file.text()).split('\r\n').slice(1, 5)).toEqual([
      `Amara Novak,Blue table,Turned in,${time},No,14,15,'=Fine`,
      `Elias Sorensen,Blue table,Turned in,${time},No,12,15,'=Fine`,
      `Chloe Tanaka,Blue table,Turned in,${time},No,12,15,'=Fine`,
      'Ben Castillo,Green table,In progress,,No,,15,',
    ])
  })
})

describe('scoring', () => {
  test('the school adds the ratings up, and tells the student nothing until scores are shown', async () => {
    const { server, teacher, amara, deliver, turnIn, attachRubric, score } = await startWithAssignment()
    const rubric = await attachRubric()
    // Due at NOW and turned in exactly a minute later, which is the first moment that counts as
    // late.
    const trackerId = await deliver({ dueDate: NOW })
    server.wait(60_000)
    const id = await turnIn(amara, trackerId)
    // The sent total of 1 doesn't agree with the ratings. The server adds them up to 10 and lets
    // that count, since no override is asked for.
    const update = { totalScore: 1, notes: '<p>Praise</p>', rubricGradeDTO: gradingOf(rubric, [0, 1, 2]) }
    expect((await score(id, update)).data).toMatchObject({
      totalScore: 10,
      rubricScore: 10,
      status: 'COMPLETED',
      late: true,
    })
    // Searches the whole answer as text, so that a score, the feedback or the grading would be
    // found at any depth.
    expect(JSON.stringify(await read(amara, id))).not.toMatch(/totalScore|rubricScore|Praise|criteriaGrade|secret/)

    await teacher('POST /assignment/tracker/scores/show', { id: trackerId })
    // Now the typed 11.5 takes the place of the 10, because it comes as an override. Its reason is
    // for teachers and must not appear in what the student reads.
    await score(id, { ...update, totalScore: 11.5, scoreOverride: true, overrideReason: 'secret' })
    const shown = await read(amara, id)
    expect(shown).toMatchObject({
      totalScore: 11.5,
      notes: '<p>Praise</p>',
      rubricTracker: { criteriaGradeDTOs: { length: 3 } },
    })
    expect(shown.rubric?.criteriaList?.[1]).toMatchObject({ studentText: 'Row 0' })
    expect(JSON.stringify(shown)).not.toContain('secret')

    const other = await attachRubric()
    // The ratings belong to the rubric from before and are refused. The typed score stays, whereas
    // the score from the old rubric is gone.
    expect(await score(id, update)).toMatchObject(refused('rubricChanged'))
    expect(await read(amara, id)).toMatchObject({ totalScore: 11.5, rubricScore: null, rubric: { id: other.id } })
  })

  test('work that is turned in again waits for a score, and only the teacher reads the old one', async () => {
    const { teacher, amara, deliver, details, turnIn, score } = await startWithAssignment()
    const trackerId = await deliver()
    await teacher('POST /assignment/tracker/scores/show', { id: trackerId })
    const id = await turnIn(amara, trackerId)
    await score(id, { totalScore: 11.5 })
    await dataOf(teacher, 'POST /assignment/reDeliver', { id })
    // Turned in a second time. The 11.5 was for the earlier text, so the work counts as unscored
    // until the teacher decides again.
    await dataOf(amara, 'POST /assignment/turnIn', { id })
    const forTeacher = () => dataOf<StudentAssignment>(teacher, 'POST /assignment/getResponse', { id })
    expect((await details(trackerId)).responses).toContainEqual(
      expect.objectContaining({ id, totalScore: null, isToScore: true }),
    )
    expect(await forTeacher()).toMatchObject({ totalScore: null, earlierScore: 11.5, isToScore: true })
    expect(JSON.stringify(await read(amara, id))).not.toContain('11.5')
    // Feedback alone is no new score, so the earlier one is still offered to the teacher. Only the
    // 13 below takes its place.
    await score(id, { notes: '<p>I will read it tomorrow.</p>' })
    expect(await forTeacher()).toMatchObject({ totalScore: null, earlierScore: 11.5 })
    await score(id, { totalScore: 13 })
    expect(await forTeacher()).toMatchObject({ isToScore: false })
    expect(await forTeacher()).not.toHaveProperty('earlierScore')
    expect(await read(amara, id)).toMatchObject({ totalScore: 13 })
  })

  test('a score from before the work was given back stays until another is typed where the rubric’s can’t stand for it', async () => {
    const { teacher, amara, deliver, turnIn, attachRubric, score } = await startWithAssignment()
    const rubric = await attachRubric()
    // The maximum is 12 while the rubric goes up to 15, so the sum of the ratings can't stand for
    // a score here.
    const id = await turnIn(amara, await deliver({ score: 12 }))
    await score(id, { totalScore: 5, scoreOverride: true })
    await dataOf(teacher, 'POST /assignment/reDeliver', { id })
    await dataOf(amara, 'POST /assignment/turnIn', { id })
    // The best ratings give 15, and the field for the score is empty. The total stays null, and
    // the 5 from before is still shown as the earlier score.
    const rated = { rubricGradeDTO: gradingOf(rubric, [0, 0, 0]), totalScore: '', scoreOverride: true }
    expect((await score(id, rated)).data).toMatchObject({ totalScore: null, earlierScore: 5, rubricScore: 15 })
    // A score typed for the new work settles it, and the earlier one is no longer sent along.
    const { data } = await score(id, { totalScore: 12, scoreOverride: true })
    expect(data).toMatchObject({ totalScore: 12 })
    expect(data).not.toHaveProperty('earlierScore')
  })

  test('closing turns in what was begun, so that it can be scored; a score from before it was given back waits until it is kept', async () => {
    const { db, teacher, amara, ben, chloe, add, deliver, details, open, turnIn, score } = await startWithAssignment()
    await add('Nature and numbers')
    const trackerId = await deliver()
    // The three students stand for three states: this one has a score and gets the work back, the
    // second has only written something, and the third has only an assessment under way.
    const returned = await turnIn(amara, trackerId)
    await teacher('POST /assignment/tracker/scores/show', { id: trackerId })
    await score(returned, { totalScore: 11 })
    await dataOf(teacher, 'POST /assignment/reDeliver', { id: returned })
    const { id: written } = await open(ben, trackerId)
    await dataOf(ben, 'POST /assignment/saveResponse', { id: written, response: '<p>Mine</p>' })
    const { assignmentTracker } = await open(chloe, trackerId)
    const token = assignmentTracker.assessmentTrackersInfo![0]!.assessmentTrackerId
    await start(chloe, token)
    // The returned work and the written text count as begun. The assessment that was merely
    // started doesn't, until its first question is answered.
    expect(await details(trackerId)).toMatchObject({ begunCount: 2 })
    await answerFirst(db, chloe, token)
    expect(await details(trackerId)).toMatchObject({ begunCount: 3 })

    await dataOf(teacher, 'POST /assignment/tracker/close', { id: trackerId })
    // The second student never turned in. Closing did that, or this score would be refused.
    expect((await score(written, { totalScore: 9 })).data).toMatchObject({ totalScore: 9 })
    const { responses } = await details(trackerId)
    expect(Object.fromEntries(responses.map((row) => [row.name, [row.status, row.totalScore]]))).toMatchObject({
      'Amara Novak': ['COMPLETED', null],
      'Ben Castillo': ['COMPLETED', 9],
      'Chloe Tanaka': ['COMPLETED', null],
    })
    expect(await read(amara, returned)).toMatchObject({ totalScore: null })
    // The 11 from before the giving back counted for nothing until here. keepsScore confirms it
    // for the work as it now stands.
    await score(returned, { totalScore: 11, keepsScore: true })
    expect(await read(amara, returned)).toMatchObject({ totalScore: 11 })
  })

  test('once it is closed, work on paper gets its score, and stays as little begun as it was', async () => {
    const { db, teacher, amara, ben, wish, tables, deliver, details, findOwn, open, score } =
      await startWithAssignment()
    const { sectionId } = wish
    const trackerId = await deliver({ groupAssignment: true, studentGroups: tables })
    await teacher('POST /assignment/tracker/scores/show', { id: trackerId })
    const { groupAssignmentDTO } = await open(amara, trackerId)
    const groupId = groupAssignmentDTO!.id
    // Looks up the second student's response without opening it, so that his work stays CREATED up
    // to the end.
    const bensId = await findOwn(ben, trackerId)
    await dataOf(teacher, 'POST /assignment/tracker/close', { id: trackerId })
    const readReport = async () => {
      const path = `GET /report/performance/class/${sectionId}?${SEPTEMBER}` as const
      const { students } = await dataOf<ClassPerformance>(teacher, path)
      // The report gives percentages of the maximum of 15: 3 becomes 20, and 12 becomes 80.
      const marksOf = ({ firstName, graded }: StudentReport) => graded.map(({ score }) => `${firstName} ${score}`)
      return students.flatMap(marksOf)
    }
    // Gathers the marks from four places: the teacher's table, the student's list, his page and
    // the class report. A score that reached only some of them would show at once.
    const readMarks = async () => {
      const rows = (await details(trackerId)).responses.flatMap(({ members = [] }) => members)
      const listed = await dataOf<OwnAssignment[]>(ben, 'POST /assignment/student/section/find', { sectionId })
      return {
        forTeacher: rows.map((row) => [row.name, row.status, row.totalScore]),
        inHisList: listed.find(({ id }) => id === bensId)?.score?.given,
        onHisPage: (await read(ben, bensId)).totalScore,
        inReport: await readReport(),
      }
    }
    const before = await readMarks()
    await score(groupId, { totalScore: 12 })
    await score(bensId, { totalScore: 3, scoreOverride: true })
    // The statuses are as little advanced as before the scoring. One table was opened by a member
    // and the other never was, and neither turns to COMPLETED because a score was given.
    const scored = {
      forTeacher: [
        ['Amara Novak', 'OPENED', 12],
        ['Elias Sorensen', 'OPENED', 12],
        ['Chloe Tanaka', 'OPENED', 12],
        ['Ben Castillo', 'CREATED', 3],
        ['Dana Haddad', 'CREATED', null],
      ],
      ...{ inHisList: 3, onHisPage: 3, inReport: ['Ben 20', 'Amara 80', 'Elias 80', 'Chloe 80'] },
    }
    expect(await readMarks()).toEqual(scored)
    // An empty score takes the mark back. All four places must then be exactly as they were
    // before, with no zero left behind.
    await score(groupId, { totalScore: '' })
    await score(bensId, { totalScore: '' })
    expect(await readMarks()).toEqual(before)

    await score(bensId, { totalScore: 3, scoreOverride: true })
    db.run('DELETE FROM class_student WHERE account_id = ?', idOf(db, 'student2'))
    // Only the second student was given a score again, and he has left the class since. His mark
    // remains in the report.
    expect(await readReport()).toEqual(['Ben 20'])
  })

  test('a group has begun once it has changed its lesson or a member has answered, and not by opening its work', async () => {
    const { server, db, amara, ben, add, tables, deliver, details, open } = await startWithAssignment()
    await add('Nature and numbers')
    const trackerId = await deliver({ groupAssignment: true, studentGroups: tables })
    const { groupAssignmentDTO } = await open(amara, trackerId)
    const { assignmentTracker } = await open(ben, trackerId)
    const { id, cards } = await loadLesson(amara, groupAssignmentDTO!.lesson!.id)
    // Two tables have opened their work, and neither counts as begun.
    expect(await details(trackerId)).toMatchObject({ begunCount: 0 })
    // A note on a card of the shared lesson is enough for the first table. For the second it is an
    // answer in one member's own assessment, although that table's lesson is untouched.
    await (await openEditor(server, amara, id)).send('cardNoteUpdate', { id: cards[0]!.id, notes: 'Pears' })
    expect(await details(trackerId)).toMatchObject({ begunCount: 1 })
    await answerFirst(db, ben, assignmentTracker.assessmentTrackersInfo![0]!.assessmentTrackerId)
    expect(await details(trackerId)).toMatchObject({ begunCount: 2 })
  })

  test('a group’s score that is kept keeps those of its members, and a new one takes their place', async () => {
    const { teacher, amara, tables, deliver, details, turnIn, score } = await startWithAssignment()
    const trackerId = await deliver({ groupAssignment: true, studentGroups: tables })
    const own = await turnIn(amara, trackerId)
    // The other table is still CREATED, so the group looked for is the one with a different
    // status.
    const readGroup = async () => (await details(trackerId)).responses.find(({ status }) => status !== 'CREATED')!
    const { id } = await readGroup()
    // Gives the work back to the whole group and lets the same member turn it in again. After each
    // round the scores from before wait to be kept or replaced.
    const improve = async () => {
      await dataOf(teacher, 'POST /assignment/reDeliver', { id })
      await dataOf(amara, 'POST /assignment/turnIn', { id: own })
    }
    const scoreGroup = async (update: object) => {
      await score(id, update)
      return (await readGroup()).members!.map(({ totalScore }) => totalScore)
    }
    await score(own, { totalScore: 11, scoreOverride: true })
    // The first member has 11 of her own, and the others follow the group's 8. Keeping the score
    // after the next round keeps this difference too.
    expect(await scoreGroup({ totalScore: 8 })).toEqual([11, 8, 8])
    await improve()
    expect(await scoreGroup({ totalScore: 8, keepsScore: true })).toEqual([11, 8, 8])
    await improve()
    // A new score for the group replaces her 11 as well. Keeping that one in the last round must
    // not bring the 11 back.
    expect(await scoreGroup({ totalScore: 14 })).toEqual([14, 14, 14])
    await improve()
    expect(await scoreGroup({ totalScore: 14, keepsScore: true })).toEqual([14, 14, 14])
  })

  test('work that an earlier version left behind at the closing can be scored, and has its score again', async () => {
    const { db, teacher, amara, ben, chloe, deliver, details, open, turnIn, score } = await startWithAssignment()
    const trackerId = await deliver()
    const returned = await turnIn(amara, trackerId)
    await score(returned, { totalScore: 11 })
    await dataOf(teacher, 'POST /assignment/reDeliver', { id: returned })
    const { id: written } = await open(ben, trackerId)
    await dataOf(ben, 'POST /assignment/saveResponse', { id: written, response: '<p>Mine</p>' })
    await open(chloe, trackerId)
    // Sets the closing time in the table without the route, so that none of the work is turned in
    // by it. The SQL script then has to do that for work that was begun.
    db.run('UPDATE assignment_tracker SET closed_at = ? WHERE id = ?', NOW, trackerId)
    db.run(CLOSED_WORK)
    const { responses } = await details(trackerId)
    // The returned work has its 11 again, and the written text counts as turned in. The third
    // student had only opened hers, so it stays OPENED.
    expect(Object.fromEntries(responses.map((row) => [row.name, [row.status, row.totalScore]]))).toEqual({
      'Amara Novak': ['COMPLETED', 11],
      'Ben Castillo': ['COMPLETED', null],
      'Chloe Tanaka': ['OPENED', null],
    })
  })

  test('a member’s score from before the work was given back makes no mark of an unlocked rubric’s zero', async () => {
    const { teacher, amara, tables, deliver, details, turnIn, attachRubric, score } = await startWithAssignment()
    const rubric = await attachRubric()
    const trackerId = await deliver({ groupAssignment: true, studentGroups: tables })
    await teacher('POST /assignment/tracker/scores/show', { id: trackerId })
    const id = await turnIn(amara, trackerId)
    // A score of the member's own from the first round. It has to lose its hold when the group's
    // work is given back and rated anew.
    await score(id, { totalScore: 14, scoreOverride: true })
    const group = (await details(trackerId)).responses.find(({ status }) => status === 'COMPLETED')!
    await dataOf(teacher, 'POST /assignment/reDeliver', { id: group.id })
    await dataOf(amara, 'POST /assignment/turnIn', { id })
    await score(group.id, { rubricGradeDTO: gradingOf(rubric, [0, 1, 2]) })
    // The ratings of the group add up to 10, and that is what she has now, no longer the 14.
    expect(await read(amara, id)).toMatchObject({ totalScore: 10 })
    // Saves the rubric with other points and lets its gradings be deleted. Her score then has to
    // be null: neither the old 14 nor a 0 may appear in its place.
    await dataOf(teacher, 'POST /rubric/save', { ...rubric, ...rubricOf(3, [5, 4, 2]), deleteGradedRubrics: true })
    expect(await read(amara, id)).toMatchObject({ totalScore: null, rubricScore: null })
  })

  test('feedback has room for a long text with corrections in it', async () => {
    const { teacher, amara, deliver, open, score } = await startWithAssignment()
    const { id } = await open(amara, await deliver())
    // The sentence has 56 characters with its tags, so this makes 56,000. The notes must come back
    // complete and unchanged. They can be saved for work that is merely opened, as no score goes
    // with them.
    const notes = '<p>The heron waits among the <strong>reeds</strong>.</p>'.repeat(1000)
    await score(id, { notes })
    expect(await dataOf(teacher, 'POST /assignment/getResponse', { id })).toMatchObject({ notes })
  })

  test('work that is given back comes with its feedback, whether scores are shown or not', async () => {
    const { teacher, amara, deliver, turnIn, score } = await startWithAssignment()
    const id = await turnIn(amara, await deliver())
    await score(id, { totalScore: 11.5, notes: '<p>Say why.</p>' })
    // Scores aren't shown for this delivery, so finished work keeps the feedback from the student.
    expect(await read(amara, id)).not.toHaveProperty('notes')
    await dataOf(teacher, 'POST /assignment/reDeliver', { id })
    const again = await read(amara, id)
    // Given back, the work brings the feedback along, since it says what to improve, but not the
    // score of 11.5. Once it is turned in again, the feedback is hidden as before.
    expect(again).toMatchObject({ notes: '<p>Say why.</p>', isGivenBack: true })
    expect(JSON.stringify(again)).not.toContain('11.5')
    await dataOf(amara, 'POST /assignment/turnIn', { id })
    expect(await read(amara, id)).not.toHaveProperty('notes')
  })

  test('work that came in the minute in which it was due is in time, and stays so however often it is given back', async () => {
    const { server, teacher, amara, ben, deliver, details, turnIn } = await startWithAssignment()
    const trackerId = await deliver({ dueDate: NOW })
    // The last millisecond of the minute in which the work is due, so it is just in time.
    server.wait(59_999)
    const id = await turnIn(amara, trackerId)
    // Each round turns the work in a minute later than the one before, well after the due time. It
    // still counts as on time, because it was so at first; the second student's first turning in
    // at this hour is late.
    for (const _ of ['once', 'twice']) {
      server.wait(60_000)
      await dataOf(teacher, 'POST /assignment/reDeliver', { id })
      await dataOf(amara, 'POST /assignment/turnIn', { id })
    }
    await turnIn(ben, trackerId)
    const { responses } = await details(trackerId)
    expect(responses.flatMap(({ name, late }) => (late ? name : []))).toEqual(['Ben Castillo'])
  })

  test('work isn’t late that was turned in on time while the network or the school was away', async () => {
    const { server, amara, ben, deliver, details, open } = await startWithAssignment()
    const trackerId = await deliver({ dueDate: NOW })
    const [hers, his] = [await open(amara, trackerId), await open(ben, trackerId)]
    server.wait(90_000)
    // The header tells how many milliseconds ago the work was turned in on the device. At 90
    // seconds after the due time, 45 seconds back falls within the due minute, but 15 seconds back
    // leaves 75 and is late.
    await dataOf(amara, 'POST /assignment/turnIn', { id: hers.id }, { [REQUEST_HEADERS.age]: '45000' })
    await dataOf(ben, 'POST /assignment/turnIn', { id: his.id }, { [REQUEST_HEADERS.age]: '15000' })
    const { responses } = await details(trackerId)
    expect(responses.flatMap(({ name, late }) => (late ? name : []))).toEqual(['Ben Castillo'])
  })

  test('whoever still reads the work from before it was given back is asked before scoring the new one', async () => {
    const { teacher, amara, deliver, turnIn, score } = await startWithAssignment()
    const id = await turnIn(amara, await deliver())
    // The state that a teacher's page has in hand before the work is given back and comes in
    // again.
    const { lastUpdatedOn } = await dataOf<StudentAssignment>(teacher, 'POST /assignment/getResponse', { id })
    await dataOf(teacher, 'POST /assignment/reDeliver', { id })
    await dataOf(amara, 'POST /assignment/turnIn', { id })
    // With the old state the score is refused, as it would be for a text the teacher hasn't seen.
    // Without one there is nothing to compare, and the score is taken.
    expect(await score(id, { totalScore: 8, lastUpdatedOn })).toMatchObject({ status: 409 })
    expect((await score(id, { totalScore: 8 })).data).toMatchObject({ totalScore: 8 })
  })

  test("a new maximum keeps what the rubric gave, and the rubric's own maximum brings its scores back", async () => {
    const { amara, deliver, details, turnIn, attachRubric, score } = await startWithAssignment()
    const rubric = await attachRubric()
    const id = await deliver()
    const responseId = await turnIn(amara, id)
    await score(responseId, { rubricGradeDTO: gradingOf(rubric, [0, 1, 2]) })
    const scoreNow = async () => (await details(id)).responses.find((row) => row.id === responseId)!.totalScore
    // At 20 the rubric's points no longer stand for the score by themselves, so the 10 is kept as
    // a typed one.
    await deliver({ id, score: 20 })
    expect(await scoreNow()).toBe(10)
    // Back at 15 the 10 must count as the rubric's again. If it stayed typed, it would hide the 15
    // that the new ratings give.
    await deliver({ id, score: 15 })
    await score(responseId, { rubricGradeDTO: gradingOf(rubric, [0, 0, 0]) })
    expect(await scoreNow()).toBe(15)
  })

  test('a typed score lies within the maximum, and is only for work that is turned in', async () => {
    const { amara, ben, deliver, turnIn, open, score } = await startWithAssignment()
    const trackerId = await deliver({ score: 20 })
    const id = await turnIn(amara, trackerId)
    expect((await score(id, { totalScore: 17.5 })).data).toMatchObject({ totalScore: 17.5 })
    // Above the maximum of 20, below zero, and with more decimals than a score may have. The 17.5
    // before shows that one decimal is fine.
    for (const totalScore of [21, -1, 1.234]) expect(await score(id, { totalScore })).toMatchObject(refused('score'))
    expect((await score(id, { totalScore: '' })).data).toMatchObject({ totalScore: null })
    // The second student has opened his work but not turned it in, and the tracker isn't closed,
    // so there is nothing to score yet.
    expect(await score((await open(ben, trackerId)).id, { totalScore: 3 })).toMatchObject(refused('notTurnedIn'))
  })
})

test('the work of a deleted student goes with the account', async () => {
  const { server, db, amara, deliver, open } = await startWithAssignment()
  const folderId = folderOf(await open(amara, await deliver()))
  await dataOf(amara, 'POST /assignment/addResponseLesson', { name: 'Mine', folderId })
  // Looks for everything under the response's folder that isn't deleted, so that the lesson and
  // whatever else is there must go with the account.
  const held = () => db.all('SELECT name FROM drive_entry WHERE root_id = ? AND NOT deleted', folderId)
  expect(held()).toHaveLength(2)
  await dataOf(await server.signIn('admin'), 'POST /student/delete', { id: idOf(db, 'student1') })
  expect(held()).toEqual([])
})

test('every route refuses a classmate, a foreign teacher and a guest', async () => {
  const { server, db, teacher, amara, ben, assignment, wish, students, deliver, add, open, attachRubric } =
    await startWithAssignment()
  const rubric = await attachRubric()
  const { id: lessonId } = await dataOf<{ id: string }>(teacher, 'POST /lesson/saveLesson', { name: 'Reading' })
  const link = await add('Reading')
  // Only the first student gets the work. The second is then a classmate without a response of his
  // own to it.
  const tracker = { id: await deliver({ studentList: students(1) }) }
  const opened = await open(amara, tracker.id)
  const [response, folderId] = [{ id: opened.id }, folderOf(opened)]
  const own = await dataOf<AssignmentResource>(amara, 'POST /assignment/addResponseLesson', { name: 'Mine', folderId })
  const inHerDrive = { name: 'Mine', parentId: entryNamed(db, 'Homework').id }
  // Bodies for the routes that need more than an id. They have to be well formed, since a 400 for
  // a bad body would fail the test without saying anything about rights. Keys without a path
  // belong under /assignment/.
  const bodies: Record<string, object> = {
    create: inHerDrive,
    fullyLoaded: assignment,
    findFollowingClasses: { idList: [assignment.id] },
    saveInstructions: { id: assignment.id, instructions: '' },
    saveRubric: assignment,
    addResource: { id: lessonId, assignmentId: assignment.id },
    removeResource: own,
    orderResources: { idList: [link.id] },
    assignToClass: { ...wish, ...tracker },
    'tracker/inprogress/find': assignment,
    'student/findStudentAssignmentIdByAssignmentTrackerId': tracker,
    'student/fullyLoaded': { studentAssignmentId: response.id },
    'student/resource/download': { id: lessonId, studentAssignmentTrackerId: response.id },
    updateScoreAndNotes: { studentAssignmentId: response.id },
    saveResponse: { ...response, response: '' },
    addResponseResource: { id: (await upload(ben)).id, folderId },
    addResponseLesson: { name: 'Mine', folderId },
    viewTeacherLesson: { lessonId, studentAssignmentId: response.id },
    'POST /rubric/find': rubric,
    'POST /rubric/save': { ...rubricOf(1), id: rubric.id },
    'POST /drive/item/details': own,
    'POST /drive/list': { categoryObjectId: folderId },
    'POST /lesson/findById': { id: lessonId },
  }
  // Takes the routes from the tables themselves, so that one added there is tried without a change
  // here. The last three bodies belong to routes outside these tables and are picked by their
  // place, so they have to stay at the end.
  const routes = [
    ...Object.keys({ ...assignments, ...assignmentTrackers, ...assignmentResponses, ...rubrics }),
    ...Object.keys(bodies).slice(-3),
  ]
  for (const stranger of [ben, await server.signIn('teacher2'), server.visitor()]) {
    for (const route of routes as RoutePath[]) {
      // A route without a body of its own gets the tracker if its path speaks of one, and
      // otherwise the response. Add a body above when a new route needs more.
      const body = bodies[route.replace('POST /assignment/', '')] ?? (route.includes('/tracker/') ? tracker : response)
      const headers = { STUDENT_ASSIGNMENT_TOKEN: response.id }
      const { status } = await (route.startsWith('GET')
        ? stranger(`${route}?assignmentTrackerId=${tracker.id}`)
        : stranger(route, body, headers))
      // A guest may be told to sign in and the others that they have no right. The route is the
      // message, so that a failure names it.
      expect([401, 403], route).toContain(status)
    }
  }
  // A student who has left the class is told why.
  db.run('DELETE FROM class_student WHERE account_id = ?', idOf(db, 'student1'))
  expect(await amara('POST /assignment/openResponse', response)).toMatchObject(refused('hasLeft'))
  // The teacher still reads the work of the student who has left.
  expect((await teacher('POST /assignment/getResponse', response)).status).toBe(200)
})
