/*
 * Tests how students get on a teacher's list, how their names and passwords change, and what
 * removal and grouping do to them. Each test starts its own server and sends requests as signed-in
 * users, writing to the database directly only where it needs a state that is awkward to reach
 * otherwise. openSchool supplies the usual teacher with the class MATH5, and listsOf wraps
 * enrolment by name, including the question whether a name means a student already known.
 */
import { expect, test, vi } from 'vitest'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { CLASS_REFUSALS, type DoubtfulName, type Grouping, type StudentRecord } from '../../../contract/classes.ts'
import { newsAddress } from '../../../contract/news.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { type JoinResult, SESSION_REFUSALS } from '../../../contract/sessions.ts'
import { findUser } from '../../auth/users.ts'
import { openBus, readCollaborationToken } from '../../bus/testBus.ts'
import type { RoutePath } from '../../http/resource.ts'
import { type Ask, PASSWORD, startTestServer, type TestServer } from '../../testServer.ts'
import { findDelivery } from '../assessmentEngine/records.ts'
import { readStudentResults } from '../assessmentEngine/results.ts'
import { actorFor } from '../drive/testDrive.ts'
import { addQuiz, runQuiz } from '../reports/pastWork.ts'
import { addStudentAccount } from './students.ts'
import { classIdOf, createClass, DENIED, dataOf, idOf, studentsOf } from './testClasses.ts'

async function openSchool() {
  const server = await startTestServer()
  const [teacher, sectionId] = [await server.signIn('teacher'), classIdOf(server.db, 'MATH5')]
  // Reads the first grouping afresh at each call, so a test can compare the state before and after
  // a change.
  const tables = async () => (await dataOf<Grouping[]>(teacher, 'POST /studentGrouping/get', { sectionId }))[0]!
  return { ...server, teacher, sectionId, tables, amara: idOf(server.db, 'student1') }
}

// The final list proves several rules at once. Had the refused first request left its valid
// student behind, there would be a third login for the same name.
test('typed names become new accounts, all or none, and never one that exists', async () => {
  const { teacher, db, amara, sectionId: byCode } = await openSchool()
  const sectionId = classIdOf(db, 'READ5')
  const twin = { id: amara, userName: 'student1', firstName: 'Zoë', lastName: "O'Neil" }
  const add = (id: string, ...students: object[]) =>
    teacher('POST /section/enrollStudents', { sectionId: id, students })
  // The last name is only a space, so the whole request fails, including the valid entry before
  // it.
  expect((await add(sectionId, twin, { firstName: 'Cher', lastName: ' ' })).status).toBe(400)
  expect((await add(byCode, twin)).status).toBe(409)
  // The id and userName of student1 are sent along but have no effect: new accounts arise. Both
  // kinds of apostrophe lead to the same login, so the second becomes zoe.oneil2, while Ł turns
  // into l and ß into ss.
  await add(sectionId, twin, { ...twin, lastName: 'O’Neil' }, { firstName: 'Łukasz', lastName: 'Weiß' })
  const logins = (await studentsOf(teacher, sectionId)).map(({ userName }) => userName)
  expect(logins.sort()).toEqual(['lukasz.weiss', 'student4', 'student5', 'zoe.oneil', 'zoe.oneil2'])
})

test('where names have no Latin letters, a further student is added as fast as the first', async () => {
  const { db } = await startTestServer()
  const add = () => addStudentAccount({ db, newId: generateHouseId }, { firstName: '伟', lastName: '王' })
  db.together(() => Array.from({ length: 200 }, add))
  // The spy starts after the first 200 students, so it counts the queries of the next one alone.
  // Trying every taken login in turn would need about 200 and break the limit of 50.
  const ask = vi.spyOn(db, 'one')
  add()
  expect(ask.mock.calls.length).toBeLessThan(50)
})

test('the list tells who never signs in, as homework and posts don’t reach them', async () => {
  const { teacher, sectionId } = await openSchool()
  const guests = (await studentsOf(teacher, sectionId)).filter(({ hasNoSignIn }) => hasNoSignIn)
  expect(guests.map(({ userName }) => userName).sort()).toEqual(['student4', 'student5'])
})

