/*
 * Compares four folder and search requests between a large school and a small one, each with its
 * own database file in a temporary folder. `openSchool` starts a server, fills the drives, signs
 * `teacher2` in and returns a `list` function that posts a request and insists on a result. For
 * each request the two schools take turns, and searches are allowed a higher factor than plain
 * lists.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { addEntry } from '#tenant-server/src/resources/drive/core/addEntry.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { report, timeInTurns } from './support/compare.ts'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD } from './support/startServer.ts'

/** Opening a folder and searching in a drive of 5,000 in a school of 100,000, beside a school with a drive of 50. */

const WORDS = 'angles rivers verbs planets decimals castles poems magnets'.split(' ')
const folder = await mkdtemp(join(tmpdir(), 'orvanta-drive-'))
const large = await openSchool('large', 5000, 95_000)
const small = await openSchool('small', 50, 0)
try {
  const search = (searchString: string) => ({ searchString, filter: { allDrive: true } })
  // `ion` occurs in the descriptions of the odd entries, as part of "introduction", so in about
  // half of them. `unit 42 of` fits one name in either drive, which needs more than 42 entries: in
  // a smaller one the search would find nothing and `list` would throw.
  const requests = {
    'a folder by date': {},
    'a folder by name': { sortField: 'name', sortDirection: 'ASC' },
    'a search that finds a part': search('ion'),
    'a search that finds one': search('unit 42 of'),
  }
  for (const [name, body] of Object.entries(requests)) {
    report(
      name,
      await timeInTurns(
        200,
        () => large.list(body),
        () => small.list(body),
      ),
      // All 5,000 are read to find one, and all that is found to put the nearest names first.
      name.startsWith('a search') ? 3 : 2,
    )
  }
} finally {
  await Promise.all([large.close(), small.close()])
  await rm(folder, { recursive: true })
}

/** The teacher's entries all lie in one folder, which is the worst case. */
async function openSchool(name: string, own: number, others: number) {
  const server = await start({ file: join(folder, `${name}.sqlite`), passwordCost: 4 })
  await seedDemoSchool({ ...server, password: PASSWORD, passwordCost: 4 })
  const fill = (login: string, count: number) => {
    const actor = actorFor(server.db, login)
    for (let index = 0; index < count; index++) {
      const word = WORDS[index % WORDS.length]
      const description = `${index % 2 ? 'An introduction to' : 'Homework on'} ${word} for the second half of the year.`
      // The index serves as the time, so no two entries of one drive share a date and sorting by
      // date has a clear order.
      addEntry(
        { ...actor, now: index },
        { objectType: 'URL', name: `Unit ${index} of ${word}`, properties: { description, tags: word } },
      )
    }
  }
  // `teacher2` owns the drive that is listed. The others get 1,000 entries each: 95,000 make 95
  // colleagues, 0 makes none, and a number that isn't a multiple of 1,000 is rounded up.
  server.db.together(() => {
    fill('teacher2', own)
    for (let colleague = 0; colleague < others / 1000; colleague++) fill(`colleague${colleague}`, 1000)
  })
  const post = (path: string, body: object, Cookie = '') =>
    fetch(`${server.url}/fundara${path}`, {
      method: 'POST',
      body: JSON.stringify(body),
      headers: { 'Content-Type': 'application/json', Cookie },
    })
  const cookie = cookiesOf(await post('/login/submit', { userId: 'teacher2', password: PASSWORD }))
  const list = async (body: object) => {
    // The reply is read in full before the call ends, so its transfer and parsing are part of the
    // time.
    const { data } = await (await post('/drive/list', body, cookie)).json()
    if (!data?.length) throw new Error('The list is empty')
  }
  return { list, close: server.close }
}
