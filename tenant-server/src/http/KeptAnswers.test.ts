/*
 * Checks that a change sent again under the same key counts once and gets its first answer back.
 * Small rows added to a test server put an id into a table of their own, at once, after a wait or
 * as a last step, so the length of that table tells how often the work was really done. Most tests
 * go through whole requests; the one on turns calls the class directly. What the rows observe
 * reaches the tests through module variables, which are not reset in between.
 */
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { REQUEST_HEADERS } from '../../contract/paths.ts'
import { dataOf } from '../resources/classes/testClasses.ts'
import { Vault } from '../secrets/Vault.ts'
import { Store } from '../store/Store.ts'
import { type Ask, PASSWORD, startTestServer, temporaryFolder } from '../testServer.ts'
import { KeptAnswers, sweepAnswers } from './KeptAnswers.ts'
import { refusal } from './refusal.ts'
import { resource } from './resource.ts'

const DAY = 24 * 60 * 60_000
const keyed = (key: string) => ({ [REQUEST_HEADERS.key]: key })

let keptInNextTurn = 0
let readings = 0
/**
 * Holds the reading row until a test resolves it. It stays resolved from then on, so later
 * readings pass without waiting.
 */
const reading = withResolvers<void>()

/** Each notes that it was called. */
const rows = resource({
  'POST /mark/now': { access: 'signed-in', answer: ({ db, newId }) => note(db, newId()) },
  'POST /mark/open': { access: 'public', answer: ({ db, newId }) => note(db, newId()) },
  'POST /mark/later': {
    access: 'signed-in',
    answer: async ({ db, newId }) => {
      await new Promise(setImmediate)
      // Queued before the row returns, so it runs one turn of the event loop later. Whatever is
      // stored by then was stored without giving way to other requests after the change.
      setImmediate(() => {
        keptInNextTurn = db.all('SELECT 1 FROM kept_answer').length
      })
      return note(db, newId())
    },
  },
  'POST /mark/last': {
    access: 'signed-in',
    answer: async ({ db, newId }) => {
      await new Promise(setImmediate)
      // A returned function is the row's last step. It runs in the same transaction that stores
      // the answer, so the mark and the answer stand or fall together.
      return () => note(db, newId())
    },
    show: (_, id) => id.toUpperCase(),
  },
  'POST /mark/read': {
    access: 'signed-in',
    answer: async () => {
      readings += 1
      await reading.promise
      return readings
    },
  },
  'POST /mark/second': {
    access: 'signed-in',
    answer: ({ db, newId }) => {
      // The mark is written before the refusal and outlasts it. The first call finds one row and
      // is refused; the second finds two and passes.
      note(db, newId())
      if (db.all('SELECT 1 FROM marked').length === 1) throw refusal(409, 'error.first')
    },
  },
})

function note(db: { run: (sql: string, ...values: string[]) => number }, id: string): string {
  db.run('INSERT INTO marked VALUES (?)', id)
  return id
}

async function startMarked(file?: string) {
  const server = await startTestServer({ moreResources: [rows], file })
  // A second server may open the same file, where the table exists already.
  server.db.run('CREATE TABLE IF NOT EXISTS marked (id TEXT)')
  const mark = (ask: Ask, path: 'now' | 'later' | 'last', key: string) =>
    dataOf<string>(ask, `POST /mark/${path}`, undefined, keyed(key))
  return { ...server, mark, count: () => server.db.all('SELECT 1 FROM marked').length }
}

test.each(['now', 'later', 'last'] as const)('a change that is done %s counts once under its key', async (path) => {
  const { signIn, mark, count, wait, db } = await startMarked()
  const [teacher, student] = await Promise.all([signIn('teacher'), signIn('student1')])
  // The second request arrives while the first may still be at work. It then waits for that one
  // instead of starting its own.
  const [first, meanwhile] = await Promise.all([mark(teacher, path, 'a'), mark(teacher, path, 'a')])
  expect([meanwhile, await mark(teacher, path, 'a')]).toEqual([first, first])
  expect(count()).toBe(1)

  // Another key or another sender makes it another request: with the first id, that gives three
  // different ones.
  const others = [mark(teacher, path, 'b'), mark(student, path, 'a')]
  expect(new Set([first, ...(await Promise.all(others))]).size).toBe(3)

  wait(DAY + 1)
  // Months count from zero, so this is 1 September. The extra millisecond matters because BETWEEN
  // includes its ends: an answer exactly one day old would stay.
  await sweepAnswers(db, Date.UTC(2026, 8, 1, 8) + DAY + 1)
  expect(db.all('SELECT 1 FROM kept_answer')).toEqual([])
})

test('an answer that was kept before the clock was put back goes, too', async () => {
  const { signIn, mark, wait, now, db } = await startMarked()
  // The answer is dated a year ahead of the clock that the sweep goes by. Its age is negative, so
  // the upper bound of the range, now plus a day, has to catch it.
  wait(365 * DAY)
  await mark(await signIn('teacher'), 'now', 'a')
  wait(-365 * DAY)
  await sweepAnswers(db, now())
  expect(db.all('SELECT 1 FROM kept_answer')).toEqual([])
})