/** A teacher's lists of names. Students are named by their user names here. */
function listsOf({ db }: Pick<TestServer, 'db'>, teacher: Ask) {
  /** `answers` tells whom each name means: nobody she knows, when it is empty. */
  const enrol = (sectionId: string, names: string[], answers: string[] = []) => {
    const students = names.map((name, place) => {
      const [firstName, lastName] = name.split(' ')
      // There are three cases. Undefined means that the teacher hasn't been asked yet, an empty
      // string that she knows nobody of this name, and a user name that she means this student.
      const answer = answers[place]
      return { firstName, lastName, sameAs: answer && idOf(db, answer) }
    })
    return teacher('POST /section/enrollStudents', { sectionId, students })
  }
  // By default each name is declared to be nobody she knows, so new accounts arise without a
  // question. The result is the user names from the server's answer.
  const add = async (sectionId: string, names: string[], answers = names.map(() => '')) =>
    ((await enrol(sectionId, names, answers)).data as StudentRecord[]).map(({ userName }) => userName)
  const open = async (title: string, ...names: string[]) => {
    const { id } = await createClass(teacher, title, 'TEACHER')
    if (names.length > 0) await add(id, names)
    return id
  }
  // Sends the names without answers and expects the server to refuse with its doubts. As nothing
  // is enrolled by that, the same list can be asked about repeatedly.
  const askAbout = async (sectionId: string, ...names: string[]) => {
    const refused = await enrol(sectionId, names)
    expect(refused.errorMsgKeys).toEqual([CLASS_REFUSALS.knownNames])
    return (refused.data as { names: DoubtfulName[] }).names
  }
  // Gives one entry for each doubtful name, not for each name sent. An entry is undefined if the
  // server names candidates but proposes none of them.
  const proposalsFor = async (sectionId: string, ...names: string[]) =>
    (await askAbout(sectionId, ...names)).map(
      ({ students, proposal }) => students.find(({ id }) => id === proposal)?.userName,
    )
  return { enrol, add, open, askAbout, proposalsFor }
}

test('a student who has put himself on one list of a teacher can be put on another, also where a colleague teaches him', async () => {
  const server = await openSchool()
  const { add, askAbout } = listsOf(server, server.teacher)
  const reading = classIdOf(server.db, 'READ5')
  const name = formatUserFullname(findUser(server.db, idOf(server.db, 'student2'))!)
  // The student isn't on the reading list yet, hence isHere is false.
  expect(await askAbout(reading, name)).toMatchObject([{ name, students: [{ userName: 'student2', isHere: false }] }])
  const colleague = await server.signIn('teacher2')
  const { id } = await createClass(colleague, 'Science')
  // Puts the student on a colleague's list as well. The teacher's answer must still lead to the
  // existing account and not to a second one.
  server.db.run('INSERT INTO class_student (class_id, account_id) VALUES (?, ?)', id, idOf(server.db, 'student2'))
  expect(await add(reading, [name], ['student2'])).toEqual(['student2'])
})

