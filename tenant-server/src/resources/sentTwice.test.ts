/*
 * Sends requests twice and checks that the second one does no harm. The first test works through
 * ROWS in order, giving both sendings of a row the same key, and compares the answers and the
 * database's count of changes; ids answered on the way fill the bodies of later rows. The second
 * test opens a school of its own, adds two records and sends each deletion twice. Both collect
 * their failures in a list that must end up empty, so one run shows every failing address with its
 * answers.
 */
import { expect, test } from 'vitest'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { PERMISSION_CODES } from '#foundation/constants/PERMISSION_CODES.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { REQUEST_HEADERS } from '../../contract/paths.ts'
import { PROVIDER_TYPE_IDS } from '../../contract/setup.ts'
import { startClass } from '../bus/testBus.ts'
import type { RoutePath } from '../http/resource.ts'
import type { Ask } from '../testServer.ts'
import { NOW, rubricOf } from './assignments/testAssignments.ts'
import picture from './badges/pictures/bright-idea.png?inline'
import { classIdOf, idOf, TERM } from './classes/testClasses.ts'
import { openMarket } from './marketplace/testMarket.ts'

/**
 * Ids by the short names that bodies and paths use. It starts with what openSchool finds and grows
 * while a test runs, which is why bodies are functions: they read it only when their row's turn
 * comes.
 */
type Ids = Record<string, string>

/** A request, its body, and the name under which the next ones find the id that it answers. */
type Row = [who: keyof Callers, path: string, body?: (ids: Ids) => object, name?: string]
/**
 * Taken from what openSchool returns, so a row can name only a caller that exists there.
 */
type Callers = Awaited<ReturnType<typeof openSchool>>['callers']

/**
 * Returns a function instead of a body because the ids may not be known yet: into('fractions',
 * 'unit') stands in ROWS before '/unit/create' has answered with the unit's id.
 */
const into = (source: string, target: string) => (ids: Ids) => ({
  sourceCategoryObjectId: ids[source],
  destinationCategoryObjectId: ids[target],
  sortSeq: 1,
})
/**
 * The address is built from the user name, so the accounts 'noor' and 'child' don't share one.
 */
const newAccount = (userName: string) => ({
  user: { userName, emailAddress: `${userName}@school.example`, password: 'pebble123', confirmPassword: 'pebble123' },
})

