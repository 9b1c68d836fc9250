/*
 * Runs deleteInSlices on a test server's poll answers while other work happens between its slices.
 * A mocked clock that leaps 6 ms at each reading ends slices early, so a few rows are enough to
 * see the pauses. Answers to other polls must come through untouched.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startTestServer } from '../testServer.ts'
import { deleteInSlices } from './deleteInSlices.ts'

test('others have their turn while the answers to a poll go, and those to other polls stay', async () => {
  const { db } = await startTestServer()
  const count = (isOf: string, pollId: string) =>
    db.value<number>(`SELECT count(*) FROM poll_response WHERE poll_id ${isOf} ?`, pollId)!
  const [{ id }] = db.all<{ id: string }>(
    'SELECT poll_id AS id FROM poll_response GROUP BY poll_id ORDER BY count(*) DESC',
  ) as [{ id: string }]
  const others = count('<>', id)
  let time = 0
  // A slice that reads 6 at its start may last until 16: the reading of 12 lets one row go, that
  // of 18 ends it.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += 6))
  onTestFinished(() => clock.mockRestore())

  const deletion = deleteInSlices(db, 'poll_response', 'poll_id = ?', id)
  const left = new Set<number>()
  while (count('=', id) > 0) {
    left.add(count('=', id))
    await setImmediate()
  }
  await deletion
  expect(left.size).toBeGreaterThan(1)
  expect(count('<>', id)).toBe(others)
})

test('a new answer to another poll stays, though it has the number of one that two windows are deleting', async () => {
  const { db } = await startTestServer()
  const polls = db.values<string>('SELECT DISTINCT poll_id FROM poll_response LIMIT 2')
  const [deleted, other] = polls as [string, string]
  const answer = (id: string, pollId: string, time: number) =>
    db.run(
      `INSERT INTO poll_response (id, poll_id, member, name, response_time, answer) VALUES (?, ?, 'm', 'Maya', ?, '{}')`,
      ...[id, pollId, time],
    )
  // The quickest goes first.
  for (const time of [3, 2, 1]) answer(`after ${time}`, deleted, time)
  let time = 0
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += 6))
  onTestFinished(() => clock.mockRestore())

  const deletion = deleteInSlices(db, 'poll_response', 'poll_id = ?', deleted)
  // The first slice ran before the promise was returned; the rows still on its list vanish here.
  // SQLite numbers a new row one above the highest left, so 'new' can get a listed rowid, and the
  // poll_id in the slices' DELETE spares it.
  db.run('DELETE FROM poll_response WHERE poll_id = ?', deleted)
  answer('new', other, 1)
  await deletion
  expect(db.one("SELECT 1 FROM poll_response WHERE id = 'new'")).toBeDefined()
})