test('a name means a student whom this teacher has listed before only if she says so', async () => {
  const server = await openSchool()
  const { enrol, add, open, askAbout } = listsOf(server, server.teacher)
  const colleague = listsOf(server, await server.signIn('teacher2'))
  // Creates the account ana.ruiz, on which the rest of the test builds.
  await open('Choir', 'Ána Ruiz')
  const [chess, band] = [await open('Chess'), await colleague.open('Band')]
  // The colleague has never listed ana.ruiz, so naming her has no effect and a new account
  // ana.ruiz2 arises.
  expect(await colleague.add(band, ['Ana Ruiz'], ['ana.ruiz'])).toEqual(['ana.ruiz2'])

  const id = idOf(server.db, 'ana.ruiz')
  const students = [{ id, userName: 'ana.ruiz', classes: ['Choir'], isHere: false }]
  // Wei Li is unknown and raises no question, so the only doubt is at place 1, counted from 0. The
  // match ignores case and accents, as "ana ruiz" finds "Ána Ruiz".
  expect(await askAbout(chess, 'Wei Li', 'ana ruiz')).toEqual([{ place: 1, name: 'ana ruiz', students, proposal: id }])
  // Nobody whom she wasn't asked about, and nobody twice.
  expect((await enrol(chess, ['Ana Ruiz'], ['student1'])).status).toBe(409)
  // One student can't stand for two names of the same list.
  expect((await enrol(chess, ['Ana Ruiz', 'Ana Ruiz'], ['ana.ruiz', 'ana.ruiz'])).status).toBe(409)
  // No question arises about Wei Li, so the answer student1 is ignored and a new account is made.
  expect(await add(chess, ['Wei Li'], ['student1'])).toEqual(['wei.li'])
  // The first Ana is the known one, the second is declared new. She becomes ana.ruiz3 because the
  // colleague's student already has ana.ruiz2.
  expect(await add(chess, ['Ana Ruiz', 'Ana Ruiz'], ['ana.ruiz', ''])).toEqual(['ana.ruiz', 'ana.ruiz3'])

  // Moves ana.ruiz from all of the teacher's lists to the colleague's alone. From then on the
  // teacher is offered only ana.ruiz3.
  server.db.run('DELETE FROM class_student WHERE account_id = ?', id)
  server.db.run('INSERT INTO class_student (class_id, account_id) VALUES (?, ?)', band, id)
  const [doubt] = await askAbout(await open('Drama'), 'Ana Ruiz')
  expect(doubt?.students.map(({ userName }) => userName)).toEqual(['ana.ruiz3'])
})

test('of two children with one name, the one is proposed who sits with the others of the list', async () => {
  const server = await openSchool()
  const { add, open, proposalsFor } = listsOf(server, server.teacher)
  // These two are tom.fox and anna.aal, who share a list from now on.
  await open('German 8A', 'Tom Fox', 'Anna Aal')
  const english = await open('English 8C')
  // Tom is a doubtful name but gets no proposal, as the other two names of the list are new. In
  // the test before, one known name out of two was enough.
  expect(await proposalsFor(english, 'Tom Fox', 'Ben Bow', 'Cem Can')).toEqual([undefined])
  await add(english, ['Tom Fox', 'Ben Bow'])
  // Puts the second Tom on another list together with Ben, so that each Tom has a companion of his
  // own: Anna for tom.fox, Ben for tom.fox2.
  await add(await open('Music 8C'), ['Tom Fox', 'Ben Bow'], ['tom.fox2', 'ben.bow'])
  const geography = await open('Geography')
  // Only the company differs between this list and the next, and it alone decides which Tom is
  // proposed.
  expect(await proposalsFor(geography, 'Tom Fox', 'Anna Aal')).toEqual(['tom.fox', 'anna.aal'])
  expect(await proposalsFor(geography, 'Tom Fox', 'Ben Bow')).toEqual(['tom.fox2', 'ben.bow'])
  await open('Art 9A', 'Eva Ek')
  // Eva is known, but from a list without any of the others, so she gets no proposal. Her name
  // doesn't disturb those for Tom and Ben.
  expect(await proposalsFor(geography, 'Tom Fox', 'Ben Bow', 'Eva Ek')).toEqual(['tom.fox2', 'ben.bow', undefined])
})

test('who was taken out by mistake comes back, also where a namesake has stayed', async () => {
  const server = await openSchool()
  const { open, proposalsFor } = listsOf(server, server.teacher)
  // The two Anas become ana.ruiz and ana.ruiz2; the first of them is taken out below.
  const sectionId = await open('Maths', 'Ana Ruiz', 'Ana Ruiz', 'Wei Li')
  const studentId = idOf(server.db, 'ana.ruiz')
  const takeOut = () => dataOf(server.teacher, 'POST /section/removeStudentEnrollment', { sectionId, studentId })
  await takeOut()
  // On a slow line, the teacher tries again.
  await takeOut()
  // The namesake ana.ruiz2 is still on the list, so a single Ana most likely means the one who is
  // missing.
  expect(await proposalsFor(sectionId, 'Ana Ruiz')).toEqual(['ana.ruiz'])
  const wholeList = ['Ana Ruiz', 'Wei Li', 'Ana Ruiz']
  // With the whole list typed again, the first Ana is matched with the one who stayed and the
  // second with the one taken out. Nobody is proposed twice.
  expect(await proposalsFor(sectionId, ...wholeList)).toEqual(['ana.ruiz2', 'wei.li', 'ana.ruiz'])
  server.db.run(
    'INSERT INTO class_teacher (class_id, account_id) VALUES (?, ?)',
    sectionId,
    idOf(server.db, 'teacher2'),
  )
  // The proposal doesn't depend on who took the student out: a co-teacher added afterwards gets
  // the same one.
  const coTeacher = listsOf(server, await server.signIn('teacher2'))
  expect(await coTeacher.proposalsFor(sectionId, 'Ana Ruiz')).toEqual(['ana.ruiz'])
})

