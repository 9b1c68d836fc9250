/*
 * Plays two windows that save the same record, for each kind in the table, against one test
 * server. Each kind is made once and then saved from its first state and from later answers. A
 * save from an outdated state must get 409 with the name of the last saver, and goes through only
 * with a header that names the date of the save to be replaced. The dates have to grow between
 * saves, so the waits are part of the test.
 */
import { expect, test } from 'vitest'
import { REQUEST_HEADERS } from '../../../contract/paths.ts'
import type { RoutePath } from '../../http/resource.ts'
import { type Ask, startTestServer, type TestServer } from '../../testServer.ts'
import { classIdOf, dataOf } from '../classes/testClasses.ts'

type Saved = { id: string; lastUpdatedOn: number }
/**
 * toBody builds what a page would send from the loaded record and a new name. It also bridges the
 * different field names, as an activity gives its date as lastModifiedOn and a post as modifiedOn.
 */
type Save = [request: RoutePath, toBody: (loaded: object, name: string) => object]

interface Making {
  ask: Ask
  classId: string
  make: <Data = Saved>(request: RoutePath, body: object) => Promise<Data>
}

/**
 * Two rows are the fewest that a saved rubric may have, and both have one rating, so the rows are
 * equally long.
 */
const criteriaList = [{ header: true, ratingList: [{ value: 1 }] }, { ratingList: [{ value: 1 }] }]
const times = { startDate: '2026-09-07T09:00:00Z', endDate: '2026-09-07T10:00:00Z', timeZone: 'Europe/Berlin' }
const bands = { title: 'Bands', performanceBands: [{ label: 'All', gradeMin: 0, gradeMax: 100 }] }

/** Each record that is saved whole: how it is made, and how a page that has it open saves it under another name. */
const KINDS: Record<string, [make: (call: Making) => Promise<object>, ...Save]> = {
  rubric: [
    ({ make }) => make('POST /rubric/save', { name: 'Essay', criteriaList }),
    'POST /rubric/save',
    (loaded, name) => ({ ...loaded, name }),
  ],
  activity: [
    ({ make }) => make('POST /learningActivity', { name: 'Capitals', activityType: 'MATCHING' }),
    'POST /learningActivity',
    (loaded, name) => ({ ...loaded, name, lastUpdatedOn: Object(loaded).lastModifiedOn }),
  ],
  passage: [
    async ({ make }) => {
      // A passage is saved with the id of an assessment, so one has to be made first.
      const { id: assessmentId } = await make('POST /assessment/saveProperties', { title: 'Whales' })
      return make('POST /passage/save', { assessmentId, title: 'Whales' })
    },
    'POST /passage/save',
    (loaded, title) => ({ ...loaded, title }),
  ],
  grouping: [
    ({ make, classId }) => make('POST /studentGrouping/save', { sectionId: classId, name: 'Teams', studentGroups: [] }),
    'POST /studentGroup/saveOrUpdate',
    (loaded, name) => ({ ...loaded, name }),
  ],
  event: [
    ({ make, classId }) => make('POST /planner/saveEvent', { title: 'Test', unitId: classId, ...times }),
    'POST /planner/saveEvent',
    (loaded, title) => ({ ...loaded, ...times, title, calendarId: Object(loaded).id }),
  ],
  post: [
    ({ make, classId }) => make('POST /feed/createPost', { content: 'Hello', recipients: [{ id: classId }] }),
    'POST /feed/updatePost',
    (loaded, content) => ({ id: Object(loaded).id, content, lastUpdatedOn: Object(loaded).modifiedOn }),
  ],
  'set of bands': [
    ({ make }) => make('POST /performanceBand/save', bands),
    'POST /performanceBand/save',
    (loaded, title) => ({ ...loaded, title }),
  ],
}

async function open(server: TestServer): Promise<Making> {
  const ask = await server.signIn('admin')
  const classId = classIdOf(server.db, 'MATH5')
  // Makes the signed-in account a teacher of the class before groupings, events and posts are made
  // for it.
  server.db.run(
    "INSERT INTO class_teacher (class_id, account_id) SELECT ?, id FROM account WHERE login = 'admin'",
    classId,
  )
  return { ask, classId, make: (request, body) => dataOf(ask, request, body) }
}

test('of two windows, the second is told who has saved, and replaces that only when it says so', async () => {
  const server = await startTestServer()
  const call = await open(server)
  // Gives a second account the name that the refusal is expected to show, so that the answer must
  // add the login to tell the two apart.
  server.db.run("UPDATE account SET first_name = 'Tomas', last_name = 'Okafor' WHERE login = 'teacher2'")
  for (const [kind, [make, request, toBody]] of Object.entries(KINDS)) {
    const loaded = await make(call)
    const save = (from: object, name: string, headers = {}) => call.ask(request, toBody(from, name), headers)
    // Only a save later than the one loaded is refused, so with equal dates the second window
    // would get through.
    server.wait(1000)
    const first = await save(loaded, 'First')
    // The kind stands beside each result, so that a failure within the loop tells which record it
    // was.
    expect([kind, first.status]).toEqual([kind, 200])
    server.wait(1000)
    const refused = await save(loaded, 'Second')
    expect([kind, refused.status, refused.errorMsgKeys]).toEqual([kind, 409, ['error.saved.meanwhile']])
    // A refusal carries data too: the date and the name of the save that stands in the way.
    const seenIn = ({ data }: { data: unknown }) => data as { lastUpdatedOn: number; lastUpdatedBy: string }
    expect([kind, seenIn(refused).lastUpdatedBy]).toEqual([kind, 'Tomas Okafor (admin)'])
    // Whoever saves on goes by the answer to the last save.
    expect([kind, (await save(first.data as object, 'Third')).status]).toEqual([kind, 200])
    // Sends the outdated record again, with the date from the given refusal as the save that the
    // sender agrees to replace.
    const replace = (answer: typeof refused) =>
      save(loaded, 'Fourth', { [REQUEST_HEADERS.replaced]: String(seenIn(answer).lastUpdatedOn) })
    // "Third" was saved after that refusal. Say the record was made at 0, "First" saved at 1000
    // and "Third" at 2000: agreeing to replace 1000 isn't enough, and the new refusal gives 2000,
    // with which the next try succeeds.
    const refusedAgain = await replace(refused)
    expect([kind, refusedAgain.status, (await replace(refusedAgain)).status]).toEqual([kind, 409, 200])
  }
})