test('no crash comes between a change and its answer', async () => {
  const { signIn, mark, count, db } = await startMarked()
  const teacher = await signIn('teacher')
  const { id } = await dataOf<{ id: string }>(teacher, 'POST /drive/createFolder', { name: 'Plans' })
  const kept = () => db.all('SELECT 1 FROM kept_answer').length
  // Requests so far may have left answers of their own, so the check below looks for one more than
  // these.
  const before = kept()
  await mark(teacher, 'later', 'a')
  expect(keptInNextTurn).toBe(before + 1)

  db.run('DROP TABLE kept_answer')
  expect(await teacher('POST /drive/copy', { idList: [id] })).toMatchObject({ status: 500 })
  // The pattern fits the folder and a copy whose name begins alike, so a single row means that no
  // such copy was left behind.
  expect(db.all("SELECT 1 FROM drive_entry WHERE name LIKE 'Plans%'")).toHaveLength(1)
  const marks = count()
  expect(await teacher('POST /mark/last')).toMatchObject({ status: 500 })
  expect(count()).toBe(marks)
})

test('a change still counts once when the server has started anew', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  const before = await startMarked(file)
  const first = await before.mark(await before.signIn('teacher'), 'now', 'a')
  // The first server lets go of the file before the next one opens it. The teacher then signs in
  // anew, so the answer has to be found by something that outlasts a session.
  await before.close()
  const after = await startMarked(file)
  expect(await after.mark(await after.signIn('teacher'), 'now', 'a')).toBe(first)
  expect(after.count()).toBe(1)
})

test('neither a refusal nor what was only read is kept', async () => {
  const { signIn, db } = await startMarked()
  const teacher = await signIn('teacher')
  expect(await teacher('POST /mark/second', {}, keyed('a'))).toMatchObject({ status: 409 })
  // Had the refusal been kept, the same key would bring 409 again.
  expect(await teacher('POST /mark/second', {}, keyed('a'))).toMatchObject({ status: 200 })

  // The success just above was kept, so the table is emptied to show what the reading alone adds.
  db.run('DELETE FROM kept_answer')
  await dataOf(teacher, 'POST /drive/menu', {}, keyed('b'))
  expect(db.all('SELECT 1 FROM kept_answer')).toEqual([])
})

test('others come in between the last steps of what a class has sent at once', async () => {
  const answers = new KeptAnswers({ db: new Store(), vault: new Vault() })
  const done: string[] = []
  const response = { getHeader: () => undefined, setHeader: () => response as never }
  // Each name is a request of its own, so none waits for another's answer. The inner function
  // makes the push a last step, and those share one line.
  const send = (name: string) =>
    answers.answerOnce({ request: [name], now: 0, answer: async () => () => void done.push(name), response })
  const others = (async () => {
    // Adds one entry in each turn of the event loop. Five entries are three names with one gap
    // between each, so the loop lasts long enough to fill both gaps if the steps give way.
    while (done.length < 5) {
      await new Promise(setImmediate)
      done.push('others')
    }
  })()
  await Promise.all([others, ...['Ada', 'Bo', 'Cy'].map(send)])
  expect(done.join(' ')).toMatch(/^Ada (others )+Bo (others )+Cy/)
})

test('long reading is done once for all who ask for it under one key meanwhile', async () => {
  const teacher = await (await startMarked()).signIn('teacher')
  const read = () => dataOf(teacher, 'POST /mark/read', {}, keyed('a'))
  const asked = vi.spyOn(KeptAnswers.prototype, 'answerOnce')
  const answers = Promise.all([read(), read(), read()])
  // The reading may end only once all three have asked. A late one would find nothing at work and
  // read anew, as an answer that changed nothing isn't kept.
  await vi.waitFor(() => expect(asked).toHaveBeenCalledTimes(3))
  reading.resolve()
  expect(await answers).toEqual([1, 1, 1])
  expect(await read()).toBe(2)
})

test('whoever has lost the answer to a sign-in gets its cookie again, and nobody else does', async () => {
  const { visitor } = await startMarked()
  const enter = async (password: string) => {
    // A new visitor has no cookie from before, so the second one can be signed in only by the
    // cookie kept with the answer. The third uses the same key with another password and gets
    // nothing.
    const ask = visitor()
    await ask('POST /login/submit', { userId: 'teacher', password }, keyed('a'))
    return (await ask('POST /login/user')).status
  }
  expect([await enter(PASSWORD), await enter(PASSWORD), await enter('a guess')]).toEqual([200, 200, 401])
})

test('a page stays its user’s when somebody else signs in in the same browser', async () => {
  const { signIn } = await startMarked()
  const [teacher, student] = await Promise.all([signIn('teacher'), signIn('student1')])
  const { id } = await dataOf<{ id: string }>(teacher, 'POST /login/user')
  // Names the user for whom the page was opened, whoever the browser's session belongs to now.
  const onTeachersPage = { [REQUEST_HEADERS.user]: id }
  expect(await teacher('POST /mark/now', {}, onTeachersPage)).toMatchObject({ status: 200 })
  expect(await student('POST /mark/now', {}, onTeachersPage)).toMatchObject({
    status: 401,
    errorMsgKeys: ['SESSION_INVALID'],
  })
})
