/*
 * Sends requests to the class routes as teachers, students and an administrator, and looks into
 * the database where an answer can't show the effect. Tests that need a server start their own, so
 * what one deletes is not missed by the next. They lean on the sample data: MATH5 has one teacher
 * and five students, SCNC5 is shared by two teachers, and READ5 is a third class of the first
 * teacher. Many tests change a class first and then repeat a request, so their steps can't be
 * reordered.
 */
import { expect, test } from 'vitest'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import {
  CLASS_REFUSALS,
  type ClassTree,
  type Grouping,
  type SectionRecord,
  yearFrom,
} from '../../../contract/classes.ts'
import type { JoinResult } from '../../../contract/sessions.ts'
import { plansOf } from '../../store/testPlans.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { actorFor } from '../drive/testDrive.ts'
import { addQuiz, runQuiz } from '../reports/pastWork.ts'
import { classIdOf, createClass, dataOf, idOf, lastNamesOf, TERM } from './testClasses.ts'

const join = (ask: Ask, sessionCode: string) => ask('POST /classroom/session/join', { userName: '', sessionCode })
const enrol = (ask: Ask, classCode: string) => ask('POST /class/studentEnroll', { classCode })
/**
 * The names are display names, so a class that shares its title with another appears with its
 * code.
 */
const namesInTree = async (ask: Ask) =>
  (await dataOf<ClassTree>(ask, 'POST /class/getClassTree')).folders.map(({ name }) => name)

test('a teacher sees the classes of one kind, and who is in them', async () => {
  const ask = await (await startTestServer()).signIn('teacher')
  // The filter matters: the teacher's third class, Reading Club, is of another kind and must not
  // appear. Arrays are compared with their length, so a third entry would fail the test.
  const listed = await dataOf<SectionRecord[]>(ask, 'POST /staff/getLoggedInUserSections', {
    rosterTypes: [ROSTER_TYPES.STUDENT],
  })
  expect(listed).toMatchObject([
    {
      title: 'Maths 5B',
      classCode: 'MATH5',
      studentsCount: 5,
      subject: { title: 'Mathematics' },
      educationLevel: { name: '5' },
      school: { id: expect.any(String) },
    },
    { title: 'Science 5', coTeacherClass: true },
  ])
  expect(await lastNamesOf(ask, listed[0]!.id)).toEqual(['Castillo', 'Haddad', 'Novak', 'Sorensen', 'Tanaka'])
})

test('a teacher who may run no classes is offered none, and refused nothing', async () => {
  const { signIn, db } = await startTestServer()
  // The row takes one permission from the account. The route is open to staff, so the request
  // still succeeds and the missing permission shows only as an empty list.
  db.run("INSERT INTO account_exclude VALUES (?, 'CLASS_MANAGE')", idOf(db, 'teacher'))
  expect(await dataOf(await signIn('teacher'), 'POST /staff/getLoggedInUserSections')).toEqual([])
})

test('classes of one name show their codes where one of them is chosen', async () => {
  const teacher = await (await startTestServer()).signIn('teacher')
  // The new title differs from Maths 5B only in its first letter's case, and yet counts as the
  // same name.
  const { classCode } = await createClass(teacher, 'maths 5B')
  const choices = await dataOf<SectionRecord[]>(teacher, 'POST /drive/myClasses')
  const names = choices.map(({ displayName }) => displayName)
  // The default sort goes by character codes, which puts capitals before small letters, so the new
  // class comes last. Classes with a name of their own show no code.
  expect(names.toSorted()).toEqual(['Maths 5B (MATH5)', 'Reading Club', 'Science 5', `maths 5B (${classCode})`])
  // The tree also holds the fixed entries, so it can only be asked to contain these names.
  expect(await namesInTree(teacher)).toEqual(expect.arrayContaining(names))
})

test('polls that two teachers of a class delete at once are gone, and neither is told of a fault', async () => {
  const { db, signIn } = await startTestServer()
  const teacher = await signIn('teacher')
  const sql = 'SELECT tracker_id AS sessionId FROM poll WHERE class_id = ?'
  const body = db.one<{ sessionId: string }>(sql, classIdOf(db, 'MATH5'))!
  // The same request goes out three times before an answer is awaited. A later one may find the
  // poll already gone, and must answer 200 all the same.
  const answers = await Promise.all([0, 1, 2].map(() => teacher('POST /class/deletePolls', body)))
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200])
  expect(db.one('SELECT 1 FROM poll WHERE tracker_id = ?', body.sessionId)).toBeUndefined()
})