/** Whatever makes a record, or would be refused the second time. */
const ROWS: readonly Row[] = [
  ['teacher', '/drive/createFolder', () => ({ name: 'Plants' }), 'folder'],
  ['teacher', '/sharedcategory/create', () => ({ name: 'Year team', parentCategoryObjectId: '' })],
  ['teacher', '/drive/addLink', () => ({ name: 'Guide', url: 'example.org/guide' })],
  ['teacher', '/drive/copy', ({ fractions, folder }) => ({ idList: [fractions], categoryId: folder })],
  ['teacher', '/lesson/saveLesson', () => ({ name: 'Leaves', cards: [{ id: 'leaf' }] }), 'lesson'],
  ['teacher', '/lesson/saveLesson', () => ({ name: 'Board', temporary: true, cards: [] })],
  ['teacher', '/card/copyToLesson', ({ lesson }) => ({ cardId: 'leaf', lessonId: lesson })],
  ['teacher', 'PUT /theme', () => ({ name: 'Green', content: '{"blank":{"name":"blank"}}' })],
  ['teacher', '/classroom/session/prepareLesson', ({ angles }) => ({ id: angles })],
  ['teacher', '/assignment/create', () => ({ name: 'Essay' }), 'assignment'],
  ['teacher', '/rubric/save', () => rubricOf(1), 'rubric'],
  ['teacher', '/assignment/saveRubric', ({ assignment, rubric }) => ({ id: assignment, rubricId: rubric })],
  ['teacher', '/assignment/addResource', ({ assignment, fractions }) => ({ id: fractions, assignmentId: assignment })],
  [
    'teacher',
    '/badge/save',
    () => ({ name: 'Seal', points: 3, badgeMetadata: '{}', badgeImageData: picture }),
    'badge',
  ],
  [
    'teacher',
    '/badge/tracker/create',
    ({ badge, maths, amara }) => ({ section: maths, badges: [{ id: badge }], persons: [{ id: amara }] }),
  ],
  ['teacher', '/passage/save', ({ bank }) => ({ activityBankId: bank, title: 'Sale' })],
  ['teacher', '/learningpack/create', () => ({ name: 'Rain' }), 'pack'],
  ['teacher', '/drive/createEmptyItem', ({ pack }) => ({ objectType: 'LESSON', name: 'Puddles', parentId: pack })],
  ['teacher', '/course/create', () => ({ name: 'Autumn' }), 'course'],
  ['teacher', '/unit/create', ({ course }) => ({ name: 'Unit 1', sortSeq: 1, parentCategoryObjectId: course }), 'unit'],
  ['teacher', '/unit/attach/learningobject', into('fractions', 'unit')],
  ['teacher', '/course/shallow/copy/unit', into('unit', 'course')],
  ['teacher', '/course/deep/copy/unit', into('unit', 'course')],
  [
    'teacher',
    '/class/saveClassDetails',
    () => ({ id: '', title: 'Choir', rosterType: { id: ROSTER_TYPES.TEACHER }, ...TERM }),
    'choir',
  ],
  ['teacher', '/class/duplicateClass', ({ choir }) => ({ classId: choir, title: 'Second choir' })],
  [
    'teacher',
    '/section/enrollStudents',
    ({ choir }) => ({ sectionId: choir, students: [{ firstName: 'A', lastName: 'Li' }] }),
  ],
  [
    'teacher',
    '/studentGrouping/save',
    ({ maths }) => ({ sectionId: maths, name: 'Voices', studentGroups: [{ name: 'High', students: [] }] }),
  ],
  ['teacher', '/studentGrouping/saveOrUpdate', ({ maths }) => ({ sectionId: maths, name: 'Teams', studentGroups: [] })],
  ['teacher', '/feed/createPost', ({ maths }) => ({ recipients: [{ id: maths }], content: 'Hello' }), 'post'],
  ['amara', '/feed/addComment', ({ post }) => ({ activityId: post, text: 'Hi' })],
  ['teacher', '/social/:fractions/post', () => ({ post: { content: 'Good' } })],
  [
    'amara',
    '/notebook/quickCreateNotebook',
    ({ maths }) => ({ name: 'Notes', sectionName: 'One', sectionId: maths, note: { name: 'a' } }),
  ],
  ['amara', '/notebook/saveNote', ({ notebook }) => ({ notebookId: notebook, note: { name: 'b' } })],
  ['amara', '/notebook/copyNote', ({ notebook, page }) => ({ notebookId: notebook, id: page, name: 'c' })],
  ['teacher', '/assessmentEngine/startAssessment', ({ quiz, maths }) => ({ assessmentId: quiz, sectionId: maths })],
  [
    'teacher',
    '/poll/startPollQuestion',
    ({ session }) => ({ pollQuestion: { sessionToken: session, activityType: { id: POLL_KINDS.text.typeId } } }),
  ],
  ['teacher', '/session/create', () => ({})],
  [
    'admin',
    '/performanceBand/save',
    () => ({ title: 'Bands', performanceBands: [{ label: 'All', gradeMin: 0, gradeMax: 100 }] }),
  ],
  [
    'teacher',
    '/report/saveFilters',
    ({ maths }) => ({
      name: 'Maths',
      reportType: 'PERFORMANCE',
      performanceReportCriteria: { startDate: NOW, endDate: NOW + 1, section: { id: maths } },
    }),
  ],
  ['teacher', '/storeservice/subscription/subscribe', ({ lab }) => ({ productId: lab })],
  [
    'teacher',
    '/storeservice/order/create',
    ({ slope, good }) => ({ productIds: [slope], successUrl: good, cancelUrl: good }),
  ],
  [
    'admin',
    '/authenticationProvider',
    () => ({
      authProviderId: PROVIDER_TYPE_IDS.GOOGLE,
      providerName: 'Google',
      key: 'a',
      secret: 'b',
      uiLoginEnabled: true,
    }),
  ],
  ['admin', '/staff/save', () => newAccount('noor')],
  ['admin', '/student/save', () => newAccount('child')],
  ['admin', '/role/save', () => ({ name: 'Year head', permissions: [{ id: PERMISSION_CODES.ROSTER_VIEW_READ }] })],
  [
    'stranger',
    '/student/register',
    () => ({
      username: 'ida',
      firstName: 'Ida',
      lastName: 'Berg',
      password: 'pebble123',
      confirmpassword: 'pebble123',
      legal: true,
      classCode: 'math5',
    }),
  ],
]

