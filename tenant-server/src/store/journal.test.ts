/*
 * Follows one large row from the journal into the store's file, by the file sizes after each step,
 * while the writer stays open.
 */
import { statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { temporaryFolder } from '../testServer.ts'
import { journalMover } from './journal.ts'
import { Store } from './Store.ts'

test('a long journal moves into the store beside its writer, and is short again', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  const db = new Store(file)
  onTestFinished(() => db.close())
  const areLong = () => [file, `${file}-wal`].map((path) => statSync(path).size > 5_000_000)
  const move = journalMover(file)
  db.run('CREATE TABLE long_text (text TEXT)')
  const note = (length: number) => db.run('INSERT INTO long_text VALUES (?)', 'a'.repeat(length))
  note(10_000_000)
  expect(areLong()).toEqual([false, true])
  await move()
  expect(areLong()).toEqual([true, true])
  // The move copies the journal but doesn't shorten it. This write starts it afresh, and
  // journal_size_limit then cuts it to 4 MB, below the 5 MB that count as long.
  note(1)
  expect(areLong()).toEqual([true, false])
  expect(db.one('SELECT count(*) AS count FROM long_text')).toEqual({ count: 2 })
})
