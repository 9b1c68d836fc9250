import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { addEntry } from '#tenant-server/src/resources/drive/core/addEntry.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { buildFolder } from '../scripts/folders.mjs'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/** How long the others of a school wait for an answer at most, while one user has the server do something heavy. */

const LIMIT = 50

const data = await mkdtemp(join(tmpdir(), 'orvanta-others-'))
const folderId = await fillSchool()
const school = await startServer([join(buildFolder, 'tenant-server/main.js'), '--data', data])
try {
  const [busy, other] = [await signIn('teacher2'), await signIn('teacher')]
  const searchString = `${'a'.repeat(400)}b`
  const content = '<p style="text-align: center"><b>Rain</b> falls.</p>'.repeat(40)
  const components = Array.from({ length: 20 }, () => ({ type: 'text', blob: { content } }))
  const cards = Array.from({ length: 40 }, () => ({ type: 'TEACHER', components }))
  const works: Record<string, () => Promise<unknown>> = {
    'nothing else': () => new Promise((resolve) => setTimeout(resolve, 1000)),
    'a search through 40 MB of descriptions': () => busy('/drive/list', { searchString, filter: { allDrive: true } }),
    'a copy of 2,000 entries': () => busy('/drive/copy', { idList: [folderId] }),
    'a new lesson with 1.7 MB of text': () => busy('/lesson/saveLesson', { cards }),
    '200 wrong passwords': () =>
      Promise.all(
        Array.from({ length: 200 }, (_, index) => busy('/login/submit', { userId: `${index}`, password: 'no' })),
      ),
  }
  let idle = 0
  for (const [name, work] of Object.entries(works)) {
    const wait = await slowestAnswer(() => other('/login/user', {}), work)
    // What a busy machine adds by itself is no fault of the server's.
    idle ||= wait
    console.log(`during ${name}: ${wait.toFixed(0)} ms, at most ${(idle + LIMIT).toFixed(0)}`)
    if (wait > idle + LIMIT) process.exitCode = 1
  }
} finally {
  school.stop()
  await rm(data, { recursive: true })
}

/** Gives a folder of 2,000 entries. As many with long descriptions lie beside it. */
async function fillSchool(): Promise<string> {
  const server = await start({ file: join(data, 'school.sqlite'), passwordCost: 4 })
  await seedDemoSchool({ ...server, password: PASSWORD, passwordCost: 4 })
  const actor = actorFor(server.db, 'teacher2')
  const folder = addEntry(actor, { objectType: 'CATEGORY', name: 'Year' })
  const add = (name: string, description: string, folderId?: string) =>
    addEntry(actor, { objectType: 'URL', name, folderId, properties: { description } })
  server.db.together(() => {
    for (let index = 0; index < 2000; index++) {
      add(`Sheet ${index}`, 'Homework for the second half of the year.', folder.id)
      add(`Long ${index}`, 'a'.repeat(19_000))
    }
  })
  await server.close()
  return folder.id
}

async function signIn(userId: string) {
  const post = (path: string, body: object, Cookie = '') =>
    fetch(`${school.url}/fundara${path}`, {
      method: 'POST',
      body: JSON.stringify(body),
      headers: { 'Content-Type': 'application/json', Cookie },
    })
  const cookie = cookiesOf(await post('/login/submit', { userId, password: PASSWORD }))
  return async (path: string, body: object) => (await post(path, body, cookie)).text()
}

async function slowestAnswer(ask: () => Promise<unknown>, work: () => Promise<unknown>): Promise<number> {
  let isWorking = true
  let slowest = 0
  const done = work().finally(() => {
    isWorking = false
  })
  while (isWorking) {
    const start = performance.now()
    await ask()
    slowest = Math.max(slowest, performance.now() - start)
  }
  await done
  return slowest
}
