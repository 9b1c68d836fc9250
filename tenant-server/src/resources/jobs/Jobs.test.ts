/*
 * Runs jobs on a test server and reads back how they ended. The uploading tests share one import
 * kind, which turns the uploaded text into the school's name, so the name in the database tells
 * whether a job's writes were kept or undone. An upload is answered with the job's id before the
 * job has run, so the tests wait with `whenIdle` or poll before they look at the end.
 */
import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { formWith, startTestServer, temporaryFolder } from '../../testServer.ts'
import { idOf } from '../classes/testClasses.ts'
import { findSchool, renameSchool } from '../configuration/school.ts'
import type { JobKind } from './JobKind.ts'
import { findJob } from './jobStatus.ts'

/** Names the school by its file, in the way that its input asks. */
function importing() {
  // Shared between a test and its running job: the job writes `path` for the test to read, and the
  // test sets `isStuck` before a run begins, as it is looked at just once per run.
  const state = { isStuck: false, path: '' }
  const kind: JobKind<string> = {
    name: 'test-import',
    run: async ({ db, files, file, input, finish }) => {
      state.path = files.pathOf(file!)
      // This promise never settles, so the job stays 'running' until its server closes, as if it
      // had been cut off midway.
      if (state.isStuck) await new Promise(() => {})
      const name = await readFile(state.path, 'utf8')
      // The rename comes before the throws on purpose: the school keeps its old name only if the
      // whole end is rolled back.
      finish(() => {
        renameSchool(db, name)
        if (input === 'refused') throw refusal(400, 'error.file.damaged')
        if (input === 'broken') throw new Error('no such column')
        // No status is given, so `Jobs` derives it from the reasons: none makes 'completed', the
        // one for row 4 makes 'completed_with_errors'.
        return { result: { objectId: 'made' }, reasons: input === 'partly' ? [{ key: 'error.row', row: 4 }] : [] }
      })
    },
  }
  const rows = resource({
    'POST /test/import': {
      access: 'staff',
      upload: {},
      body: { way: line },
      answer: ({ jobs, user, file, body }) => jobs.start(kind, { ownerId: user.id, file, input: body.way }),
    },
  })
  return { state, kind, moreResources: [rows] }
}

// A `Refusal` hands its own key to the owner, while another error shows up only as
// 'error.internal'.
test.each([
  ['whole', { status: 'completed', objectId: 'made', reasons: [] }, 'Hilltop'],
  ['partly', { status: 'completed_with_errors', reasons: [{ key: 'error.row', row: 4 }] }, 'Hilltop'],
  ['refused', { status: 'failed', reasons: [{ key: 'error.file.damaged' }] }, 'Demo School'],
  ['broken', { status: 'failed', reasons: [{ key: 'error.internal' }] }, 'Demo School'],
])('only its owner reads how a job ended: %s', async (way, record, name) => {
  const { state, moreResources } = importing()
  const { signIn, jobs, db } = await startTestServer({ moreResources })
  const teacher = await signIn('teacher')
  const { data: id } = await teacher('POST /test/import', formWith('Hilltop', 'name.txt', { way }))
  await jobs.whenIdle()
  expect((await teacher(`GET /job/${id}`)).data).toMatchObject({ ...record, filename: 'name.txt' })
  // Even an admin is turned away: what counts is who started the job, not the role.
  expect((await (await signIn('admin'))(`GET /job/${id}`)).status).toBe(403)
  expect(findSchool(db).name).toBe(name)
  expect(existsSync(state.path)).toBe(false)
})

test('a teacher’s job waits for none of the students’', async () => {
  const { jobs, db } = await startTestServer()
  let letGo = () => {}
  const held = new Promise<void>((resolve) => {
    letGo = resolve
  })
  const kind: JobKind<null> = {
    name: 'test-wait',
    run: async ({ user }) => {
      if (user.type === 'STUDENT') await held
    },
  }
  const start = (login: string) => jobs.start(kind, { ownerId: idOf(db, login), input: null })
  // Five is one more than the four turns that learners share, so one of these jobs has to wait
  // while turns are left for staff.
  for (let count = 0; count < 5; count++) start('student1')
  const id = start('teacher')
  try {
    // `whenIdle` would hang here, as the students' jobs are still held.
    await expect.poll(() => findJob(db, id)?.status).toBe('completed')
  } finally {
    letGo()
    await jobs.whenIdle()
  }
})

test('a job whose end found no room on the disk fails once there is some', async () => {
  const { moreResources } = importing()
  const { signIn, jobs, db } = await startTestServer({ moreResources })
  const teacher = await signIn('teacher')
  // Only updates that set `status` fail, so the run is still counted, but neither its result nor
  // its failure can be stored.
  db.run("CREATE TRIGGER full BEFORE UPDATE OF status ON job BEGIN SELECT RAISE(ABORT, 'full'); END")
  const { data: id } = await teacher('POST /test/import', formWith('Hilltop', 'name.txt', { way: 'whole' }))
  await jobs.whenIdle()
  db.run('DROP TRIGGER full')
  jobs.endLost()
  expect((await teacher(`GET /job/${id}`)).data).toMatchObject({
    status: 'failed',
    reasons: [{ key: 'error.no.room' }],
  })
})

const INTERRUPTED = { status: 'failed', reasons: [{ key: 'error.job.interrupted' }] }

// The first run and two resumed ones make three, the most allowed, so the third restart fails the
// job instead of running it.
test.each([
  ['goes on if its kind can', true, 1, { status: 'completed' }],
  ['fails if not', false, 1, INTERRUPTED],
  ['fails when that happens again and again', true, 3, INTERRUPTED],
])('a job that a restart interrupts %s', async (_, resumes, restarts, record) => {
  const { state, kind, moreResources } = importing()
  // The database is a file, so that each new server finds the job its predecessor left behind.
  const options = { moreResources, file: join(temporaryFolder(), 'school.sqlite'), resumedJobs: resumes ? [kind] : [] }
  let server = await startTestServer(options)
  state.isStuck = true
  const form = formWith('Hilltop', 'name.txt', { way: 'whole' })
  const { data: id } = await (await server.signIn('teacher'))('POST /test/import', form)
  const read = async () => (await (await server.signIn('teacher'))(`GET /job/${id}`)).data
  for (let restart = 1; restart <= restarts; restart++) {
    expect(await read()).toMatchObject({ status: 'running' })
    await server.close()
    // Set before the new server starts, as that may resume the job at once. After the last restart
    // nothing is stuck, so a failure then comes from `Jobs` and not from the kind.
    state.isStuck = restart < restarts
    server = await startTestServer(options)
  }
  await server.jobs.whenIdle()
  expect(await read()).toMatchObject(record)
})