/**
 * Prepares what the rows refer to: a market that lets students register, a class session started
 * by the teacher, and the ids of records looked up by name. Each test calls it for itself, because
 * the requests change what they find.
 */
async function openSchool() {
  const { server, productOf, returns } = await openMarket({ registration: ['student'] })
  const { db } = server
  const { teacher, session } = await startClass(server)
  // The column is written into the SQL text, so it has to be a literal from this function; the
  // name is bound. Entries in the community are left out, as one of the same name there could be
  // found instead. The quiz and the bank are asked for by object_id, the others by the entry's own
  // id.
  const entry = (name: string, column = 'id') =>
    db.value<string>(`SELECT ${column} FROM drive_entry WHERE name = ? AND place <> 'user_community'`, name)!
  const ids: Ids = {
    fractions: entry('Fractions'),
    angles: entry('Angles around us'),
    quiz: entry('Nature and numbers', 'object_id'),
    bank: entry('Grade 5 questions', 'object_id'),
    maths: classIdOf(db, 'MATH5'),
    amara: idOf(db, 'student1'),
    lab: productOf('Weather lab'),
    slope: productOf('How steep'),
    good: returns.successUrl,
    notebook: entry('My maths notes'),
    page: db.value<string>("SELECT id FROM note WHERE name = 'Words to know'")!,
    session,
  }
  // The teacher is the caller that startClass returned, the one whose session the ids name. The
  // student and the administrator sign in once and keep that caller for all their rows.
  const callers = {
    teacher,
    amara: await server.signIn('student1'),
    admin: await server.signIn('admin'),
    // The cookies of a lost answer are lost with it.
    stranger: (...sent: Parameters<Ask>) => server.visitor()(...sent),
  }
  return { server, callers, ids }
}

test('whatever makes a record makes one and answers the same when it comes twice', async () => {
  const { server, callers, ids } = await openSchool()
  const doubled: unknown[] = []
  // One row after the other, never side by side: '/drive/copy' needs the folder that the first row
  // makes, and the count of changes below must belong to a single request.
  for (const [who, address, toBody, name] of ROWS) {
    // '/social/:fractions/post' becomes the same path with the id of Fractions in the middle.
    const path = address.replace(/:(\w+)/, (_, id) => ids[id]!)
    // An address that begins with a slash is a POST; 'PUT /theme' brings its own method and stays
    // as it is.
    const request = (path.startsWith('/') ? `POST ${path}` : path) as RoutePath
    // Built once and sent twice, so that key and body are the same both times. The next row gets a
    // new key, or it would pass for a repetition of this one.
    const sent = [request, toBody?.(ids), { [REQUEST_HEADERS.key]: generateHouseId() }] as const
    const first = await callers[who](...sent)
    // Jobs that the first request set off may still write. Unless they finish before the count is
    // read, their changes would be blamed on the second request.
    await server.jobs.whenIdle()
    // Copies the number as it stands now; server.db.changes is read again after the second request
    // and must not have moved.
    const { changes } = server.db
    const second = await callers[who](...sent)
    // The status matters too: a request refused both times changes nothing and answers the same,
    // and would otherwise pass.
    const isOnce = first.status === 200 && changes === server.db.changes
    // Compared as JSON text, which covers the whole answer and not just its data.
    if (!isOnce || JSON.stringify(second) !== JSON.stringify(first)) doubled.push([address, first, second])
    // Later rows find the id under this name, as the unit's row finds 'course'. It comes from the
    // first answer, which the second has to equal anyway.
    if (name) ids[name] = (first.data as { id: string }).id
  }
  expect(doubled).toEqual([])
})