test('a class that begins on a leap day ends on the first of March', () => {
  // Months count from 0, so 1 is February. The same day a year on would be 02/29/2029, which does
  // not exist and rolls over to March 1.
  expect(yearFrom(new Date(2028, 1, 29).getTime())).toEqual({ startDate: '02/29/2028', endDate: '03/01/2029' })
})

test.each([
  ['a name of blanks', { title: '  ' }, 'error.invalid.request'],
  ['a day that does not exist', { endDate: '02/30/2027' }, 'error.invalid.request'],
  ['an end before the start', { endDate: '08/31/2026' }, CLASS_REFUSALS.dates],
  [
    'another type of list while it has students',
    { rosterType: { id: ROSTER_TYPES.TEACHER } },
    CLASS_REFUSALS.rosterType,
  ],
  ['the type of the information system', { id: '', rosterType: { id: ROSTER_TYPES.SIS } }, CLASS_REFUSALS.rosterType],
  ['a foreign school', { school: { id: 'elsewhere' } }, 'error.access.denied'],
])('a class is not saved with %s', async (_, change, key) => {
  const { signIn, db } = await startTestServer()
  // A body that would be accepted as it stands. Each case lays one change over it, so the refusal
  // can only come from that change.
  const sound = { id: classIdOf(db, 'MATH5'), title: 'Maths', rosterType: { id: ROSTER_TYPES.STUDENT }, ...TERM }
  const ask = await signIn('teacher')
  expect((await ask('POST /class/saveClassDetails', { ...sound, ...change })).errorMsgKeys).toEqual([key])
  // The unchanged body goes through afterwards, which shows that the refused one left the class
  // fit to be saved and its five students in place.
  expect((await ask('POST /class/saveClassDetails', sound)).data).toMatchObject({ title: 'Maths', studentsCount: 5 })
})

test('a code enrols in any case until it is replaced, and a running session takes the new one', async () => {
  const { signIn } = await startTestServer()
  const [teacher, amara, ben] = [await signIn('teacher'), await signIn('student1'), await signIn('student2')]
  const { id: classId, classCode, inviteCode } = await createClass(teacher, 'Art 6')
  expect((await enrol(amara, classCode.toLowerCase())).data).toMatchObject({
    id: classId,
    title: 'Art 6',
    type: 'homepage',
  })
  // The invite code is not a class code, and is refused like one that nobody has. READ5 does
  // exist, but its class takes no enrolment by code, so the reason differs.
  expect((await enrol(ben, inviteCode!)).errorMsgKeys).toEqual([CLASS_REFUSALS.unknownCode])
  expect((await enrol(ben, 'READ5')).errorMsgKeys).toEqual([CLASS_REFUSALS.noEnrolment])

  // The session starts under the old code and is still running when the code is replaced. That is
  // the case under test: the student inside must not lose her place.
  await dataOf(teacher, 'POST /session/start', { sessionCode: classCode })
  const { userToken } = (await join(amara, classCode)).data as JoinResult
  const { sessionCode } = await dataOf<{ sessionCode: string }>(teacher, 'POST /class/getNewClassCode', { classId })
  // The old code now fails for both uses, enrolling and joining.
  expect([(await enrol(ben, classCode)).status, (await join(ben, classCode)).status]).toEqual([403, 403])
  // The token was handed out under the old code, yet leads back into the same session, which now
  // carries the new one.
  expect((await amara('POST /session/rejoin', { userToken })).data).toMatchObject({ sessionCode })
  // Only the first student is on the list. None of the second student's refused attempts has put
  // him there.
  expect(await lastNamesOf(teacher, classId)).toEqual(['Novak'])

  // Twenty wrong codes use up the tries. After them even the valid new code is refused, so that
  // codes can't be found by trying them out.
  for (let tries = 0; tries < 20; tries++) await enrol(ben, `NO${tries}`)
  expect((await enrol(ben, sessionCode)).errorMsgKeys).toEqual(['error.too.many.tries'])
})

