/*
 * Checks who may call the routes around classes, by sending every listed route to a real test
 * server as four different callers. One request body serves all routes, and the routes that don't
 * refuse are compared with a list for each caller. A route added to one of these resources is
 * therefore covered without a change here, and fails the test if it answers somebody unexpected.
 */
import { expect, test } from 'vitest'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import type { RoutePath } from '../../http/resource.ts'
import { startTestServer } from '../../testServer.ts'
import { googleClassroom } from '../googleClassroom/googleClassroom.ts'
import { parents } from '../parents/parents.ts'
import { classes } from './classes.ts'
import { deliveredWork } from './deliveredWork.ts'
import { groupings } from './groupings.ts'
import { history } from './history.ts'
import { rosters } from './rosters.ts'
import { classIdOf, dataOf, idOf, TERM } from './testClasses.ts'

/** They name no class, and answer what is the caller's own. */
const OWN_LISTS = ['class/getClassTree', 'student/findMySections', 'staff/getLoggedInUserSections']
/**
 * Which class a student gets from these is checked separately at the end of the test.
 */
const FOR_ITS_STUDENTS = [
  ...['getClassTree', 'getClassNode', 'getClassDetails', 'getSessionActiveByClassId', 'studentEnroll'].map(
    (name) => `class/${name}`,
  ),
  ...['find', 'count', 'section/find', 'section/count'].map((name) => `assignment/student/${name}`),
  'student/findMySections',
  'student/section/enroll',
]

test('a class is closed to all but its teachers, and to its students but for what is theirs', async () => {
  const server = await startTestServer({ sendMail: () => {}, parentAppUrl: '/app' })
  const { db } = server
  const classId = classIdOf(db, 'MATH5')
  // She is in no class of the colleague's.
  const studentId = idOf(db, 'student3')
  const groupingId = db.value<string>('SELECT id FROM grouping')!
  const teacher = await server.signIn('teacher')
  await dataOf(teacher, 'POST /session/start', { sessionCode: 'MATH5' })
  const sessionId = db.value<string>('SELECT tracker_id FROM class_session')!
  // Holds the fields of many routes at once, with ids that exist, so that a refusal comes from the
  // missing right and not from an incomplete request.
  const body = {
    ...{
      classId,
      sectionId: classId,
      classIds: [classId],
      sectionList: [{ id: classId }],
      personId: idOf(db, 'teacher2'),
    },
    ...{
      studentId,
      studentGlobalId: studentId,
      studentGroupingId: groupingId,
      sessionId,
      lessonId: 'any',
      jobId: 'any',
    },
    ...{
      title: 'Mine',
      name: 'Mine',
      firstName: 'A',
      lastName: 'B',
      students: [{ firstName: 'A', lastName: 'B' }],
      ...TERM,
    },
    ...{ rosterType: { id: ROSTER_TYPES.STUDENT }, classCode: 'MATH5', count: 3, code: 'any', state: 'any' },
    ...{ newPassword: 'takeover1', repeatNewPassword: 'takeover1', email: 'a@b.example', emails: ['a@b.example'] },
    parentStudentInviteDTOList: [{ studentId, emails: ['a@b.example'] }],
  }
  // The keys of a resource are its routes, method included, such as "POST /class/getClassNode".
  const routes = [classes, rosters, groupings, history, deliveredWork, parents, googleClassroom]
    .flatMap((resource) => Object.keys(resource))
    .filter((route) => !route.includes('/parent/invitation'))
  // Each caller is a pair: the function that sends requests, and the paths that should answer with
  // 200.
  const callers = {
    colleague: [await server.signIn('teacher2'), OWN_LISTS],
    administrator: [
      await server.signIn('admin'),
      [...OWN_LISTS.slice(0, 2), 'staff/addSections', 'class/removeTeacher', 'staff/getLoggedInUserSections'],
    ],
    student: [await server.signIn('student3'), FOR_ITS_STUDENTS],
    guest: [server.visitor(), []],
  } as const

  for (const [who, [ask, allowed]] of Object.entries(callers)) {
    const answered: Record<string, number> = {}
    for (const route of routes) {
      // The field id means something different from route to route, so it is chosen by the route's
      // name.
      const id = route.includes('Group') ? groupingId : route.includes('StudentName') ? studentId : classId
      const request = route.replace(':sectionId', classId).replace(':studentId', studentId) as RoutePath
      const { status } = await ask(request, route.startsWith('GET') ? undefined : { ...body, id })
      // Guests must get 401 and signed-in callers 403. Anything else is noted without its method,
      // so even a 400 or 500 shows up as a difference.
      if (status !== (who === 'guest' ? 401 : 403)) answered[route.replace(/^\w+ \//, '')] = status
    }
    expect(answered, who).toEqual(Object.fromEntries(allowed.map((path) => [path, 200])))
  }

  // The student may read the details of MATH5, but without classmates and invite code, which
  // toDetails leaves out for those who don't teach.
  const details = await dataOf<object>(callers.student[0], 'POST /class/getClassDetails', { classId })
  expect(Object.keys(details)).not.toContain('studentDTOs')
  expect(Object.keys(details)).not.toContain('inviteCode')
  // The right to call a route doesn't extend to a class the student isn't in.
  const elsewhere = await callers.student[0]('POST /class/getClassNode', { classId: classIdOf(db, 'SCNC5') })
  expect(elsewhere.status).toBe(403)
})