/** What the teacher deletes, the name by which the request calls it, and where it is found. */
const DELETED: readonly (readonly [path: string, name: string, one: string])[] = [
  [
    '/feed/deleteComment',
    'commentId',
    'SELECT post_comment.id FROM post_comment JOIN post ON post.seq = post_seq WHERE post.author_id = :teacher',
  ],
  ['/feed/deletePost', 'id', 'SELECT id FROM post WHERE author_id = :teacher'],
  ['DELETE /social/:fractions/post', 'postId', 'SELECT id FROM item_comment WHERE author_id = :teacher'],
  ['/assignment/tracker/delete', 'id', 'SELECT id FROM assignment_tracker WHERE class_id = :maths'],
  ['/report/deleteSavedReport', 'id', 'SELECT id FROM saved_report WHERE owner_id = :teacher'],
  ['/passage/delete', 'passageId', 'SELECT id FROM passage WHERE assessment_id = :quiz'],
  ['/assessmentSection/delete', 'id', 'SELECT id FROM assessment_section WHERE assessment_id = :quiz'],
  ['/studentGrouping/delete', 'studentGroupingId', 'SELECT id FROM grouping WHERE class_id = :maths'],
  [
    '/assessmentEngine/deleteDeliveredAssessment',
    'assessmentToken',
    'SELECT token AS id FROM delivery WHERE class_id = :maths',
  ],
  ['/class/deleteClass', 'classId', 'SELECT id FROM class WHERE id = :maths'],
]

test('what is deleted in two windows is gone, and neither is told of a fault', async () => {
  const { server, callers, ids } = await openSchool()
  const { db } = server
  // The queries in DELETED also speak of :teacher, which openSchool doesn't provide.
  ids.teacher = idOf(db, 'teacher')
  // These two rows make the item comment and the saved report that two of the deletions look for.
  // They are picked by the path as ROWS writes it, before the id replaces ':fractions'.
  const rows = ROWS.filter(([, path]) => ['/social/:fractions/post', '/report/saveFilters'].includes(path))
  for (const [who, path, toBody] of rows)
    await callers[who](`POST ${path.replace(':fractions', ids.fractions!)}` as RoutePath, toBody?.(ids))
  const refused: unknown[] = []
  // The order of DELETED counts: a comment goes before a post, and the class goes last, since
  // several queries find their records through it.
  for (const [address, name, one] of DELETED) {
    const path = address.replace(':fractions', ids.fractions!)
    const request = (path.startsWith('/') ? `POST ${path}` : path) as RoutePath
    // Puts the known ids into the query as quoted text, so that ':maths' becomes the class's id
    // between quotes. It is a function because it runs again after the deletions.
    const find = () => db.values<string>(one.replace(/:(\w+)/, (_, known) => `'${ids[known]}'`))
    const [id] = find()
    // The second request leaves only once the first is answered, and with the same id. Neither is
    // given a key here, unlike in the first test, so the route itself has to accept that the
    // record is gone.
    const answers = [await callers.teacher(request, { [name]: id }), await callers.teacher(request, { [name]: id })]
    // Looks for this one id rather than for an empty result, as the query may find other records
    // that nobody deleted.
    if (answers.some(({ status }) => status !== 200) || find().includes(id!)) refused.push([address, id, ...answers])
  }
  expect(refused).toEqual([])
})