test('co-teachers run sessions side by side, and one who deletes the class only leaves it', async () => {
  const { signIn, db } = await startTestServer()
  const [maya, ravi, amara] = [await signIn('teacher'), await signIn('teacher2'), await signIn('student1')]
  const classId = classIdOf(db, 'SCNC5')
  const { classCode, staffDTOs } = await dataOf<SectionRecord>(ravi, 'POST /class/getClassDetails', { classId })
  // The second teacher asks and is named first, though the live state below lists the teachers the
  // other way round.
  expect(staffDTOs?.map(({ person }) => person.displayName)).toEqual(['Ravi Moreau', 'Maya Lindqvist'])
  // In a shared class each teacher has a code of their own, so this must be his and not SCNC5.
  expect((await ravi('POST /session/getcode', { sectionId: classId })).data).toEqual({ sessionCode: classCode })
  await dataOf(maya, 'POST /session/start', { sessionCode: 'SCNC5' })
  await dataOf(ravi, 'POST /session/start', { sessionCode: classCode })
  // A function, as the state is asked for again after each change below.
  const liveState = () => dataOf(amara, 'POST /class/getSessionActiveByClassId', { classId })
  expect(await liveState()).toEqual([
    { teacherDisplayName: 'Maya Lindqvist', classCode: 'SCNC5', active: true },
    { teacherDisplayName: 'Ravi Moreau', classCode, active: true },
  ])

  // The flag says that the caller expects only to leave. It agrees with the class, which still has
  // two teachers, so the first one goes and the class stays.
  await dataOf(maya, 'POST /class/deleteClass', { classId, coTeacherClass: true })
  // Ravi was asked whether to leave it too, and would now delete it with all its results.
  expect((await ravi('POST /class/deleteClass', { classId, coTeacherClass: true })).status).toBe(409)
  expect(await namesInTree(maya)).not.toContain('Science 5')
  // Her code stands on the wall and in exercise books.
  const places = () => Promise.all(['SCNC5', classCode].map((code) => join(amara, code)))
  // With one teacher the answer is a boolean and no longer a list. It is true because the second
  // teacher's session ran on.
  expect(await liveState()).toBe(true)
  // Both codes lead to the session of the teacher who stayed, also the one that belonged to the
  // teacher who left.
  expect(await places()).toMatchObject([{ data: { sessionCode: classCode } }, { data: { sessionCode: classCode } }])

  const invite = (login: string) =>
    ravi('POST /staff/addSections', { personId: idOf(db, login), sectionList: [{ id: classId }] })
  // A student can't be made a teacher, even by someone who teaches the class. The colleague who
  // left can be taken back.
  expect([(await invite('student1')).status, (await invite('teacher')).status]).toEqual([403, 200])
  // The list is back with the second teacher. The returned one is not active: her earlier session
  // did not outlast her leaving, while his was untouched.
  expect(await liveState()).toMatchObject([{ active: false }, { classCode, active: true }])

  const renewed = await dataOf<{ sessionCode: string }>(ravi, 'POST /class/getNewClassCode', { classId })
  // Renewing his code also ends the older code that had come to lead to him. Otherwise a code that
  // was meant to be withdrawn would still open the session.
  expect((await places()).map(({ status }) => status)).toEqual([403, 403])
  expect(await join(amara, renewed.sessionCode)).toMatchObject({ data: renewed })
})

test('the code of a second teacher who leaves leads to the first, until she replaces hers', async () => {
  const { signIn, db } = await startTestServer()
  const [maya, ravi, amara] = [await signIn('teacher'), await signIn('teacher2'), await signIn('student1')]
  const classId = classIdOf(db, 'SCNC5')
  const { classCode } = await dataOf<SectionRecord>(ravi, 'POST /class/getClassDetails', { classId })
  await dataOf(maya, 'POST /session/start', { sessionCode: 'SCNC5' })
  await dataOf(ravi, 'POST /session/start', { sessionCode: classCode })
  await dataOf(ravi, 'POST /class/deleteClass', { classId, coTeacherClass: true })
  // The second teacher's code outlives his leaving and now opens the first teacher's session.
  expect(await join(amara, classCode)).toMatchObject({ data: { sessionCode: 'SCNC5' } })
  // Her new code replaces the whole set that led to her, so the code inherited from the second
  // teacher stops as well.
  await dataOf(maya, 'POST /class/getNewClassCode', { classId })
  expect(await join(amara, classCode)).toMatchObject({ status: 403 })
})

