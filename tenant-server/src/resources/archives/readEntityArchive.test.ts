import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { startTestServer, temporaryFolder } from '../../testServer.ts'
import { zipOf } from '../imports/testImports.ts'
import { readEntityArchive } from './readEntityArchive.ts'

const listOf = <Entry>(length: number, make: (index: number) => Entry) =>
  Array.from({ length }, (_, index) => make(index))

async function openFile(files: Record<string, unknown>) {
  const { db, files: store } = await startTestServer()
  const texts = Object.entries(files).map(([name, content]) => [`Root/${name}`, JSON.stringify(content)])
  const path = join(temporaryFolder(), 'a.ovl')
  writeFileSync(path, await zipOf(Object.fromEntries(texts)))
  const user = { ...db.one<{ id: string }>('SELECT id FROM account')!, type: 'STAFF' as const }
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
  const read = readEntityArchive(call, path, 'lesson', ({ readEmbedded }) => readEmbedded('activity', others))
  expect(await read).toEqual(new Map())
})

test('a list of millions that are no records is refused at the first', { timeout: 10_000 }, async () => {
  const { call, path } = await openFile({ 'metadata.json': listOf(1_000_000, () => 0) })
  await expect(readEntityArchive(call, path, 'lesson', () => 'used')).rejects.toThrow('error.file.damaged')
})
