/*
 * Builds or exports assessment files, sends them through a running test server and checks what is
 * stored. `fileWith` makes an archive by hand and `exported` gets one from the server; `upload`
 * posts either and returns the finished job, whose `objectId` the tests load. The tests go from a
 * full round trip between two users, through long texts and an older form of question, to files
 * that must fail and leave the database as it was. Each test starts a server of its own, so none
 * depends on what another has stored.
 */
import { performance } from 'node:perf_hooks'
import { buffer } from 'node:stream/consumers'
import { expect, test } from 'vitest'
import { zipStream } from '#common/files/zipStream.ts'
import { writeBlank } from '#question-types/rules/blanks.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { type Ask, formWith, startTestServer, type TestServer } from '../../testServer.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import {
  dataOf,
  demoAssessmentId,
  loadAssessment,
  makeAssessment,
  outlineOf,
  questionsOf,
  saveQuestion,
} from './testAssessments.ts'

const PICTURE = '<svg xmlns="http://www.w3.org/2000/svg"/>'
/**
 * The form in which a question's metadata refers to a file by its id. The first test takes
 * `/fundara` off a stored address again before it downloads from there.
 */
const addressOf = (id: string) => `/fundara/resource/downloadResourceFile?resourceId=${id}`

/**
 * The folder `e` repeats the id in `metadata.json`. The picture is put into each archive, but
 * `resources.json` names it only if the caller passes an entry for it.
 */
function fileWith(document: unknown, resources: object[] = []): Promise<Buffer> {
  const texts = {
    'Quiz/metadata.json': [{ id: 'e', type: 'ASSESSMENT' }],
    'Quiz/e/json/assessment.json': document,
    'Quiz/e/json/resources.json': resources,
  }
  // `as const` keeps each pair a tuple, which `new Map` needs; without it the pairs would be typed
  // as plain arrays.
  const entries = Object.entries(texts).map(([name, value]) => [name, Buffer.from(JSON.stringify(value))] as const)
  return buffer(zipStream(new Map([...entries, ['Quiz/e/resource/p/p1.svg', Buffer.from(PICTURE)]])))
}

async function upload(server: TestServer, ask: Ask, bytes: Buffer, path = '/import/assessment') {
  // The answer to the post is only the id of a job. Its status and `objectId` are asked for after
  // the queue has run empty, as the job may still be waiting or running before that.
  const jobId = await dataOf<string>(ask, `POST /${path.slice(1)}`, formWith(bytes, 'Quiz.ove'))
  await server.jobs.whenIdle()
  return dataOf<{ status: string; objectId: string }>(ask, `GET /job/${jobId}`)
}

const exported = async (ask: Ask, id: string) =>
  Buffer.from(await (await ask.download(`/assessment/export?assessmentId=${id}`)).arrayBuffer())