test('two students with one name are told apart wherever their teacher reads or picks them', async () => {
  const { teacher, db, sectionId, amara, tables } = await openSchool()
  // Gives student1 the name of student4 in lower case, so that the two differ by nothing but case.
  db.run("UPDATE account SET first_name = 'dana', last_name = 'haddad' WHERE id = ?", amara)
  const asTeacher = { ...actorFor(db, 'teacher'), now: Date.now() }
  const assessmentId = addQuiz(asTeacher, 'Pond', [SAMPLES.choice])
  // The quiz has to be run in the class, because the results are one of the lists compared below.
  const delivery = findDelivery(
    db,
    runQuiz(asTeacher, { assessmentId, classId: sectionId }, () => undefined),
  )!
  // Four separate sources of students. Each must deliver what formatUserFullname needs to put the
  // login behind a shared name.
  const lists: Record<string, Parameters<typeof formatUserFullname>[0][]> = {
    roster: await studentsOf(teacher, sectionId),
    groups: (await tables()).studentGroups.flatMap(({ students }) => students),
    addressees: await dataOf(teacher, 'POST /feed/findRecipients', {}),
    results: await readStudentResults(db, delivery, (result) => result),
  }
  for (const [list, people] of Object.entries(lists)) {
    const names = people.map(formatUserFullname).filter((name) => /^dana haddad/i.test(name))
    // Capitals sort before small letters, which fixes the order. The second argument names the
    // list in a failure message.
    expect(names.sort(), list).toEqual(['Dana Haddad (student4)', 'dana haddad (student1)'])
  }
})

test('the teachers of a class hear at once that somebody has enrolled', async () => {
  const server = await startTestServer()
  const classId = classIdOf(server.db, 'SCNC5')
  // Opens a page that listens for news to the given user. The confirmation is awaited before the
  // page is returned, so that the enrolment can't come before the listening.
  const listenAs = async (login: 'teacher2' | 'student1') => {
    const collaborationToken = await readCollaborationToken(await server.signIn(login))
    const page = await openBus(server, { collaborationToken })
    page.listen(newsAddress(idOf(server.db, login)))
    await page.bus.confirm()
    return page
  }
  const [teacher, student] = [await listenAs('teacher2'), await listenAs('student1')]
  await dataOf(await server.signIn('student3'), 'POST /class/studentEnroll', { classCode: 'SCNC5' })
  // News arrives independently of the answer to the request, so the test waits for it.
  await vi.waitFor(() => expect(teacher.heard).toMatchObject([{ body: { type: 'roster', id: classId } }]))
  // Another round trip on the student's own connection comes first; otherwise an empty list might
  // only mean that it was read too early.
  await student.bus.confirm()
  expect(student.heard).toEqual([])
})