test('a class goes whole also when a colleague joins it while its answers already go', async () => {
  const { signIn, db } = await startTestServer()
  const classId = classIdOf(db, 'MATH5')
  // The trigger makes a colleague a teacher as soon as the first answer is deleted, which is after
  // the route has decided that the class goes whole. It fires for each deleted row, so the insert
  // must ignore one that is already there.
  db.run(`CREATE TEMP TRIGGER joins AFTER DELETE ON poll_response BEGIN
    INSERT OR IGNORE INTO class_teacher (class_id, account_id, since) VALUES ('${classId}', '${idOf(db, 'teacher2')}', 0);
  END`)
  await dataOf(await signIn('teacher'), 'POST /class/deleteClass', { classId, coTeacherClass: false })
  // Had the route judged the class anew after the answers were gone, it would have found two
  // teachers and kept a class without its work.
  expect(db.one('SELECT 1 FROM class WHERE id = ?', classId)).toBeUndefined()
})

test('a copy keeps the students and groupings of a typed list, whose accounts go with their last class', async () => {
  const { signIn, db } = await startTestServer()
  const teacher = await signIn('teacher')
  const { id: sectionId } = await createClass(teacher, 'Choir', 'TEACHER')
  const names = ['Li', 'Ruiz'].map((lastName) => ({ firstName: 'A', lastName }))
  const students = await dataOf<{ id: string }[]>(teacher, 'POST /section/enrollStudents', {
    sectionId,
    students: names,
  })
  await dataOf(teacher, 'POST /studentGrouping/save', {
    sectionId,
    name: 'Voices',
    studentGroups: [{ name: 'High', students }],
  })
  // The first child gets a password and with it a way to sign in. That sets the account apart from
  // the second child's, and decides at the end which of the two is kept.
  await dataOf(teacher, 'POST /staff/student/password/change', {
    studentId: students[0]!.id,
    newPassword: 'singing42',
    repeatNewPassword: 'singing42',
  })

  const copyOf = (classId: string) =>
    dataOf<SectionRecord>(teacher, 'POST /class/duplicateClass', { classId, title: 'Copy' })
  // MATH5 is not a typed list, so its copy takes over the settings but none of the five students.
  expect(await copyOf(classIdOf(db, 'MATH5'))).toMatchObject({ studentsCount: 0, subject: { title: 'Mathematics' } })
  const copy = await copyOf(sectionId)
  // The original goes while the copy still lists the same children. Their accounts must stay, as
  // this is not their last class, and the groupings read next depend on them.
  await dataOf(teacher, 'POST /class/deleteClass', { classId: sectionId })
  const groupings = await dataOf<Grouping[]>(teacher, 'POST /studentGrouping/get', { sectionId: copy.id })
  expect(groupings).toMatchObject([{ name: 'Voices', studentGroups: [{ name: 'High', students: names }] }])

  // A session is left running in the copy, so that deleting the class has one to stop. The empty
  // token answer below shows that it did.
  await dataOf(teacher, 'POST /session/start', { sessionCode: copy.classCode })
  await dataOf(teacher, 'POST /class/deleteClass', { classId: copy.id })
  expect((await teacher('POST /session/getUserSessionToken')).data).toEqual({})
  // Both children have now lost their last class. The second account, which nobody can sign in to,
  // is gone, and the one with a password remains.
  expect(db.all("SELECT login FROM account WHERE first_name = 'A'")).toEqual([{ login: 'a.li' }])
  // The last class with groupings goes too. What is left in these tables would be rows that
  // outlived their class.
  await dataOf(teacher, 'POST /class/deleteClass', { classId: classIdOf(db, 'MATH5') })
  expect(
    db.all(
      'SELECT 1 FROM grouping UNION ALL SELECT 1 FROM parent_invitation UNION ALL SELECT 1 FROM delivery WHERE class_id IS NOT NULL',
    ),
  ).toEqual([])
})

test('groups that were deleted while a page arranged them are made anew by its saves, and only once', async () => {
  const { signIn, db } = await startTestServer()
  const teacher = await signIn('teacher')
  const sectionId = classIdOf(db, 'MATH5')
  const students = [{ id: idOf(db, 'student1') }]
  const open = { sectionId, name: 'Teams', studentGroups: [{ name: 'Red', students }] }
  const { id } = await dataOf<Grouping>(teacher, 'POST /studentGrouping/save', open)
  // From here on the id names a grouping that no longer exists, as it would for a page opened
  // before the deletion.
  await dataOf(teacher, 'POST /studentGrouping/delete', { studentGroupingId: id })
  // Each save sends the whole grouping with the old id, which is what lets the server build it
  // again.
  const save = (name: string) => dataOf<Grouping>(teacher, 'POST /studentGroup/saveOrUpdate', { ...open, id, name })
  const first = await save('Rows')
  expect(first).toMatchObject({ name: 'Rows', studentGroups: [{ name: 'Red', students }] })
  // The second save still carries the dead id, but must find the grouping made by the first. A new
  // id here would mean a duplicate for every further save.
  expect(await save('Tables')).toMatchObject({ id: first.id, name: 'Tables' })
})

