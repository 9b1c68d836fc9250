import { expect, onTestFinished, test } from 'vitest'
import { CLASS_REFUSALS, GOOGLE_REFUSALS, type SectionRecord } from '../../../contract/classes.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { classIdOf, dataOf, idOf, lastNamesOf, studentsOf } from '../classes/testClasses.ts'
import { startStandInClassroom } from './standInClassroom.ts'

async function connect(ask: Ask): Promise<void> {
  const { url } = await dataOf<{ url: string }>(ask, 'POST /googleClassroom/connect')
  // With `manual`, fetch hands back the redirect itself; following it would lose the Location
  // header that is read here.
  const back = new URL((await fetch(url, { redirect: 'manual' })).headers.get('location')!)
  await dataOf(ask, 'POST /googleClassroom/finishConnecting', Object.fromEntries(back.searchParams))
}

async function openSchool() {
  const google = await startStandInClassroom()
  onTestFinished(google.close)
  const server = await startTestServer(google.options)
  const teacher = await server.signIn('teacher')
  await connect(teacher)
  const runImport = async (classIds?: string[], ask = teacher) => {
    const jobId = await dataOf(ask, 'POST /class/importGoogleClassrooms', { classIds })
    await server.jobs.whenIdle()
    return dataOf(ask, 'POST /class/getGoogleClassroomImportStatus', { jobId })
  }
  const imported = async (ask = teacher) =>
    (await dataOf<SectionRecord[]>(ask, 'POST /student/findMySections')).filter(
      ({ externalProvider }) => externalProvider?.name === 'Google',
    )
  return { ...server, google, teacher, runImport, imported }
}

test('an import makes each course and each student once, whoever runs it how often', async () => {
  const { teacher, runImport, imported, db, signIn, visitor } = await openSchool()
  expect(JSON.stringify(db.all('SELECT * FROM drive_connection'))).not.toContain('classroom-token')
  const colleague = await signIn('teacher2')
  await connect(colleague)
  // The awaits in the array run one after another, so the second and third imports meet what the
  // first has made.
  expect([await runImport(), await runImport(), await runImport(undefined, colleague)]).toEqual(
    Array(3).fill('COMPLETED'),
  )
  const [biology, drama] = (await imported()) as [SectionRecord, SectionRecord]
  // The colleague gets the same two class ids, not copies, and is a co-teacher in Biology.
  expect(await imported(colleague)).toMatchObject([{ id: biology.id, coTeacherClass: true }, { id: drama.id }])

  const [ivo, namesake] = await studentsOf(teacher, biology.id)
  expect(await lastNamesOf(teacher, biology.id)).toEqual(['Berg', 'Novak', 'Quinn'])
  expect(await studentsOf(teacher, drama.id)).toMatchObject([{ id: ivo!.id }])
  expect(namesake!.id).not.toBe(idOf(db, 'student1'))

  // Only Google fills the list, and nobody can pass for one of its students.
  const [student, sessionCode] = [await signIn('student1'), biology.classCode]
  await dataOf(teacher, 'POST /session/start', { sessionCode })
  expect((await student('POST /class/studentEnroll', { classCode: sessionCode })).errorMsgKeys).toEqual([
    CLASS_REFUSALS.googleEnrolment,
  ])
  // Being signed in makes no difference: knowing the session code and Ivo's id isn't enough to
  // join as him.
  for (const ask of [student, visitor()]) {
    expect(
      (await ask('POST /classroom/session/join', { userName: 'Ivo', sessionCode, sourceSystemUserId: ivo!.id })).status,
    ).toBe(403)
  }
  expect(
    (await teacher('POST /section/removeStudentEnrollment', { sectionId: biology.id, studentId: ivo!.id })).status,
  ).toBe(409)
})

test('a sync follows the students, keeps a class whose course has ended, and changes nothing when Google fails', async () => {
  const { google, teacher, runImport, imported, db } = await openSchool()
  await runImport()
  const [biology, drama] = (await imported()) as [SectionRecord, SectionRecord]
  google.courses[0]!.students = ['Zoe Quinn', 'Nia Adler']
  // Matches only the path of Drama's students. Biology's new list has been read by then, so its
  // old names show that one failed course holds back the whole import.
  google.failure = { path: /102/, status: 500 }
  expect([await runImport(), await lastNamesOf(teacher, biology.id)]).toEqual(['FAILED', ['Berg', 'Novak', 'Quinn']])

  // Drama is no longer listed, so the failure that is still set for 102 meets no request.
  google.courses.pop()
  expect([await runImport([biology.id]), await lastNamesOf(teacher, biology.id)]).toEqual([
    'COMPLETED',
    ['Adler', 'Quinn'],
  ])
  // Two classes are imported and one course is still listed: 1 - 1 = 0 are new and 2 - 1 = 1 is no
  // longer active.
  expect(await dataOf(teacher, 'POST /class/getGoogleClassroomSummary')).toEqual({
    importedIntoOv: 2,
    newGoogleClassesNotImported: 0,
    importedGoogleClassesNotActive: 1,
  })
  // Drama still has its course on record, but Google doesn't list it; MATH5 never had one. The two
  // refusals must differ.
  await expect(runImport([drama.id])).rejects.toThrow(GOOGLE_REFUSALS.notActive)
  await expect(runImport([classIdOf(db, 'MATH5')])).rejects.toThrow(GOOGLE_REFUSALS.notImported)
})

test('neither a student nor a class covers others in a list by what they are called at Google', async () => {
  const { google, teacher, runImport, imported } = await openSchool()
  // Both names carry 51 combining marks on one letter. Ten may stay: the first accent and nine of
  // the fifty that follow.
  google.courses = [
    { id: '101', name: `Bio\u0301${'\u0308'.repeat(50)}`, students: [`Nia Adle\u0301${'\u0308'.repeat(50)}r`] },
  ]
  await runImport()
  const [biology] = (await imported()) as [SectionRecord]
  expect(await lastNamesOf(teacher, biology.id)).toEqual([`Adle\u0301${'\u0308'.repeat(9)}r`])
  expect(biology.title).toBe(`Bio\u0301${'\u0308'.repeat(9)}`)
})

test('students stay who they are when the school gives them addresses', async () => {
  const { teacher, runImport, imported, signIn } = await openSchool()
  await runImport()
  const [biology] = (await imported()) as [SectionRecord]
  const before = await studentsOf(teacher, biology.id)
  const admin = await signIn('admin')
  // An address is a tempting way to match people. The next import must still find these accounts
  // by their Google id, and leave the list exactly as it was.
  for (const { id, userName } of before)
    await dataOf(admin, 'POST /student/save', { id, user: { emailAddress: `${userName}@school.example` } })
  await runImport()
  expect(await studentsOf(teacher, biology.id)).toEqual(before)
})

// The first two rows share the status 403, so only the message can tell them apart.
test.each([
  [403, '@ClassroomApiDisabled The user is not permitted to access the Classroom API.', GOOGLE_REFUSALS.apiOff],
  [403, '@ClassroomDisabled The user is not permitted to access Classroom.', GOOGLE_REFUSALS.notAUser],
  [401, 'Invalid credentials', GOOGLE_REFUSALS.noToken],
  [503, 'Unavailable', GOOGLE_REFUSALS.unknown],
])("Google's %i %s is told apart", async (status, message, key) => {
  const { google, teacher } = await openSchool()
  google.failure = { path: /courses/, status, message }
  // Whatever status Google gave, the client sees 409, and the key carries the difference.
  expect(await teacher('POST /class/getGoogleClassroomSummary')).toMatchObject({ status: 409, errorMsgKeys: [key] })
})