test('a teacher renames a student and sets a password, but not for staff or an outside account', async () => {
  const { teacher, db, amara, sectionId, signIn, visitor } = await openSchool()
  const student = await signIn('student1')
  // Without a username the login is left as it is, which the last part of the test uses.
  const rename = (id: string, username?: string) =>
    teacher('POST /classroom/updateStudentName', { id, firstName: 'Mara', lastName: 'N', username })
  const setPassword = (studentId: string, newPassword: string) =>
    teacher('POST /staff/student/password/change', { studentId, newPassword, repeatNewPassword: newPassword })
  // The login "teacher" exists, and a capital letter doesn't make it a different one.
  expect((await rename(amara, 'Teacher')).errorMsgKeys).toEqual([CLASS_REFUSALS.nameTaken])
  expect((await setPassword(amara, 'short')).status).toBe(400)
  // Both changes run at the same time, and neither may undo the other: the sign-in below needs the
  // new login and the new password together.
  await Promise.all([rename(amara, 'mara'), setPassword(amara, 'pebble77')])
  // A session opened before the new password is no longer valid.
  expect((await student('POST /class/getClassTree')).status).toBe(401)
  expect((await visitor()('POST /login/submit', { userId: 'mara', password: 'pebble77' })).status).toBe(200)

  const [colleague, ben] = [idOf(db, 'teacher2'), idOf(db, 'student2')]
  // Puts a staff account on the student list. The teacher now counts as teaching it, so the
  // refusal has to come from the check of the account itself in requireManagedStudent.
  db.run('INSERT INTO class_student (class_id, account_id) VALUES (?, ?)', sectionId, colleague)
  db.run("INSERT INTO provider_identity (provider, subject, account_id) VALUES ('Google', 'ben', ?)", ben)
  for (const id of [colleague, ben])
    expect([await rename(id), await setPassword(id, 'pebble77')]).toMatchObject([DENIED, DENIED])
})

test('two windows that each change one name of a student keep both, and every teacher of the student hears of it', async () => {
  const server = await openSchool()
  const { teacher, sectionId, amara, db } = server
  const colleague = await openBus(server, {
    collaborationToken: await readCollaborationToken(await server.signIn('teacher2')),
  })
  colleague.listen(newsAddress(idOf(db, 'teacher2')))
  await colleague.bus.confirm()
  // Each request carries only the field that its window changed. Filling the missing ones with
  // blanks would lose the first name again in the second request.
  for (const change of [{ firstName: 'Mara' }, { username: 'mara' }])
    await dataOf(teacher, 'POST /classroom/updateStudentName', { id: amara, ...change })
  const [student] = (await studentsOf(teacher, sectionId)).filter(({ id }) => id === amara)
  expect(student).toMatchObject({ firstName: 'Mara', lastName: 'Novak', userName: 'mara' })
  // The array must match in length, so exactly one message for each of the two changes is
  // expected.
  await vi.waitFor(() => expect(colleague.heard).toMatchObject(Array(2).fill({ body: { type: 'roster' } })))
})

test('nobody takes over an account that also belongs to a colleague’s class', async () => {
  const { teacher, db, amara, sectionId, signIn } = await openSchool()
  const colleague = await signIn('teacher2')
  const { id } = await createClass(colleague, 'Trap')
  db.run('INSERT INTO class_student (class_id, account_id) VALUES (?, ?)', id, amara)
  const name = { id: amara, firstName: 'Amara', lastName: 'N' }
  const password = { studentId: amara, newPassword: 'pebble77', repeatNewPassword: 'pebble77' }
  // The refusal holds in both directions: the teacher has no part in Trap, and the colleague none
  // in MATH5, so each finds a running class taught without them.
  for (const one of [teacher, colleague]) {
    const answers = [
      await one('POST /staff/student/password/change', password),
      await one('POST /classroom/updateStudentName', { ...name, username: 'mine' }),
    ]
    expect(answers.map(({ errorMsgKeys }) => errorMsgKeys)).toEqual(Array(2).fill([CLASS_REFUSALS.sharedStudent]))
    // Sending the current login along isn't a change of login, so the rest of the name may still
    // be corrected.
    expect((await one('POST /classroom/updateStudentName', { ...name, username: 'student1' })).status).toBe(200)
  }
  // As a co-teacher of MATH5 the colleague teaches both of the student's classes. No class is left
  // that others teach alone, and the password may be set.
  db.run('INSERT INTO class_teacher (class_id, account_id) VALUES (?, ?)', sectionId, idOf(db, 'teacher2'))
  expect((await colleague('POST /staff/student/password/change', password)).status).toBe(200)
})