test('a child who has moved keeps the marks of the class before when the later one is deleted', async () => {
  const { signIn, db } = await startTestServer()
  const teacher = await signIn('teacher')
  const [before, later] = [
    await createClass(teacher, 'Before', 'TEACHER'),
    await createClass(teacher, 'Later', 'TEACHER'),
  ]
  const students = [{ firstName: 'Mika', lastName: 'Aho' }]
  // With sameAs the child is enrolled under an existing account. Without it a new one is made.
  const enrolIn = (sectionId: string, sameAs?: string) =>
    dataOf<{ id: string }[]>(teacher, 'POST /section/enrollStudents', {
      sectionId,
      students: students.map((name) => ({ ...name, sameAs })),
    })
  const [{ id } = { id: '' }] = await enrolIn(before.id)
  const actor = actorFor(db, 'teacher')
  const assessmentId = addQuiz(actor, 'Quiz', [SAMPLES.choice])
  // The quiz gives the account a result in the first class, and results are what keep it from
  // being deleted later.
  runQuiz(actor, { assessmentId, classId: before.id }, (_, question) => sampleAnswer(question))
  // The child leaves the first class before joining the other, so the later one is the only list
  // with this account when it is deleted.
  await dataOf(teacher, 'POST /section/removeStudentEnrollment', { sectionId: before.id, studentId: id })
  await enrolIn(later.id, id)
  await dataOf(teacher, 'POST /class/deleteClass', { classId: later.id })
  // The join needs both the delivery and its attempt, so it shows that the marks are still there
  // and still belong to the same child.
  expect(db.all('SELECT student_id AS id FROM student_delivery JOIN attempt ON student_token = token')).toContainEqual({
    id,
  })
})

// The test clock stands at September 1, 2026. An end on 06/30/2027 is far off, so the days are
// kept. One on 09/15/2026 is two weeks away and counts as ending, and 08/31/2026 is past; both get
// the year from today.
test.each([
  ['a class that goes on keeps its days', '08/24/2026', '06/30/2027', '08/24/2026', '06/30/2027'],
  ['one that ends in the holidays gets the year that begins', '09/15/2025', '09/15/2026', '09/01/2026', '09/01/2027'],
  ['one that is over gets the year that begins', '09/01/2025', '08/31/2026', '09/01/2026', '09/01/2027'],
])('the copy of %s', async (_, startDate, endDate, ...expected) => {
  const { signIn, db } = await startTestServer()
  const teacher = await signIn('teacher')
  const classId = classIdOf(db, 'MATH5')
  db.run('UPDATE class SET start_date = ?, end_date = ? WHERE id = ?', startDate, endDate, classId)
  const copy = await dataOf<SectionRecord>(teacher, 'POST /class/duplicateClass', { classId, title: 'Copy' })
  expect([copy.startDate, copy.endDate]).toEqual(expected)
})

test('a student who may join no classes gets onto no list, by its code or by its session', async () => {
  const { signIn, db } = await startTestServer()
  db.run("INSERT INTO account_exclude VALUES (?, 'STUDENT_CLASS_JOIN')", idOf(db, 'student1'))
  const [teacher, student] = [await signIn('teacher'), await signIn('student1')]
  const { classCode } = await createClass(teacher, 'Chess')
  await dataOf(teacher, 'POST /session/start', { sessionCode: classCode })
  // Joining a running session would otherwise be a way round the missing permission, so both ways
  // must be refused.
  expect([(await enrol(student, classCode)).status, (await join(student, classCode)).status]).toEqual([403, 403])
})

test("a class of the school's information system is not changed by hand", async () => {
  const { signIn, db } = await startTestServer()
  const classId = classIdOf(db, 'READ5')
  db.run('UPDATE class SET roster_type_id = ? WHERE id = ?', ROSTER_TYPES.SIS, classId)
  const ask = await signIn('teacher')
  // One body with the fields of all five routes, so that none is refused for a missing field
  // before it looks at the class.
  const body = {
    classId,
    sectionId: classId,
    title: 'Copy',
    studentId: idOf(db, 'student4'),
    students: [{ firstName: 'A', lastName: 'B' }],
  }
  for (const path of [
    'class/duplicateClass',
    'class/deleteClass',
    'class/getNewClassCode',
    'section/enrollStudents',
    'section/removeStudentEnrollment',
  ]) {
    // The path is passed as the message, so a failure names the route that let the change through.
    expect((await ask(`POST /${path}`, body)).errorMsgKeys, path).toEqual([CLASS_REFUSALS.notEditable])
  }
})