test('a file becomes an assessment with its pictures, passages and standards, and its export does so again', async () => {
  const server = await startTestServer()
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  // The `onclick` is there to be cleaned away: the stored text is expected to be `<p>Once</p>`.
  const passage = { id: null, clonedSourcePassageId: 'old', title: 'Text', passageText: '<p onclick="x()">Once</p>' }
  const filed = { activityTypeCode: 'type', learningStandardItems: [{ id: 's1', code: 'MATH.5.1' }] }
  // The first question carries its own copy of the passage, titled `Stale`, and must get the
  // listed one, titled `Text`, since both have the source id `old`. The `sortSeq` values 1 and 0
  // contradict the order of the array, and the expected outline `abc` shows that the array
  // decides. The third question refers to a file that the archive doesn't list, which must not
  // make the import fail.
  const activities = [
    { id: null, sortSeq: 1, instructions: 'a', ...filed, passage: { ...passage, title: 'Stale' } },
    { sortSeq: 0, instructions: 'b', activityOptions: [{ id: null, metadata: { resourceUrl: addressOf('p1') } }] },
    { instructions: 'c', metadata: { resourceUrl: addressOf('lost') } },
  ]
  const document = { id: null, title: 'Quiz', passages: [passage], assessmentSections: [{ id: null, activities }] }
  // The path has a backslash, while the archive's entry is `p/p1.svg`, so this also checks that
  // the two are matched.
  const first = await upload(server, teacher, await fileWith(document, [{ id: 'p1', path: 'p\\p1.svg' }]))
  // The second file is the export of the first, uploaded by another user at another address. It
  // must pass the same checks as the hand-made one.
  const second = await upload(server, colleague, await exported(teacher, first.objectId), '/assessment/deliver/upload')

  for (const [ask, other, { objectId }] of [
    [teacher, colleague, first],
    [colleague, teacher, second],
  ] as const) {
    const stored = await loadAssessment(ask, objectId)
    const [a, b] = questionsOf(stored)
    expect(outlineOf(stored)).toEqual(['abc'])
    expect(a).toMatchObject({ activityType: { id: 'type' }, passage: { title: 'Text', passageText: '<p>Once</p>' } })
    expect(a).toMatchObject({ learningStandardItems: filed.learningStandardItems })
    // The address is read from what was stored, not from the file. It has to lead to the same
    // picture for the owner, while the other teacher gets a 403.
    const path = b!.activityOptions![0]!.metadata!.resourceUrl!.replace('/fundara', '')
    expect(await (await ask.download(path)).text()).toBe(PICTURE)
    expect((await other.download(path)).status).toBe(403)
  }
  // The two upload addresses differ in where the entry ends up: the first puts it into the user's
  // drive, the second leaves it without a place.
  expect(findEntry(server.db, first.objectId)?.place).toBe('user_drive')
  expect(findEntry(server.db, second.objectId)?.place).toBeNull()
  expect((await colleague.download(`/assessment/export?assessmentId=${first.objectId}`)).status).toBe(403)
})

// The beginning of a picture of 100 by 100 pixels.
const PICTURE_HEAD = 'iVBORw0KGgoAAAANSUhEUgAAAGQAAABk'

// Both texts are long runs that a careless search for pictures or addresses would go through again
// and again; the second has 810,000 characters. The timeout is what checks the speed.
test.each([
  ['a picture itself', `<img src="data:image/png;base64,${PICTURE_HEAD}${'A'.repeat(500_000)}">`],
  ['the beginnings of many addresses', '/fundara/'.repeat(90_000)],
])('a text that holds %s keeps nobody waiting when it is exported', { timeout: 12_000 }, async (_, content) => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const { id, assessmentSections } = await makeAssessment(teacher, '')
  const text = `<p>${content}</p>`
  await saveQuestion(teacher, assessmentSections[0]!.id, text)
  const { objectId } = await upload(server, teacher, await exported(teacher, id))
  // The only question's text makes up the whole outline of its section, so equal length means that
  // nothing was cut or added on the way.
  expect(outlineOf(await loadAssessment(teacher, objectId))[0]).toHaveLength(text.length)
})

test('a file with long texts everywhere keeps nobody waiting while it is read', { timeout: 60_000 }, async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  // Each text has 72,000 characters. With 40 options and 40 passages, 80 such texts, or 5,760,000
  // characters, have to be cleaned.
  const text = '<b>a</b>'.repeat(9000)
  const activityOptions = Array(40).fill({ optionText: text })
  const passages = Array.from({ length: 40 }, (_, at) => ({ title: `${at}`, passageText: text }))
  const file = await fileWith({ passages, assessmentSections: [{ activities: [{ activityOptions }] }] })
  // Taken after the file is built, so that packing it doesn't count. The later call gives the
  // share of time since then in which the event loop was busy; below 0.5 it was free for others at
  // least half of the time.
  const before = performance.eventLoopUtilization()
  const { objectId } = await upload(server, teacher, file)
  expect(performance.eventLoopUtilization(before).utilization).toBeLessThan(0.5)
  expect((await loadAssessment(teacher, objectId)).assessmentSections[0]!.activities[0]!.activityOptions).toHaveLength(
    40,
  )
})

