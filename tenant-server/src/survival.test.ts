/*
 * Checks that a school's data outlive a sudden end of the server and a change of version. The
 * first test runs the server in a process of its own, as only that can be killed midway, then
 * opens the same folder with a server in the test's process. The second builds a store from the
 * earliest steps and lets a current server bring it up to date.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readdirSync } from 'node:fs'
import { request } from 'node:http'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import { migrate } from './store/migrate.ts'
import { formWith, PASSWORD, startTestServer, temporaryFolder } from './testServer.ts'

/**
 * Resolves once the program prints its address. It does so after seeding the demo school, so the
 * teacher can sign in at once. If the output ends without that line, the loop runs out and the
 * error below is thrown.
 */
async function startProcess(folder: string) {
  const env = { ...process.env, SCHOOL_DATA: folder, DEMO_PASSWORD: PASSWORD }
  const program = ['scripts/run-typescript.mjs', 'tenant-server/src/testProgram.ts']
  const child = spawn(process.execPath, program, { env, stdio: ['ignore', 'pipe', 'inherit'] })
  onTestFinished(() => void child.kill('SIGKILL'))
  for await (const line of createInterface(child.stdout)) {
    const url = /listens at (\S+)/.exec(line)?.[1]
    if (url) return { child, root: `${url}/fundara` }
  }
  throw new Error('The server has ended before it listened')
}

test('killed during an upload and a job, the server keeps what it had acknowledged and nothing half', async () => {
  const folder = temporaryFolder()
  const { child, root } = await startProcess(folder)
  const credentials = JSON.stringify({ userId: 'teacher', password: PASSWORD })
  const signedIn = await fetch(`${root}/login/submit`, { method: 'POST', body: credentials })
  const cookie = signedIn.headers
    .getSetCookie()
    .map((text) => text.split(';')[0])
    .join('; ')
  const post = async (path: string, body?: FormData) =>
    ((await (await fetch(root + path, { method: 'POST', body, headers: { cookie } })).json()) as { data: string }).data
  const [fileId, jobId] = [await post('/test/upload', formWith('whole', 'a.txt')), await post('/test/job')]

  const onDisk = () => readdirSync(join(folder, 'files'), { recursive: true }).sort()
  // Taken after the whole upload, so the list already holds that file: finding the same list at
  // the end shows both that it was kept and that the half one is gone.
  const before = onDisk()
  const headers = { cookie, 'Content-Type': 'multipart/form-data; boundary=b' }
  // The request is never ended, so the upload stays open until the kill. That breaks the
  // connection, and without a listener the 'error' event would end the test's own process.
  request(`${root}/test/upload`, { method: 'POST', headers })
    .on('error', () => {})
    .write(`--b\r\nContent-Disposition: form-data; name="file"; filename="half"\r\n\r\n${'a'.repeat(100_000)}`)
  // Killing sooner could come before anything of the half file is on the disk, and the test would
  // prove nothing.
  await expect.poll(onDisk, { timeout: 15_000 }).not.toEqual(before)
  child.kill('SIGKILL')
  await once(child, 'exit')

  const teacher = await (await startTestServer({ file: join(folder, 'school.sqlite') })).signIn('teacher')
  expect(onDisk()).toEqual(before)
  expect(await (await teacher.download(`/resource/downloadResourceFile?resourceId=${fileId}`)).text()).toBe('whole')
  const { data: job } = await teacher(`GET /job/${jobId}`)
  // The job's promise never settles, so it was surely still running at the kill. The new server
  // must report it as failed rather than leave it running for ever.
  expect(job).toMatchObject({ status: 'failed', reasons: [{ key: 'error.job.interrupted' }] })
}, 120_000)

test('a store of the first version opens with its rows, and its pictures move to the disk', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  const old = new Database(file)
  // The pattern takes names with a single character before the hyphen, such as 1-accounts.sql, and
  // so leaves out steps named by their minute. Since migrate cuts each path down to what follows
  // "resources/", the server later recognises these steps as done.
  migrate(old, import.meta.glob<string>('./resources/*/?-*.sql', { query: '?raw', import: 'default', eager: true }))
  old.exec(`
    INSERT INTO account (id, login, type, first_name, last_name) VALUES ('maya', 'maya', 'STAFF', 'Maya', 'Lund');
    INSERT INTO resource_file VALUES ('cover', 'image/svg+xml', CAST('<svg/>' AS BLOB), 1);
    INSERT INTO product (id, object_id, object_type, name, description, search_text, author_id, publisher_type,
      price_type, amount, currency, featured, thumbnail_id, published_at)
    VALUES ('p', 'o', 'LESSON', 'Slope', '', '', 'maya', 'TEACHERS', 'FREE', 0, 'EUR', 0, 'cover', 0);
    INSERT INTO product_review VALUES ('p', 'maya', 5, 'Good', 0)`)
  old.close()

  const ask = (await startTestServer({ file })).visitor()
  const { data } = await ask('POST /store/list', {})
  expect(data).toMatchObject([{ name: 'Slope', thumbnailResourceId: 'cover', totalReviews: 1 }])
  expect(await (await ask.download('/resource/downloadResourceFile?resourceId=cover')).text()).toBe('<svg/>')
})
