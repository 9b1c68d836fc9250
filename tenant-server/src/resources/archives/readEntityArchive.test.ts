/*
 * Packs small archives and reads them with readEntityArchive, to see that large or hostile-looking
 * ones don't hold up the server. The reader hands its tools to a callback while the archive is
 * open, and the tests use that moment: a second read started inside the callback shows who has to
 * wait for whom.
 */
import fs, { writeFileSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { ServerOptions } from '../../server.ts'
import { startTestServer, temporaryFolder } from '../../testServer.ts'
import { zipOf } from '../imports/testImports.ts'
import { readEntityArchive } from './readEntityArchive.ts'

const listOf = <Entry>(length: number, make: (index: number) => Entry) =>
  Array.from({ length }, (_, index) => make(index))

async function openFile(files: Record<string, unknown>, options?: ServerOptions) {
  const { db, files: store } = await startTestServer(options)
  const texts = Object.entries(files).map(([name, content]) => [`Root/${name}`, JSON.stringify(content)])
  const path = join(temporaryFolder(), 'a.ovl')
  writeFileSync(path, await zipOf(Object.fromEntries(texts)))
  const user = { ...db.one<{ id: string }>('SELECT id FROM account')!, type: 'STAFF' as const }
  // Gives the ids new0, new1 and so on, by which a test finds the rows that its archive brought.
  let count = 0
  const call = { db, files: store, newId: () => `new${count++}`, now: 0, user }
  return { call, path }
}

test('a file that names thousands of activities keeps nobody waiting', { timeout: 10_000 }, async () => {
  const { call, path } = await openFile({
    'metadata.json': [
      { id: 'l', type: 'LESSON' },
      ...listOf(30_000, (index) => ({ id: `a${index}`, type: 'LEARNINGACTIVITY' })),
    ],
    'l/json/lesson.json': {},
  })
  const others = listOf(30_000, (index) => `b${index}`)
  // None of the 30,000 ids asked for is in the list of 30,000. Searching the whole list for each
  // would take 900 million comparisons, too many for the time allowed.
  const read = readEntityArchive(call, path, 'lesson', ({ readEmbedded }) => readEmbedded('activity', others))
  expect(await read).toEqual(new Map())
})

test('the school waits once for the disk, however many pictures a file brings', async () => {
  const ids = listOf(20, (index) => `p${index}`)
  const { call, path } = await openFile(
    {
      'metadata.json': [{ id: 'l', type: 'LESSON' }],
      'l/json/lesson.json': ids.map((id) => `resourceId=${id}`),
      'l/json/resources.json': ids.map((id) => ({ id, path: id })),
      ...Object.fromEntries(ids.map((id) => [`l/resource/${id}`, id])),
    },
    { file: join(temporaryFolder(), 'school.sqlite') },
  )
  const wait = vi.spyOn(fs, 'fsyncSync')
  // Modules that import fsyncSync by name see the spy only after this call, and the real function
  // again only after the second one.
  syncBuiltinESMExports()
  onTestFinished(() => {
    wait.mockRestore()
    syncBuiltinESMExports()
  })
  await readEntityArchive(call, path, 'lesson', ({ keepFiles }) => keepFiles(call.user.id))
  expect(call.db.all("SELECT 1 FROM resource_file WHERE id LIKE 'new%'")).toHaveLength(ids.length)
  expect(wait).toHaveBeenCalledTimes(1)
})

test('long files are read one after the other, and a short one beside them', async () => {
  const read = async (name: string, text: string, use: () => unknown) => {
    const { call, path } = await openFile({
      'metadata.json': [{ id: 'l', type: 'LESSON' }],
      'l/json/lesson.json': text,
    })
    return () => readEntityArchive(call, path, 'lesson', use).then(() => done.push(name))
  }
  const done: string[] = []
  const long = 'a'.repeat(1_100_000)
  const short = await read('short', 'a', () => {})
  // The short read runs as the callback of the first, so it begins and ends while the first is
  // still open. If it had to wait for the long one, neither would finish.
  const first = await read('first', long, short)
  const second = await read('second', long, () => {})
  await Promise.all([first(), second()])
  // Either may be the first that is open.
  expect(done.filter((name) => name !== 'second')).toEqual(['short', 'first'])
  // Second place would mean that the second long file was done between "short" and "first", while
  // the first was still open.
  expect(done[1]).not.toBe('second')
})

test('a teacher’s long file is read while a student’s still is', async () => {
  const text = 'a'.repeat(900_000)
  const { call, path } = await openFile({
    'metadata.json': [{ id: 'l', type: 'LESSON' }],
    'l/json/lesson.json': text,
    'l/json/more.json': text,
  })
  const student = { ...call, user: { ...call.user, type: 'STUDENT' as const } }
  // The teacher's read is nested in the student's, whose two texts come to 1.8 million characters.
  // If both waited in one line, the inner read would wait for the outer, which in turn waits for
  // it.
  const read = readEntityArchive(student, path, 'lesson', () => readEntityArchive(call, path, 'lesson', () => 'read'))
  expect(await read).toBe('read')
})

test('a list of millions that are no records is refused at the first', { timeout: 10_000 }, async () => {
  const { call, path } = await openFile({ 'metadata.json': listOf(1_000_000, () => 0) })
  // The list is valid JSON, but its entries are zeros. Collecting a complaint about each of the
  // million would take far longer than stopping at the first.
  await expect(readEntityArchive(call, path, 'lesson', () => 'used')).rejects.toThrow('error.file.damaged')
})