test('every type of question survives the way through a file', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const id = demoAssessmentId(server.db)
  const { objectId } = await upload(server, teacher, await exported(teacher, id))
  // An import gives new ids and dates, so these are dropped at every depth before comparing. The
  // replacer also gets array indexes and the empty key of the root, which the pattern doesn't
  // match, so they stay.
  const withoutIds = async (assessmentId: string) => {
    const { assessmentSections } = await loadAssessment(teacher, assessmentId)
    const isOwn = (key: string) =>
      !/^(id|(activity|assessment|assessmentSection|passage)Id|lastUpdatedOn|scoringOptionCode)$/.test(key)
    return JSON.parse(JSON.stringify(assessmentSections, (key, value) => (isOwn(key) ? value : undefined)))
  }
  // The import may add fields, but must have all that the original has, with lists of the same
  // length.
  expect(await withoutIds(objectId)).toMatchObject(await withoutIds(id))
})

test('an older question with its blanks in both of its texts comes with them', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  // Each of the 30 blanks is written into both the instructions and `clozeText`. The stored
  // question must still have 30 parts, neither losing any nor counting the second text's blanks as
  // 30 more.
  const activities = Array.from({ length: 30 }, () => ({ activityOptions: [{ optionText: 'cat' }] }))
  const text = activities.map((_, index) => writeBlank('cat', index)).join(' and ')
  const question = { ...SAMPLES.typedBlanks, activities, instructions: text, metadata: { clozeText: text } }
  const { objectId } = await upload(
    server,
    teacher,
    await fileWith({ assessmentSections: [{ activities: [question] }] }),
  )
  const [stored] = (await loadAssessment(teacher, objectId)).assessmentSections[0]!.activities
  expect(stored!.activities).toHaveLength(30)
})

test.each([
  ['that is cut off', async () => (await fileWith({ assessmentSections: [] })).subarray(0, 200)],
  ['without sections', () => fileWith({ title: 'Quiz' })],
  [
    'of more questions than a school has the memory for',
    () => fileWith({ assessmentSections: Array(2).fill({ activities: Array(3000).fill({}) }) }),
  ],
  [
    'whose questions share a passage that a school has no memory for as often',
    () => {
      // The text is in the file only once, at 400,000 letters, but 100 questions refer to it.
      // Counted for each of them it comes to 40,000,000, so the size of the file alone wouldn't
      // show the excess.
      const passage = { clonedSourcePassageId: 'p', passageText: 'a'.repeat(400_000) }
      const activities = Array(100).fill({ passage: { clonedSourcePassageId: 'p' } })
      return fileWith({ passages: [passage], assessmentSections: [{ activities }] })
    },
  ],
  [
    'with a question longer than any page can save',
    () => fileWith({ assessmentSections: [{ activities: [{ instructions: 'a'.repeat(9_000_000) }] }] }),
  ],
  [
    'that lacks a picture',
    () => fileWith({ assessmentSections: [], tags: addressOf('x') }, [{ id: 'x', path: 'x.png' }]),
  ],
  [
    'with a broken question',
    () => fileWith({ assessmentSections: [{ activities: [{}, { activityOptions: [{ cardJson: '{' }] }] }] }),
  ],
])('a file %s fails its job and stores nothing', async (_, make) => {
  const server = await startTestServer()
  // Counts assessments and questions in one row, so a question left behind without its assessment
  // would show too. In the last case a good question comes before the broken one, and it must not
  // be stored either.
  const count = () =>
    server.db.one(
      'SELECT count(*), (SELECT count(*) FROM question) FROM drive_entry WHERE object_type = ?',
      'ASSESSMENT',
    )
  const before = count()
  expect(await upload(server, await server.signIn('teacher'), await make())).toMatchObject({ status: 'failed' })
  expect(count()).toEqual(before)
  expect(server.told).toEqual([])
})
