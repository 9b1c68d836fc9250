/*
 * Has SQLite count rows in a process of its own, ends one count halfway, and counts again. The
 * signal kills the whole process, as the counting itself wouldn't heed it.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { Store } from '../store/Store.ts'
import { temporaryFolder } from '../testServer.ts'
import { inProcess } from './inProcess.ts'

const PROGRAM = new URL('../../../scripts/source-worker.mjs', import.meta.url)

test('a task can be ended in the middle of machine code, and others go on', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  new Store(file).close()
  const count = (length: number, signal: AbortSignal) => {
    const numbers = `WITH RECURSIVE number(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM number WHERE n < ${length})`
    const groups = [{ selection: `FROM (${numbers} SELECT n FROM number)`, values: [] }]
    const search = { groups, id: 'n', order: 'n', pageNumber: 0, pageSize: 1 }
    return inProcess(PROGRAM, { name: 'findPageIn', values: [file, search] }, signal)
  }
  const { signal } = new AbortController()
  // Its answer is kept to compare with the one after the kill.
  const answer = await count(3, signal)
  expect(answer).toEqual({ result: expect.anything() })
  // The process rests now, and begins at once. Only its end rejects.
  await expect(count(1e15, AbortSignal.timeout(500))).rejects.toThrow('The task was ended')
  // A killed process isn't put back among those that rest, so this count starts a new one.
  expect(await count(3, signal)).toEqual(answer)
}, 90_000)