// The columns are the end date, the day of the last session and the expected status. Recent use
// keeps a class running even after its end date, and a distant end date keeps it running through a
// pause. Only a class that is over by these signs stops blocking the other teacher.
test.each([
  ['ended in July', '07/15/2026', '2026-07-10', 200],
  ['runs by its dates alone, and has rested all summer', '09/20/2026', '2026-07-10', 200],
  ['was used last week', '09/20/2026', '2026-08-25', 409],
  ['is still used after its last day', '07/15/2026', '2026-08-25', 409],
  ['only has a long pause', '03/01/2027', '2026-07-10', 409],
])('a colleague’s class that %s: who else teaches the student may set a password, or not', async (_, ...row) => {
  const [endDate, lastUse, status] = row
  const { teacher, db, amara, signIn } = await openSchool()
  const { id } = await createClass(await signIn('teacher2'), 'Last year')
  db.run("UPDATE class SET start_date = '09/01/2025', end_date = ? WHERE id = ?", endDate, id)
  db.run('INSERT INTO class_student (class_id, account_id) VALUES (?, ?)', id, amara)
  // This session is the class's last use, at midnight UTC of the given day.
  db.run(
    "INSERT INTO session_tracker (id, class_id, teacher_id, started_at) VALUES ('last', ?, ?, ?)",
    ...[id, idOf(db, 'teacher2'), Date.parse(lastUse)],
  )
  const password = { studentId: amara, newPassword: 'pebble77', repeatNewPassword: 'pebble77' }
  expect((await teacher('POST /staff/student/password/change', password)).status).toBe(status)
})

// No session is added for the class, so the planned event is its only sign of use.
test('a colleague who only plans with a class still teaches it, as long as that goes on', async () => {
  const { teacher, db, amara, signIn } = await openSchool()
  const { id } = await createClass(await signIn('teacher2'), 'Choir')
  db.run("UPDATE class SET start_date = '09/01/2025', end_date = '09/20/2026' WHERE id = ?", id)
  db.run('INSERT INTO class_student (class_id, account_id) VALUES (?, ?)', id, amara)
  const password = { studentId: amara, newPassword: 'pebble77', repeatNewPassword: 'pebble77' }
  const statuses = []
  for (const day of ['2026-09-04', '2026-07-04']) {
    // The event has a fixed id, so the second round replaces it. In July it no longer counts as
    // current use, and the class stops blocking the password.
    db.run(
      `INSERT OR REPLACE INTO planner_event (id, class_id, title, starts, ends, time_zone, is_public)
       VALUES ('song', ?, 'Song', ?, ?, 'UTC', 1)`,
      ...[id, `${day}T08:00:00.000Z`, `${day}T09:00:00.000Z`],
    )
    statuses.push((await teacher('POST /staff/student/password/change', password)).status)
  }
  expect(statuses).toEqual([409, 200])
})

// Each row has who changes the password, the route and a function that builds its body. The
// student's own route takes no id, but asks for the current password.
test.each<['teacher' | 'admin' | 'student1', RoutePath, (id: string, password: string) => object]>([
  [
    'teacher',
    'POST /staff/student/password/change',
    (studentId, newPassword) => ({ studentId, newPassword, repeatNewPassword: newPassword }),
  ],
  ['admin', 'POST /user/password/save', (userId, password) => ({ userId, password, repeatPassword: password })],
  [
    'student1',
    'POST /changeprofile/password',
    (_, newPassword) => ({ currentPassword: PASSWORD, newPassword, repeatNewPassword: newPassword }),
  ],
])('after a new password from the %s a student’s place in a session opens only to whoever knows it', async (...row) => {
  const [login, path, toChange] = row
  const { teacher, amara, signIn, visitor } = await openSchool()
  await dataOf(teacher, 'POST /session/start', { sessionCode: 'MATH5' })
  const join = { userName: '', sessionCode: 'MATH5' }
  // Stands for somebody who signed in with the old password and holds a place in the running
  // session.
  const thief = await signIn('student1')
  const { userToken } = await dataOf<JoinResult>(thief, 'POST /classroom/session/join', join)
  const password = 'pebble77'
  await dataOf(await signIn(login), path, toChange(amara, password))
  // Its page then asks to sign in.
  expect(await thief('POST /session/rejoin', { userToken })).toMatchObject({
    status: 401,
    errorMsgKeys: [MESSAGE_KEYS.sessionInvalid],
  })
  const student = visitor()
  await dataOf(student, 'POST /login/submit', { userId: 'student1', password })
  // The place itself outlives the change: whoever signs in with the new password gets the same
  // token back, and so the same place.
  expect((await dataOf<JoinResult>(student, 'POST /classroom/session/join', join)).userToken).toBe(userToken)
})

