/*
 * Gives real tasks to `inWorker` and checks that this thread stays free, that failures stay with
 * their own task, and that one person's work doesn't hold up another's. The last two tests keep
 * the threads busy with SQLite counting up to a given number, so the length of a search is set by
 * that number. They compare the order in which people are done, not times.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { performance } from 'node:perf_hooks'
import { expect, test } from 'vitest'
import { Store } from '../store/Store.ts'
import { temporaryFolder } from '../testServer.ts'
import { inWorker } from './inWorker.ts'
import { workingFor } from './workingFor.ts'

test('long work leaves this thread free, and a task that fails takes no other with it', async () => {
  await expect(inWorker('unpackRecord', ['AAAA'])).rejects.toThrow('header')
  await expect(inWorker('moveJournal', '/nowhere/school.sqlite')).rejects.toThrow('directory does not exist')
  // Measured from here, so that the failed tasks before don't count. Below 0.5 this thread was
  // idle for more than half of the time that the cleaning took.
  const before = performance.eventLoopUtilization()
  const texts = Array.from({ length: 10 }, () => '<p onclick="a()">a</p>'.repeat(5000))
  const clean = await inWorker('cleanRichTexts', texts)
  expect(performance.eventLoopUtilization(before).utilization).toBeLessThan(0.5)
  expect(clean.join('')).toBe('<p>a</p>'.repeat(50_000))
}, 90_000)

test.runIf(process.platform === 'linux')(
  'a text that takes all memory to read ends another process than the server',
  async () => {
    const copy = join(temporaryFolder(), 'copy.txt')
    // Linux resolves `/proc/self` to the process that reads it, and the file begins with that
    // process's number. A mere thread of the server would have copied the server's own.
    await inWorker('copyPlainText', '/proc/self/stat', copy)
    expect(readFileSync(copy, 'utf8')).toMatch(/^\d+ /)
    expect(parseInt(readFileSync(copy, 'utf8'))).not.toBe(process.pid)
  },
  90_000,
)

test('what somebody writes waits neither for all searches, nor for all that another has written', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  new Store(file).close()
  const numbers = 'WITH RECURSIVE number(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM number WHERE n < 300000)'
  const groups = [{ selection: `FROM (${numbers} SELECT n FROM number)`, values: [] }]
  const search = { groups, id: 'n', order: 'n', pageNumber: 0, pageSize: 1 }
  const text = '<p onclick="a()">a</p>'.repeat(5000)
  const done: string[] = []
  const as = (person: string, work: () => Promise<unknown>) =>
    workingFor.run({ name: person, isStaff: true }, async () => {
      await work()
      done.push(person)
    })
  await Promise.all([
    ...Array.from({ length: 8 }, () => as('searching', () => inWorker('findPageIn', file, search))),
    ...Array.from({ length: 40 }, () => as('flooding', () => inWorker('cleanRichTexts', [text]))),
    as('honest', () => inWorker('packText', 'a')),
  ])
  // At least one search and one flooding text must end after the honest one, though all 48 were
  // sent before it. The list starts with `honest` itself, which `arrayContaining` ignores.
  const after = done.slice(done.indexOf('honest'))
  expect(after).toEqual(expect.arrayContaining(['searching', 'flooding']))
}, 90_000)

test('learners together leave a thread to what a teacher opens', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  new Store(file).close()
  const search = (length: number) => {
    const numbers = `WITH RECURSIVE number(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM number WHERE n < ${length})`
    const groups = [{ selection: `FROM (${numbers} SELECT n FROM number)`, values: [] }]
    return inWorker('findPageIn', file, { groups, id: 'n', order: 'n', pageNumber: 0, pageSize: 1 })
  }
  const done: string[] = []
  const as = (name: string, isStaff: boolean, length: number) =>
    workingFor.run({ name, isStaff }, () => search(length)).then(() => done.push(name))
  // Longer than a new worker takes to start, also on a busy machine.
  const long = 12_000_000
  // The teacher's search gives a single row but is sent last. It can be done first only if the two
  // long ones leave it a thread.
  await Promise.all([as('student1', false, long), as('student2', false, long), as('teacher', true, 1)])
  expect(done[0]).toBe('teacher')
}, 90_000)