test('the history lists each lesson once, and removing it leaves the lesson', async () => {
  const { signIn, db, wait } = await startTestServer()
  const ask = await signIn('teacher')
  const classId = classIdOf(db, 'READ5')
  const lessonId = db.value<string>(
    "SELECT object_id FROM drive_entry WHERE name = 'Fractions' AND object_type = 'LESSON'",
  )!
  // The clock moves a minute before each session. READ5 is taught at minutes 1 and 3 and SCNC5 at
  // minute 2, so the two dates of READ5 lie 120,000 milliseconds apart, the later one first.
  for (const sessionCode of ['READ5', 'SCNC5', 'READ5']) {
    wait(60_000)
    await dataOf(ask, 'POST /session/start', { sessionCode })
    await dataOf(ask, 'POST /classroom/session/present', { lessonId })
  }
  const dates = await dataOf<{ deliveredDate: number }[]>(ask, 'POST /class/getDeliveredDatesForLesson', {
    classId,
    lessonId,
  })
  const startDate = dates[0]!.deliveredDate
  expect(dates).toMatchObject([{ teacherDisplayName: 'Maya Lindqvist' }, { deliveredDate: startDate - 120_000 }])
  const lessons = (id: string) => dataOf(ask, 'POST /class/getDeliveredLessons', { classId: id })
  // Two deliveries make one entry, which carries the date of the latest.
  expect(await lessons(classId)).toMatchObject([{ id: lessonId, name: 'Fractions', sessionTracker: { startDate } }])

  await dataOf(ask, 'POST /class/deleteDeliveredLesson', { classId, lessonId })
  // Removal touches only the history of the class that was named. The other class still lists the
  // lesson.
  expect([await lessons(classId), await lessons(classIdOf(db, 'SCNC5'))]).toMatchObject([[], [{ id: lessonId }]])
  expect((await ask('POST /lesson/findById', { id: lessonId })).status).toBe(200)
  db.run('UPDATE drive_entry SET deleted = 1 WHERE object_id = ?', lessonId)
  // A lesson in the bin stays in the history and is marked, as it was taught all the same.
  expect(await lessons(classIdOf(db, 'SCNC5'))).toMatchObject([{ id: lessonId, isDeleted: true }])
})

test("a list's accounts and files go with their class, and not by a walk through the whole school's work", async () => {
  const { db } = await startTestServer()
  const plans = await plansOf(db, () => {
    // Only the plans count here, so it does not matter that no row is found. Deleting from these
    // tables also makes SQLite look for rows that refer to them.
    for (const table of ['account', 'resource_file']) db.run(`DELETE FROM ${table} WHERE id = ?`, '')
  })
  // In a query plan SCAN stands for reading a table from end to end, and SEARCH for a lookup by
  // index. Steps without a scan drop out.
  const walks = plans.flatMap((step) => /^SCAN (\w+)/.exec(step)?.[1] ?? [])
  // Scans of these tables are accepted. Any other name in the result points to a reference without
  // a usable index.
  const small = ['class_session_member', 'drive_invitation', 'file_base', 'founder', 'theme_file']
  expect(walks.filter((table) => !small.includes(table) && !table.startsWith('product_'))).toEqual([])
})

test('an administrator takes a class from one of its teachers, but not from the last', async () => {
  const { signIn, db } = await startTestServer()
  const [admin, ravi] = [await signIn('admin'), await signIn('teacher2')]
  const classId = db.value<string>("SELECT id FROM class WHERE title = 'Science 5'")!
  const take = async (login: string) =>
    (await admin('POST /class/removeTeacher', { classId, personId: idOf(db, login) })).status
  expect(await namesInTree(ravi)).toContain('Science 5')
  // The order counts: the first removal leaves one teacher, and the second is refused because of
  // it.
  expect([await take('teacher2'), await take('teacher')]).toEqual([200, 403])
  expect(await namesInTree(ravi)).not.toContain('Science 5')
  expect(await namesInTree(await signIn('teacher'))).toContain('Science 5')
})