test('a classmate who has joined by name stays in the lesson in which the teacher sets a first password', async () => {
  const { teacher, db, visitor } = await openSchool()
  await dataOf(teacher, 'POST /session/start', { sessionCode: 'READ5' })
  const dana = visitor()
  const studentId = idOf(db, 'student4')
  // Joins without signing in, by picking the student from the class list.
  const join = { userName: '', sourceSystemUserId: studentId, sessionCode: 'READ5' }
  const { userToken } = await dataOf<JoinResult>(dana, 'POST /classroom/session/join', join)
  const password = { newPassword: 'pebble77', repeatNewPassword: 'pebble77' }
  await dataOf(teacher, 'POST /staff/student/password/change', { studentId, ...password })
  // Unlike in the test before, the place stays open, because it wasn't gained with a password that
  // has now been replaced.
  expect((await dana('POST /session/rejoin', { userToken })).status).toBe(200)
})

test('a removed student loses groups, the place in the session and all access at once', async () => {
  const { teacher, amara, sectionId, signIn, tables } = await openSchool()
  const student = await signIn('student1')
  await dataOf(teacher, 'POST /session/start', { sessionCode: 'MATH5' })
  const { userToken } = await dataOf<JoinResult>(student, 'POST /classroom/session/join', {
    userName: '',
    sessionCode: 'MATH5',
  })
  // Kept as a window opened before the removal would have it, with the student still in a group.
  const before = await tables()
  await dataOf(teacher, 'POST /section/removeStudentEnrollment', { sectionId, studentId: amara })
  expect((await student('POST /session/rejoin', { userToken })).errorMsgKeys).toEqual([SESSION_REFUSALS.removed])
  expect(await student('POST /class/getClassDetails', { classId: sectionId })).toMatchObject(DENIED)
  expect(JSON.stringify(await tables())).not.toContain(amara)
  // Saves that outdated grouping. The new name is accepted, but the removed student must not
  // return to a group with it.
  await dataOf(teacher, 'POST /studentGroup/saveOrUpdate', { ...before, name: 'Arranged meanwhile' })
  expect(await tables()).toMatchObject({ name: 'Arranged meanwhile' })
  expect(JSON.stringify(await tables())).not.toContain(amara)
})

test('saving a grouping keeps the ids of its groups, and takes each student once', async () => {
  const { teacher, db, tables, sectionId } = await openSchool()
  const grouping = await tables()
  const [blue, green] = grouping.studentGroups as [Grouping['studentGroups'][0], Grouping['studentGroups'][0]]
  const save = (changes: object) => teacher('POST /studentGrouping/saveOrUpdate', { ...grouping, ...changes })
  // The second group gets the students of the first, so each of them would sit in two groups, and
  // the request is refused.
  expect((await save({ name: 'Twice', studentGroups: [blue, { ...green, students: blue.students }] })).status).toBe(409)
  // A grouping without an id is new, yet it names a group of the existing one. The existing
  // grouping must come out unchanged, its students included.
  await save({ id: undefined, name: 'Thief', studentGroups: [{ ...blue, students: [] }] })
  expect(await tables()).toEqual(grouping)

  // Three things happen at once: the foreign sectionId is ignored, Red without an id is created as
  // a new group in place of the first, and the second keeps its id under a new name.
  await save({
    sectionId: classIdOf(db, 'SCNC5'),
    studentGroups: [
      { name: 'Red', students: blue.students },
      { ...green, name: 'Lime' },
    ],
  })
  // Leaving out studentGroups means no change to them, whereas a list that is sent replaces the
  // groups missing from it.
  await save({ description: 'By the windows', studentGroups: undefined })
  expect(await tables()).toMatchObject({
    sectionId,
    studentGroups: [
      { name: 'Red', students: blue.students },
      { id: green.id, name: 'Lime' },
    ],
  })
})
